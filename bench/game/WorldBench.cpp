// Compares a frame of the game's own physics with the same circles in a general physics library.

#include "engine/base/Random.h"
#include "engine/scene/Scene.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Pushable.h"

#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

namespace {
constexpr float FrameTime = 1.0f / 60, BodyRadius = 0.9f, PropRadius = 0.6f, Drag = 0.8f;
constexpr int Bodies = 12;
constexpr int FramesPerKick = 60; // all bodies change direction after this many frames

struct Circle {
    Vec2 Place, Velocity;
    float Radius;
};

// Twelve norbles and some props, on a floor three times as large as their area.
struct Floor {
    std::vector<Circle> Circles;
    float Half;

    explicit Floor(int props) {
        Random::Seed(7);
        const int count = Bodies + props;
        Half = std::sqrt(static_cast<float>(count) * Pi * BodyRadius * BodyRadius * 3) / 2;
        const int columns = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count))));
        const float gap = 2 * Half / static_cast<float>(columns);
        for (int index = 0; index < count; ++index)
            Circles.push_back(
                {Vec2(static_cast<float>(index % columns) + 0.5f, static_cast<float>(index / columns) + 0.5f) * gap
                     - Half,
                 Vec2(0.0f), index < Bodies ? BodyRadius : PropRadius});
    }
    void Kick() {
        for (Circle& circle : Circles) circle.Velocity = Random::InCircle() * 12.0f;
    }
    // The four walls around the floor: left, right, bottom, top.
    std::array<Rect, 4> Walls() const {
        const float length = 2 * Half + 2;
        return {{{-Half - 1, -Half - 1, 1, length},
                 {Half, -Half - 1, 1, length},
                 {-Half - 1, -Half - 1, length, 1},
                 {-Half - 1, Half, length, 1}}};
    }
};

void OwnWorld(benchmark::State& state) {
    Floor floor(static_cast<int>(state.range(0)));
    NorbleWorld world;
    for (const Rect& wall : floor.Walls()) world.Walls.push_back(wall);
    for (const Circle& circle : floor.Circles) {
        SceneObject& object = SceneObject::Create("Circle");
        if (circle.Radius == BodyRadius) {
            NorbleBody& body = object.Add<NorbleBody>();
            body.ResetAt(circle.Place);
            body.Acceleration = 0;
            world.Add(body);
        } else {
            Pushable& prop = object.Add<Pushable>();
            prop.Setup(circle.Radius, 1);
            prop.Drag = Drag;
            prop.Place(circle.Place, {0, 0});
            world.Pushables.push_back(&prop);
        }
    }
    int frame = 0;
    for (auto _ : state) {
        if (frame++ % FramesPerKick == 0) {
            floor.Kick();
            for (std::size_t index = 0; index < floor.Circles.size(); ++index)
                (index < Bodies ? world.Norbles[index]->Velocity : world.Pushables[index - Bodies]->Velocity) =
                    floor.Circles[index].Velocity;
        }
        world.Step(FrameTime);
    }
    Scene::Clear();
}

void Box2D(benchmark::State& state) {
    Floor floor(static_cast<int>(state.range(0)));
    b2World world({0, 0});
    for (const Rect& wall : floor.Walls()) {
        b2BodyDef def;
        def.position.Set(wall.Center().x, wall.Center().y);
        b2PolygonShape shape;
        shape.SetAsBox(wall.Width / 2, wall.Height / 2);
        world.CreateBody(&def)->CreateFixture(&shape, 0);
    }
    std::vector<b2Body*> bodies;
    for (const Circle& circle : floor.Circles) {
        b2BodyDef def;
        def.type = b2_dynamicBody;
        def.position.Set(circle.Place.x, circle.Place.y);
        def.linearDamping = Drag;
        def.fixedRotation = true;
        b2CircleShape shape;
        shape.m_radius = circle.Radius;
        b2FixtureDef fixture;
        fixture.shape = &shape;
        fixture.density = 1 / (Pi * circle.Radius * circle.Radius);
        fixture.restitution = 0.5f;
        fixture.friction = 0;
        bodies.push_back(world.CreateBody(&def));
        bodies.back()->CreateFixture(&fixture);
    }
    int frame = 0;
    for (auto _ : state) {
        if (frame++ % FramesPerKick == 0) {
            floor.Kick();
            for (std::size_t index = 0; index < bodies.size(); ++index)
                bodies[index]->SetLinearVelocity({floor.Circles[index].Velocity.x, floor.Circles[index].Velocity.y});
        }
        world.Step(FrameTime, 8, 3);
    }
}

BENCHMARK(OwnWorld)->ArgName("props")->Arg(0)->Arg(64)->Arg(256)->Unit(benchmark::kMicrosecond);
BENCHMARK(Box2D)->ArgName("props")->Arg(0)->Arg(64)->Arg(256)->Unit(benchmark::kMicrosecond);
} // namespace
