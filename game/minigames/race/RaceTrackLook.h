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
    Ref<SceneObject> startBar;
    std::array<Ref<SceneObject>, 2> sweepers, doors;
    std::vector<Ref<SceneObject>> bumpers, warnings; // in the order of the track's bumpers and boulders
    float startDrop = 0;                             // how far the start gate's bar has sunk, 0 to 1
    std::array<float, 2> doorDrops{};
};
