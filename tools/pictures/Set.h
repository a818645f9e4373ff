#pragma once

#include "engine/base/Clock.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "game/scene/GameCamera.h"

#include <functional>
#include <map>
#include <string>

// Where a picture is staged: everything goes below the root, and vanishes with it.
struct Set {
    SceneObject& Root;
    GameCamera& Camera;
    float Seconds = 2.4f; // until the picture is taken

    // Something that goes on meanwhile. It gets the seconds since the last frame.
    void Act(std::function<void(float)> act) { Root.Add<Acting>(std::move(act)); }

private:
    class Acting final : public Component {
    public:
        explicit Acting(std::function<void(float)> given) : act(std::move(given)) {}
        void Update() override { act(Clock::Delta()); }

    private:
        std::function<void(float)> act;
    };
};
using SceneList = std::map<std::string, std::function<void(Set&)>>;

// One little joke for each mode, on its own arena, within the middle of the picture: pages cut the rest.
SceneList ModeScenes();
