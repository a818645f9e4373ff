#pragma once

#include "engine/base/Task.h"

#include <filesystem>

class SceneObject;

// Takes the flat pictures of creatures, and of what they wear, from their looks in the match: cut out, with an ink
// outline. They are named as the game looks for them below the folder.
Task<> TakePortraits(SceneObject& stage, std::filesystem::path folder);
