#include "game/scene/RingEffect.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Scene.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/RenderKit.h"

#include <algorithm>

namespace {
constexpr float ShortestLife = 0.05f;                 // seconds
constexpr float LastThickness = 0.2f, DotSize = 0.8f; // fractions of the thickness at the start
constexpr float LastDot = 0.01f;
constexpr float LeastFeather = 0.02f;
constexpr int Segments = 64, RingCorners = Segments * 4;
constexpr const char* ObjectName = "FX_Ring";
} // namespace

RingEffect::RingEffect() = default;
RingEffect::~RingEffect() = default;

void RingEffect::Spawn(Vec3 position, float startRadius, float endRadius, float thickness, float life, Color color,
                       int dots, int order) {
    if (!FxKit::Ready()) return;
    SceneObject& object = SceneObject::Create(ObjectName);
    object.SetPosition(position);
    object.SetRotation(Ground::Flat());
    object.Add<RingEffect>().Init(startRadius, endRadius, thickness, life, color, dots, order);
}

void RingEffect::ClearAll() {
    while (SceneObject* ring = Scene::Find(ObjectName)) ring->Destroy();
}

void RingEffect::Init(float from, float to, float width, float duration, Color tint, int dotCount, int order) {
    startRadius = from;
    endRadius = to;
    thickness = width;
    life = std::max(duration, ShortestLife);
    color = tint;
    mesh = std::make_unique<Mesh>("FX_Ring");
    Material& look = order <= SortOrder::Foam ? RenderKit::RippleMaterial() : RenderKit::ShockwaveMaterial();
    RenderKit::AddMeshRenderer(Object(), look, order).Shape = mesh.get();
    for (int dot = 0; dot < dotCount; ++dot) {
        const float turn = static_cast<float>(dot) / static_cast<float>(dotCount) + Random::Range(-0.08f, 0.08f);
        dots.push_back({MeshBuilder::Dir(turn * Tau), (to - from) * Random::Range(0.8f, 1.5f)});
    }
    Rebuild(0);
}

void RingEffect::Update() {
    age += Clock::Delta();
    if (age >= life)
        Object().Destroy();
    else
        Rebuild(age / life);
}

void RingEffect::Rebuild(float share) {
    const float eased = 1 - (1 - share) * (1 - share), radius = Lerp(startRadius, endRadius, eased);
    const float width = Lerp(thickness, LastThickness * thickness, share);
    const float feather = std::max(LeastFeather, RenderKit::FeatherWidth(1.5f));
    const Color faded = color.WithAlpha((1 - share) * color.A);
    builder.Clear();
    builder.AddRing(Vec2(0.0f), std::max(0.0f, radius - width), radius, faded, faded, Segments, feather);
    constexpr float Across[] = {0, 0.1f, 0.9f, 1}; // texture coordinates from the ring's inner to its outer edge
    for (std::size_t corner = 0; corner < builder.Uvs.size(); ++corner) builder.Uvs[corner] = {Across[corner % 4], 1};
    const float dotRadius = Lerp(DotSize * thickness, LastDot, share);
    for (const Dot& dot : dots)
        builder.AddDisk(dot.Way * (startRadius + eased * dot.Distance), Vec2(dotRadius), faded, faded, 10, feather);
    for (std::size_t corner = RingCorners; corner < builder.Uvs.size(); ++corner) builder.Uvs[corner] += 2.0f;
    builder.ApplyTo(*mesh);
}
