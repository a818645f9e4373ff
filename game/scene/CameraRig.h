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
    virtual void Shake(float /*amount*/) {}
    virtual void ResetFollow() {}
};
