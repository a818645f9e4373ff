#pragma once

#include "engine/base/Math.h"

// The sea around the island. Arenas say where their shore is.
class SceneEnvironment {
public:
    // None while nothing is drawn.
    static SceneEnvironment* Instance();

    virtual ~SceneEnvironment();
    virtual void SetIslandCircle(Vec2 center, float radius) = 0;
    virtual void SetIslandBox(Vec2 center, Vec2 halfExtents, float cornerRadius) = 0;

protected:
    SceneEnvironment();
};
