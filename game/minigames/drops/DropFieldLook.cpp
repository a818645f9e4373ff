/*
 * Turns the simulated drops into things on screen; it holds the field by const reference and only
 * reads it. LateUpdate walks the field's deque in order, and slot n of the shown list belongs to
 * drop n. That list grows on demand and never shrinks, which fits because drops are reused and not
 * removed. PoseOf derives place, scale, shadow and halo from a drop's state and age, and
 * LateUpdate copies them to the renderers. The mesh and the materials are made once in the
 * constructor and shared by the slots.
 */
#include "game/minigames/drops/DropFieldLook.h"

#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleStyle.h"
#include "game/look/ProceduralTextures.h"
#include "game/scene/Ground.h"
#include "game/scene/MeshBuilder3D.h"
#include "game/scene/RenderKit.h"
#include "game/ui/effects/UiAnim.h"

#include <algorithm>
#include <cmath>

namespace {
// Height from which drops fall; seconds for which they shrink before they dry up.
constexpr float SkyHeight = 10, FadeTime = 0.6f;
constexpr int HaloOrder = SortOrder::Shadow + 1;
// A pale glow around each drop. Without it, blue drops are hard to see in front of blue creatures.
constexpr float ShellSize = 1.2f, DropMiddle = 0.4f; // relative to the drop's size
constexpr Color ShellColor{1.1f, 1.15f, 1.2f, 0.85f};

// Builds the mesh by turning a profile curve around the vertical axis. The profile runs from the
// tip at height 1 down to height 0. The power of the sine is near zero at the top, which draws
// that end into a point, and near one at the bottom, which leaves it round.
std::unique_ptr<Mesh> Teardrop() {
    constexpr std::uint32_t Rows = 14, Columns = 18;
    const auto profile = [](int row) {
        const float down = static_cast<float>(row) * Pi / Rows;
        return Vec2(std::sin(down) * std::pow(std::sin(down / 2), 1.15f) * 0.62f, 0.5f * std::cos(down) + 0.5f);
    };
    MeshBuilder3D drop;
    for (int row = 0; row <= static_cast<int>(Rows); ++row) {
        // The normal is the line between the neighbouring rows, turned by 90 degrees to face
        // outward. At both ends the radius is zero, so the normal is set straight up or down
        // there.
        const Vec2 place = profile(row), chord = profile(std::min(row + 1, 14)) - profile(std::max(row - 1, 0));
        const Vec2 normal = row == 0 ? Vec2(0, 1) : row == 14 ? Vec2(0, -1) : Normalized(Vec2(-chord.y, chord.x));
        // The last column repeats the place of the first, so a row has 19 vertices and the quads
        // can close the ring without wrapping their indices.
        for (std::uint32_t column = 0; column <= Columns; ++column) {
            const float around = Tau * static_cast<float>(column) / Columns;
            const Vec3 way(std::cos(around), 0, std::sin(around)), point = way * place.x + Up * place.y;
            drop.AddVertex(point, Normalized(way * normal.x + Up * normal.y), Color::White, (point - Up * 0.4f) * 1.6f);
        }
    }
    for (std::uint32_t row = 0; row < Rows; ++row)
        for (std::uint32_t column = 0; column < Columns; ++column) {
            const std::uint32_t here = row * (Columns + 1) + column, below = here + Columns + 1;
            drop.AddQuad(here, here + 1, below + 1, below);
        }
    return drop.ToMesh("Teardrop", true);
}

NorbleStyle Water() {
    NorbleStyle style = NorbleStyle::Create(NorbleMaterialKind::Water, Color::White);
    style.BaseColor = {0.28f, 0.72f, 1};
    style.DeepColor = {0.05f, 0.35f, 0.95f};
    style.Opacity = 0.78f;
    style.Refraction = 0.04f;
    style.InnerGlow = 0.85f;
    style.Pattern = 0;
    return style;
}

NorbleStyle Gold() {
    NorbleStyle style = NorbleStyle::CrownGold();
    style.InnerGlow = 0.7f;
    return style;
}
} // namespace

DropFieldLook::DropFieldLook(const DropField& drops) : field(drops), teardrop(Keep(Teardrop())) {
    const auto body = [this](const NorbleStyle& style) {
        Material& material = Keep(RenderKit::CreateBodyMaterial());
        style.ApplyTo(material);
        return Ref<Material>(material);
    };
    const auto halo = [this](Color tint) {
        return Ref<Material>(Keep(RenderKit::CreateUnlit(Ref<Texture>(ProceduralTextures::SoftDisc()), tint)));
    };
    water = body(Water());
    gold = body(Gold());
    waterHalo = halo({0.55f, 0.9f, 1, 0.55f});
    goldHalo = halo({1, 0.85f, 0.35f, 0.65f});
    shell = Keep(RenderKit::CreateMaterial(RenderKit::FindShader("Quorbel/Halo", "Quorbel/Halo", {"Quorbel/Unlit"}),
                                           "Quorbel_DropShell"));
    shell->Set(Material::ColorId, ShellColor);
}

// The returned reference holds only until a later call adds a slot, since the vector may then move
// its elements.
DropFieldLook::Shown& DropFieldLook::ShownAt(std::size_t index) {
    while (shown.size() <= index) {
        MeshRenderer& drop = RenderKit::CreateMeshObject("Drop", &Object(), water, SortOrder::NorbleBase, teardrop);
        drop.CastsShadows = true;
        MeshRenderer& light =
            RenderKit::CreateMeshObject("DropShell", &drop.Object(), shell, SortOrder::NorbleBase, teardrop);
        // Scaling starts from the drop's base, so the shell is lowered to keep both middles
        // together: 0.4 * (1 - 1.2) = -0.08, and -0.08 + 1.2 * 0.4 is 0.4 again.
        light.Object().SetPosition(Up * DropMiddle * (1 - ShellSize));
        light.Object().SetScale(ShellSize);
        shown.push_back(
            {drop, light,
             RenderKit::CreateGroundQuad("DropShadow", &Object(), RenderKit::ShadowMaterial(), SortOrder::Shadow),
             RenderKit::CreateGroundQuad("DropHalo", &Object(), waterHalo, HaloOrder)});
    }
    return shown[index];
}

DropFieldLook::Pose DropFieldLook::PoseOf(const DropField::Drop& drop, float turn) const {
    const float size = drop.IsGolden() ? 1.05f : 0.85f;
    switch (drop.State) {
    case DropState::Falling: {
        // The square makes the drop speed up as in free fall: after half the time it has come down
        // only a quarter of the way, to height 7.5.
        const float fallen = Clamp01(drop.Age / DropField::FallTime);
        return {Ground::ToWorld(drop.Position, (1 - fallen * fallen) * SkyHeight), size * Vec3(0.85f, 1.25f, 0.85f),
                0.25f + 0.75f * fallen};
    }
    case DropState::Flying:
        return {drop.Air, size * Vec3(0.9f, 1.15f, 0.9f), Clamp01(1 - 0.25f * drop.Air.y)};
    case DropState::Collected: {
        // The squared way lets the drop start slowly and then rush to the mouth while it shrinks
        // to a fifth of its size. It follows the collector's current position; without a collector
        // it shrinks where it lay.
        const float way = Clamp01(drop.Age / DropField::CollectTime);
        const Vec3 mouth = drop.Collector ? Ground::ToWorld(drop.Collector->Position, 0.6f) : drop.Air;
        return {drop.Air + (mouth - drop.Air) * way * way, Vec3(size * (1 - 0.8f * way))};
    }
    case DropState::Landed: {
        // Stays 1 until age 13.4, then goes down to 0 at age 14.
        const float fade = Clamp01((DropField::Life - drop.Age) / FadeTime);
        const float full = size * std::max(UiAnim::EaseOutBack(Clamp01(drop.Age * 4), 1.9f), 0.05f) * fade;
        // Dies out after two thirds of a second. The width grows as the height shrinks, so the
        // drop looks squashed by its landing.
        const float wobble = std::max(1 - 1.5f * drop.Age, 0.0f) * std::sin(drop.Age * 18) * 0.22f;
        return {Ground::ToWorld(drop.Position, 0.12f + 0.04f * std::sin(clock * 3.2f + turn)),
                full * Vec3(1 + wobble, 1 - wobble, 1 + wobble), 0.8f * fade,
                fade * (0.85f + 0.15f * std::sin(clock * 4 + turn))};
    }
    case DropState::Gone:
        break;
    }
    return {};
}

void DropFieldLook::LateUpdate() {
    clock += Clock::Delta();
    std::size_t index = 0;
    for (const DropField::Drop& drop : field.Drops()) {
        const auto& [body, light, shadow, halo] = ShownAt(index++);
        // Spreads the angles of drops with neighbouring ids: 1, 2 and 3 give 137, 274 and 51.
        // PoseOf uses the same number to keep their bobbing out of step.
        const float turn = static_cast<float>(drop.Id * 137 % 360), size = drop.IsGolden() ? 1.05f : 0.85f;
        const Pose pose = PoseOf(drop, turn);
        body->Object().SetActive(drop.State != DropState::Gone);
        shadow->Object().SetActive(pose.Shadow > 0.01f);
        halo->Object().SetActive(pose.Halo > 0.01f);
        if (drop.State == DropState::Gone) continue;
        // Set anew each frame because a reused slot may now hold a drop of the other kind.
        body->SetLook(drop.IsGolden() ? gold : water);
        body->SortingOrder = SortOrder::ForY(drop.Position.y);
        light->SortingOrder = body->SortingOrder - 1;
        body->Object().SetPosition(pose.Place);
        body->Object().SetRotation(Euler(0, turn + clock * (drop.IsGolden() ? 90.0f : 30.0f), 0));
        body->Object().SetScale(pose.Scale);
        shadow->Object().SetPosition(Ground::ToWorld(drop.Position, 0.025f));
        shadow->Object().SetScale(1.3f * size * pose.Shadow);
        halo->SetLook(drop.IsGolden() ? goldHalo : waterHalo);
        halo->Object().SetPosition(Ground::ToWorld(drop.Position, 0.03f));
        halo->Object().SetScale(2.4f * size * pose.Halo);
    }
}
