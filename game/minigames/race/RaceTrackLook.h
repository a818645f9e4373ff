#pragma once

#include "game/minigames/race/RaceTrack.h"
#include "game/scene/ArenaLook.h"

// What one sees of the race course: pads of stone over the water, and what turns, opens, kicks and rolls on them.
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
    std::vector<Ref<SceneObject>> bumpers, warnings; // in the track's order
    float startDrop = 0;                             // 0 to 1
    std::array<float, 2> doorDrops{};
};
