#pragma once

#include "engine/scene/Component.h"

#include <functional>

class SceneObject;

// Updates the background services from launch to quit: crash reports, analytics, the player's room and invitations.
class LaunchRunner final : public Component {
public:
    // Creates the runner below `parent`, unless it exists. The server is asked for invitations only while `isInMenu`
    // returns true.
    static void Ensure(SceneObject& parent, std::function<bool()> isInMenu);

    explicit LaunchRunner(std::function<bool()> isInMenu);
    void Update() override;

private:
    void ThrowWhenTested(float seconds);

    std::function<bool()> isInMenu;
    float factsAge = 0;  // seconds since the device and player information for crash reports was updated
    float crashTest = 0; // seconds until the test crash; 0 if there is none
};
