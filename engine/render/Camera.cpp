/*
 * Turns the position and rotation of the camera's object into matrices, and converts points
 * between the world and the picture. ToViewport and ViewportRay share the same measure, the
 * tangent of half the field of view.
 */
#include "engine/render/Camera.h"

#include "engine/app/Display.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

float Camera::Aspect() {
    return static_cast<float>(std::max(Display::Width(), 1)) / static_cast<float>(std::max(Display::Height(), 1));
}

Mat4 Camera::View() const {
    // The conjugate undoes a unit rotation. A world point is first moved by the negative position
    // and then turned back.
    const Mat4 turnBack = glm::mat4_cast(glm::conjugate(Object().WorldRotation()));
    return glm::translate(turnBack, -Object().WorldPosition());
}

Mat4 Camera::Projection() const { return glm::perspectiveLH_NO(Radians(FieldOfView), Aspect(), Near, Far); }

Vec3 Camera::ToViewport(Vec3 world) const {
    const Vec3 seen(View() * Vec4(world, 1.0f));
    // The lower limit avoids dividing by zero for points level with the camera.
    const float half = std::tan(Radians(FieldOfView) * 0.5f) * std::max(std::abs(seen.z), 1e-6f);
    return {0.5f + seen.x / (half * Aspect()) * 0.5f, 0.5f + seen.y / half * 0.5f, seen.z};
}

Vec3 Camera::ToScreen(Vec3 world) const { return ToViewport(world) * Vec3(Display::Width(), Display::Height(), 1.0f); }

Ray Camera::ViewportRay(Vec2 point) const {
    const float half = std::tan(Radians(FieldOfView) * 0.5f);
    const Vec2 offset = (point * 2.0f - 1.0f) * Vec2(half * Aspect(), half);
    return {Object().WorldPosition(), glm::normalize(Object().WorldRotation() * Vec3(offset, 1.0f))};
}

Ray Camera::ScreenRay(Vec2 pixel) const { return ViewportRay(pixel / Vec2(Display::Width(), Display::Height())); }
