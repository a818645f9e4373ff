#pragma once

#include "engine/base/Clock.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "game/scene/GameCamera.h"

#include <functional>
#include <map>
#include <string>

// The set for a picture. Everything in the scene goes below Root and is removed with it.
struct Set {
    SceneObject& Root;
    GameCamera& Camera;
    float Seconds = 2.4f; // time until the picture is taken

    // Calls `act` every frame until then, with the seconds since the last frame.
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

// A funny scene for each game mode, in the mode's own arena. The action stays near the centre of the picture, because
// menu pages crop the edges.
SceneList ModeScenes();
