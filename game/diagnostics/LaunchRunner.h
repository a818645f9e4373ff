#pragma once

#include "engine/scene/Component.h"

#include <functional>

class SceneObject;

// Gives the services that nobody sees their time, from launch to quit: crash reports, counters, the player's room and
// his invitations.
class LaunchRunner final : public Component {
public:
    // Makes the one runner, below the parent. Invitations are asked for while the player is in the menu.
    static void Ensure(SceneObject& parent, std::function<bool()> isInMenu);

    explicit LaunchRunner(std::function<bool()> isInMenu);
    void Update() override;

private:
    void ThrowWhenTested(float seconds);

    std::function<bool()> isInMenu;
    float factsAge = 0;  // seconds
    float crashTest = 0; // seconds until it; 0 without one
};
