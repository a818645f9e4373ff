#pragma once

#include "engine/base/Task.h"

#include <filesystem>
#include <string>
#include <vector>

class SceneObject;

// Stages scenes and takes a picture of each, named after it: "Party".
Task<> TakeScenes(SceneObject& stage, std::vector<std::string> names, std::filesystem::path folder);
std::vector<std::string> NamesOfModeScenes();
