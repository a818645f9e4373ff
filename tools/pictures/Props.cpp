/*
 * Builds props from simple shapes and puts them into a scene. Each public function models its prop
 * around the origin at a fixed size, then scales and turns it and passes it to Put, which creates
 * an object at the wanted place. The Prop component on that object turns the shape into a mesh in
 * its constructor and shows it from Start on.
 */
#include "tools/pictures/Props.h"

#include "engine/render/Drawable.h"
#include "engine/scene/SceneObject.h"
#include "game/scene/RenderKit.h"
#include "tools/models/Wardrobe.h"

#include <algorithm>
#include <cmath>

namespace {
class Prop final : public Component {
public:
    explicit Prop(const Shape& shape) : mesh("Prop") {
        const Model model = Shaded("Prop", shape);
        std::vector<Vec3> places, normals;
        std::vector<Color> colors;
        for (const auto& [place, normal, paint, material] : model.Corners) {
            places.push_back(place);
            normals.push_back(normal);
            // The material travels in the fourth channel of the vertex colour, which is how
            // Glowing in Bomb reaches the mesh.
            colors.emplace_back(paint.x, paint.y, paint.z, material);
        }
        mesh.SetPositions(places);
        mesh.SetNormals(normals);
        mesh.SetColors(colors);
        mesh.SetTriangles(model.Triangles);
        mesh.RecalculateBounds();
    }
    // The lit object gets a pointer to the member mesh, not a mesh of its own.
    void Start() override { RenderKit::CreateLitObject("Look", &Object(), RenderKit::CosmeticMaterial(), &mesh, true); }

private:
    Mesh mesh;
};

void Put(SceneObject& parent, const Shape& shape, Vec3 place) {
    SceneObject& object = SceneObject::Create("Prop", &parent);
    object.SetPosition(place);
    object.Add<Prop>(shape);
}

// The rotation that turns the up direction to the given one.
Quat Toward(Vec3 way) {
    // The cross product is the axis to turn around. It vanishes when `way` is parallel to Up, and
    // then there is no rotation. `way` must have length 1, as its y is taken for the cosine of the
    // angle; the clamp keeps rounding errors out of acos.
    const Vec3 axis = glm::cross(Up, way);
    return glm::length(axis) < 0.001f ? Quat(1, 0, 0, 0)
                                      : glm::angleAxis(std::acos(Clamp(way.y, -1, 1)), Normalized(axis));
}
} // namespace

void Props::Drop(SceneObject& parent, Vec3 place, float size, bool isGolden, float lean) {
    Outline profile{{0, -0.62f}};
    for (int step = 1; step <= 14; ++step) {
        // The round belly: an arc of radius 0.62 from the bottom at -90 degrees to 0.42 radians
        // above the middle. It ends at about (0.566, 0.253), just where the tip begins.
        const float turn = -Pi / 2 + static_cast<float>(step) / 14 * (Pi / 2 + 0.42f);
        profile.emplace_back(0.62f * std::cos(turn), 0.62f * std::sin(turn));
    }
    // The tip starts at step 1, because the arc has already added the point for step 0. The second
    // factor makes the sides curve inwards: halfway up the radius is 0.248 instead of the 0.283 of
    // a straight cone. At the last step it is 0, which closes the drop.
    for (int step = 1; step <= 8; ++step) {
        const float up = static_cast<float>(step) / 8;
        profile.emplace_back(0.566f * (1 - up) * (1 - 0.25f * up), 0.253f + 0.95f * up);
    }
    const Color color = isGolden ? Color(1, 0.76f, 0.16f) : Color(0.12f, 0.56f, 1);
    Put(parent, Lathe(profile, color, 28).Scaled(size).Turned(0, 0, lean), place);
}

void Props::Bomb(SceneObject& parent, Vec3 place, float size) {
    Shape bomb = Ball(Vec3(1), Color(0.2f, 0.17f, 0.4f), 16);
    // The lowest ring lies inside the ball, about 0.93 from its centre, so no gap shows between
    // the two.
    bomb += Lathe({{0.36f, 0.86f}, {0.38f, 1.02f}, {0.33f, 1.14f}, {0, 1.16f}}, Paint::Gold, 20);
    bomb += Tube(
        Curve({{0, 1.1f, 0}, {0.04f, 1.34f, 0}, {0.2f, 1.52f, 0}, {0.42f, 1.56f, 0}}, 5), [](float) { return 0.075f; },
        Paint::Cream);
    bomb += Ball(Vec3(0.2f), Color(1, 0.62f, 0.1f, Glowing), 8).At(0.46f, 1.56f, 0);
    // The paler spark is smaller than the orange one but sits 0.14 off its centre, so it sticks
    // out on that side instead of vanishing inside.
    bomb += Ball(Vec3(0.12f), Color(1, 0.95f, 0.6f, Glowing), 8).At(0.46f, 1.58f, -0.14f);
    Put(parent, bomb.Scaled(size).Turned(0, 0, -12), place);
}

// The ball's dark spots are separate caps, to give them smooth edges.
void Props::Football(SceneObject& parent, Vec3 place, float size) {
    // The caps float slightly above the ball of radius 1, so the two surfaces don't coincide. Wide
    // is the angle in radians from a cap's centre to its rim.
    constexpr float Out = 1.012f, Wide = 0.36f;
    const float golden = (1 + std::sqrt(5.0f)) / 2;
    Outline cap;
    for (int step = 6; step > 0; --step) {
        const float turn = Wide * static_cast<float>(step) / 6;
        cap.push_back(Out * Vec2(std::sin(turn), std::cos(turn)));
    }
    cap.emplace_back(0, Out);
    Shape ball = Ball(Vec3(1), Paint::Snow, 20);
    for (int axis = 0; axis < 3; ++axis)
        for (int signs = 0; signs < 4; ++signs) {
            // Three axes with four sign pairs give the 12 corners of an icosahedron. Axis 0 with
            // signs 2, for example, is (-1, 1.618, 0), about 32 degrees from Up. Neighbours are
            // about 63 degrees apart and a cap spans about 41, so the spots never touch.
            Vec3 corner(0.0f);
            corner[axis] = signs & 1 ? 1.0f : -1.0f;
            corner[(axis + 1) % 3] = signs & 2 ? golden : -golden;
            const Quat turn = Toward(Normalized(corner));
            ball += Lathe(cap, Paint::Ink, 15).Bent([turn](Vec3 point) { return turn * point; });
        }
    Put(parent, ball.Scaled(size).Turned(24, 30, 10), place);
}

void Props::BeachBall(SceneObject& parent, Vec3 place, float size) {
    const Shape ball = Ball(Vec3(1), Paint::Snow, 24).Painted([](Vec3 point) {
        constexpr Color Panels[] = {Paint::Red, Paint::Snow, Paint::Yellow, Paint::Snow, Paint::Blue, Paint::Snow};
        // The added 1 keeps the value positive, from 0.5 to 1.5, so the panel index can't be
        // negative. A point at x = 0, z = -1 gives 0.75, then 4.5, and so the blue panel 4. Close
        // to both poles the panels give way to a white cap.
        const float turn = std::atan2(point.z, point.x) / Tau + 1;
        return std::abs(point.y) > 0.965f ? Paint::Snow : Panels[static_cast<int>(turn * 6) % 6];
    });
    Put(parent, ball.Scaled(size).Turned(-28, 12, 24), place);
}
