#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <array>

class CameraRig;
class NorbleWorld;
class Pushable;

// A walled yard with blocks and balls to try things in: no rounds, no timer, no scores.
class PlaygroundMode final : public Component {
public:
    static constexpr Rect Area{-10, -6, 20, 12};
    static constexpr float WallThickness = 0.7f;
    static constexpr Vec2 PlayerSpawn{-6.5f, -1.5f};

    // The outer walls first, then the blocks in the yard.
    static constexpr std::array<Rect, 7> Walls{{
        {Area.X - WallThickness, Area.Y - WallThickness, Area.Width + 2 * WallThickness, WallThickness},
        {Area.X - WallThickness, Area.Y + Area.Height, Area.Width + 2 * WallThickness, WallThickness},
        {Area.X - WallThickness, Area.Y, WallThickness, Area.Height},
        {Area.X + Area.Width, Area.Y, WallThickness, Area.Height},
        {-1.6f, 0.6f, 1.4f, 1.4f},
        {3.2f, -4.2f, 2.8f, 0.8f},
        {-6, 2.2f, 0.8f, 2.2f},
    }};

    static Vec2 GetPassiveSpawn(int index);

    void Init(NorbleWorld& filled, CameraRig& camera);
    void Tick(float dt);

private:
    void FrameCamera(bool instant);

    CameraRig* rig = nullptr;
};
