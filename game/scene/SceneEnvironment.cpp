#include "game/scene/SceneEnvironment.h"

namespace {
SceneEnvironment* instance = nullptr;
}

SceneEnvironment* SceneEnvironment::Instance() { return instance; }

SceneEnvironment::SceneEnvironment() { instance = this; }
SceneEnvironment::~SceneEnvironment() {
    if (instance == this) instance = nullptr;
}
