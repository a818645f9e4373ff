#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/look/NorbleRenderer.h"

#include <string_view>

// A physics world with an endless floor, to which tests add a few bodies.
class Arena {
public:
    ~Arena() { Statics::ResetAll(); }

    NorbleWorld World;

    // Adds an invisible body. Without a class it has default values and no ability.
    NorbleBody& Spawn(Vec2 place, std::string_view classId = {}) {
        return Enter(SceneObject::Create("Norble").Add<NorbleBody>(), place, classId);
    }
    // Adds a body with a visible look: red jelly.
    NorbleBody& Show(Vec2 place, std::string_view classId = {}, bool isPlayer = false) {
        NorbleBody& body = SceneObject::Create("Norble").Add<NorbleBody>();
        body.Setup("name.norble", isPlayer, NorbleStyle::Create(NorbleMaterialKind::Jelly, {1, 0.1f, 0.2f}));
        return Enter(body, place, classId);
    }

    void Frame(float dt = 0.01f) {
        Clock::Advance(dt);
        World.Step(dt);
        Scene::Step();
        Scene::EndFrame();
    }
    void Run(float seconds) {
        for (int frames = RoundToInt(seconds * 100); frames > 0; --frames) Frame();
    }

private:
    NorbleBody& Enter(NorbleBody& body, Vec2 place, std::string_view classId) {
        if (!classId.empty()) body.ApplyClass(&NorbleClasses::OrDefault(classId), 1);
        body.ResetAt(place);
        if (body.Ability) body.Ability->Recharge();
        World.Add(body);
        return body;
    }
};
