#pragma once

#include "engine/base/Task.h"

#include <filesystem>

class SceneObject;

// Takes the portraits of norbles, hats and accessories from the way they look in a match: cut out, with an ink outline.
// Files are saved below the folder under the names that the game loads.
Task<> TakePortraits(SceneObject& stage, std::filesystem::path folder);
