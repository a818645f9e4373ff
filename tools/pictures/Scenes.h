#pragma once

#include "engine/base/Task.h"

#include <filesystem>
#include <string>
#include <vector>

class SceneObject;

// Builds the named scenes, such as "Party", and saves a picture of each under its name.
Task<> TakeScenes(SceneObject& stage, std::vector<std::string> names, std::filesystem::path folder);
std::vector<std::string> NamesOfModeScenes();
