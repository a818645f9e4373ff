#pragma once

#include "engine/base/Math.h"

// The match camera's interface for game rules and the director. This base class ignores all calls, for matches that
// nobody watches.
class CameraRig {
public:
    CameraRig() = default;
    CameraRig(const CameraRig&) = delete;
    CameraRig& operator=(const CameraRig&) = delete;
    virtual ~CameraRig() = default;

    virtual void FrameCircle(Vec2 /*center*/, float /*radius*/, bool /*instant*/) {}
    virtual void FrameRect(Rect /*area*/, bool /*instant*/) {}
    virtual void Focus(Vec3 /*point*/, float /*distance*/) {}
    virtual void Shot(Vec3 /*aim*/, float /*distance*/, float /*pitch*/, float /*yaw*/, float /*fov*/, bool /*instant*/,
                      float /*followSharpness*/ = -1) {}
    // Shows a point close up, below a large message in the middle of the screen. Yaw in degrees.
    virtual void FrameBelowMessage(Vec3 /*point*/, float /*yaw*/ = 0) {}
    // Shows a point close up, to the right of a card that covers the middle of the screen. Yaw in degrees.
    virtual void FrameBesideCard(Vec3 /*point*/, float /*yaw*/) {}
    // The camera sees that point at an angle: the line to it points this many degrees further right than the yaw.
    virtual float AngleBesideCard() const { return 0; }
    virtual float Yaw() const { return 0; } // direction of the camera in degrees; 0 looks along world z
    virtual void Shake(float /*amount*/) {}
    virtual void ResetFollow() {}
};
