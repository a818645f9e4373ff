#pragma once

#include "engine/render/Camera.h"
#include "engine/scene/Component.h"
#include "game/scene/CameraRig.h"

#include <array>
#include <optional>

// Moves the scene's camera. Nobody else places it: callers tell what to show, and every frame it eases there after
// everything else has moved. A round or rectangular arena always fits the picture, whatever the picture's shape.
class GameCamera final : public Component, public CameraRig {
public:
    static constexpr float FieldOfView = 36;                    // degrees, but for shots
    static constexpr float Pitch = 50, FocusPitch = 42;         // degrees downward
    static constexpr float BandTop = 0.92f, BandBottom = 0.01f; // the part of the picture's height an arena fills
    static constexpr float BandWidth = 0.98f;                   // and of its width
    static constexpr float FollowSharpness = 4;                 // per second
    static constexpr float StrongestShake = 0.6f;               // world units

    // On the scene's camera, which it makes when there is none.
    static GameCamera& Create();
    // World units that a pixel covers where the camera looks; 0 before it was first placed.
    static float WorldPerPixel();

    void FrameCircle(Vec2 center, float radius, bool instant) override;
    void FrameRect(Rect area, bool instant) override;
    void Focus(Vec3 point, float distance) override;
    void Shot(Vec3 aim, float distance, float pitch, float yaw, float fov, bool instant,
              float followSharpness = -1) override;
    void FrameBesideCard(Vec3 point, float yaw) override;
    float Yaw() const override { return now.Yaw; }
    void Shake(float amount) override;
    void ResetFollow() override { sharpness = 0; }
    // There at once.
    void Snap();

    Camera* View() const { return camera.Get(); }
    void LateUpdate() override;

private:
    struct Pose {
        Vec3 Aim{0.0f};
        float Distance = 30, Pitch = GameCamera::Pitch, Yaw = 0, Fov = FieldOfView;
        float Aside = 0; // where the aim appears on the screen: 0 is the middle, 1 the right edge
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
    Vec2 frameHalf{8.0f}; // of a circle its radius, twice
    Pose goal;            // of a focus or a shot
    Pose now;
    float sharpness = 0; // per second; 0: the usual one
    float shake = 0;

    // Where an arena fits: found anew only when it changes its size or the picture its shape.
    float solvedAspect = 0, solvedShift = 0, solvedDistance = 0;
    std::array<Vec3, 48> samples{};
};
