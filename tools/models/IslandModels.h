#pragma once

#include "tools/models/Model.h"

// Plants, stones, and the worn blocks around an island.
std::vector<Model> MakeIslandModels();
