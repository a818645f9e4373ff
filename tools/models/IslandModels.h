#pragma once

#include "tools/models/Model.h"

// Makes the models of plants, stones and the ring of blocks around an island.
std::vector<Model> MakeIslandModels();
