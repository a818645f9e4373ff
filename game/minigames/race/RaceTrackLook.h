#pragma once

#include "game/minigames/race/RaceTrack.h"
#include "game/scene/ArenaLook.h"

// Draws the race course: stone pads over the water, and the gates, sweepers, bumpers and boulders on them.
class RaceTrackLook final : public ArenaLook {
public:
    explicit RaceTrackLook(const RaceTrack& track);

    void LateUpdate() override;

private:
    // A part above the course that would hide the creatures behind it. It flies up and away before they get there.
    struct Lifted {
        Ref<SceneObject> Part;
        float Height = 0; // 0 in its place, 1 out of sight
    };

    void BuildCourse();
    void BuildMovers();
    void BuildBoulders();
    void MoveGates(float dt);
    static void Lift(Lifted& lifted, bool up, float y, float dt);
    void MoveSweepers();
    void MoveBumpers();
    void ShowWarnings();

    const RaceTrack& track;
    Ref<SceneObject> startBar;
    Lifted startBeam, finishArch;
    std::array<Ref<SceneObject>, 2> sweepers, doors;
    // Drawn bumpers and boulder warnings, in the order of the track's bumpers and boulders.
    std::vector<Ref<SceneObject>> bumpers, warnings;
    float startDrop = 0; // how far the start gate's bar has sunk, 0 to 1
    std::array<float, 2> doorDrops{};
};
