#pragma once

#include "engine/render/Camera.h"
#include "engine/scene/Component.h"
#include "game/scene/CameraRig.h"

#include <array>
#include <optional>

// Moves the scene's camera; nothing else may. Callers say what to show, and the camera eases toward it every frame,
// after everything else has moved. Round and rectangular arenas always fit the picture, whatever its aspect ratio.
class GameCamera final : public Component, public CameraRig {
public:
    static constexpr float FieldOfView = 36;                    // usual field of view in degrees; shots have their own
    static constexpr float Pitch = 50, FocusPitch = 42;         // how far the camera looks down, in degrees
    static constexpr float BandTop = 0.92f, BandBottom = 0.01f; // the part of the picture's height that arenas fill
    static constexpr float BandWidth = 0.98f;     // fraction of the picture's width that an arena may fill
    static constexpr float FollowSharpness = 4;   // how fast the camera closes in on its target, per second
    static constexpr float StrongestShake = 0.6f; // limit of the camera shake, in world units

    // Adds the rig to the scene's camera, which is created if there is none.
    static GameCamera& Create();
    // Size of a pixel in world units, at the point that the camera looks at. 0 before the camera was first placed.
    static float WorldPerPixel();

    void FrameCircle(Vec2 center, float radius, bool instant) override;
    void FrameRect(Rect area, bool instant) override;
    void Focus(Vec3 point, float distance) override;
    void Shot(Vec3 aim, float distance, float pitch, float yaw, float fov, bool instant,
              float followSharpness = -1) override;
    void FrameBelowMessage(Vec3 point, float yaw = 0) override;
    void FrameBesideCard(Vec3 point, float yaw) override;
    float AngleBesideCard() const override;
    float Yaw() const override { return now.Yaw; }
    void Shake(float amount) override;
    void ResetFollow() override { sharpness = 0; }
    // Moves the camera to its target at once.
    void Snap();

    Camera* View() const { return camera.Get(); }
    void LateUpdate() override;

private:
    struct Pose {
        Vec3 Aim{0.0f};
        float Distance = 30, Pitch = GameCamera::Pitch, Yaw = 0, Fov = FieldOfView;
        // Where the aim appears on the screen: 0 is the middle, 1 the right edge or the bottom edge.
        float Aside = 0, Below = 0;
    };
    enum class Mode { Circle, Rect, Focus, Shot };

    float Aspect() const;
    Pose Target();
    void Solve(float aspect);
    int BuildSamples();
    void Place(Vec2 offset = Vec2(0.0f));

    Ref<Camera> camera;
    Mode mode = Mode::Circle;
    Vec3 frameCenter{0.0f};
    Vec2 frameHalf{8.0f}; // half the arena's size; for a circle, both are its radius
    Pose goal;            // where Focus or Shot wants the camera
    Pose now;
    float sharpness = 0; // FollowSharpness of the current shot; 0 or less for the default
    float shake = 0;

    // Distance and shift with which the arena fits the picture, and the aspect ratio they were computed for. Updated
    // only when that or the arena's size changes.
    float solvedAspect = 0, solvedShift = 0, solvedDistance = 0;
    std::array<Vec3, 48> samples{};
};
