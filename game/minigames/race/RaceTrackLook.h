#pragma once

#include "game/minigames/race/RaceTrack.h"
#include "game/scene/ArenaLook.h"

// Draws the race course: stone pads over the water, and the gates, sweepers, bumpers and boulders on them.
class RaceTrackLook final : public ArenaLook {
public:
    explicit RaceTrackLook(const RaceTrack& track);

    void LateUpdate() override;

private:
    void BuildCourse();
    void BuildMovers();
    void BuildBoulders();
    void MoveGates(float dt);
    void MoveSweepers();
    void MoveBumpers();
    void ShowWarnings();

    const RaceTrack& track;
    Ref<SceneObject> startBar, finishArch;
    std::array<Ref<SceneObject>, 2> sweepers, doors;
    // Drawn bumpers and boulder warnings, in the order of the track's bumpers and boulders.
    std::vector<Ref<SceneObject>> bumpers, warnings;
    float startDrop = 0; // how far the start gate's bar has sunk, 0 to 1
    // How far the finish arch has flown up, 0 to 1. It would hide the player behind it until the end of the round.
    float archLift = 0;
    std::array<float, 2> doorDrops{};
};
