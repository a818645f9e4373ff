/*
 * Runs a floor of hexagonal stones, each a small state machine. Wear takes a stone from Solid
 * through Cracked and Weak to Sinking, one stage a call; from there Tick leads it by time alone
 * through Gone and Rising back to Solid. A stone's height isn't stored but follows from its state
 * and timer, so the two must change together. SinkOne and Settle force or undo the last stage, and
 * Follow sets a state directly instead of deriving it from steps.
 */
#include "game/minigames/hexfall/HexTiles.h"

#include "engine/base/Random.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/sound/Sfx.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

using Random::Range;

namespace {
// Heights at which a sinking stone is gone or splashes, and at which a rising one surfaces.
constexpr float GoneDepth = -6, SplashDepth = -0.35f, SurfaceDepth = -0.85f;

// Maps q and r from -5 to 5 onto the slots 0 to 120; (0, 0) gets 5 * 11 + 5 = 60. Callers must
// check the range first: (0, 6) would land on slot 66, which belongs to (1, -5).
constexpr std::size_t PlaceOf(int q, int r) {
    return static_cast<std::size_t>((q + HexTiles::Rings) * HexTiles::Across + r + HexTiles::Rings);
}

void Enter(HexTile& tile, TileState state) {
    tile.State = state;
    tile.Timer = 0;
}

// LongAgo exceeds StageCooldown, so the first step on a renewed stone counts at once.
void Renew(HexTile& tile) {
    Enter(tile, TileState::Solid);
    tile.SinceChange = HexTile::LongAgo;
    tile.Occupied = 0;
}

void ShowCrack(const HexTile& tile) {
    FxKit::Puff(Ground::ToWorld(tile.Center, 0.1f), Up * 0.4f, 0.8f, 0.45f, Color::White.WithAlpha(0.55f));
}

void HearCrack(const HexTile& tile) { Sfx::PlayAt(SfxId::Crack, Ground::ToWorld(tile.Center), 0.6f, Sfx::Vary(110)); }

void ShowCrumbs(const HexTile& tile) {
    if (!FxKit::Ready()) return;
    for (int crumb = 0; crumb < 5; ++crumb) {
        const float x = Range(-1.5f, 1.5f), y = Range(1.5f, 3.0f), z = Range(-1.5f, 1.5f);
        FxKit::Drop(Ground::ToWorld(tile.Center, 0.1f), {x, y, z}, Range(0.06f, 0.12f), 0.5f, {0.6f, 0.55f, 0.55f});
    }
}

void ShowSplash(const HexTile& tile) {
    FxKit::Splash(Ground::ToWorld(tile.Center), 0.75f, {0.7f, 0.85f, 1});
    Sfx::PlayAt(SfxId::TileFall, Ground::ToWorld(tile.Center), 0.55f, Sfx::Vary(90));
}

void ShowSurfacing(const HexTile& tile) {
    FxKit::Splash(Ground::ToWorld(tile.Center), 0.55f, {0.7f, 0.9f, 1});
    Sfx::PlayAt(SfxId::SplashSmall, Ground::ToWorld(tile.Center), 0.4f, Sfx::Vary(90));
}
} // namespace

// A sinking stone stays at -0.04 while its timer is negative, then falls with the square of time:
// it passes -0.35 after about 0.21 s and -6 after about 0.92 s. A rising one starts at -3.5, and
// the sine lifts it slightly above 0 just before it comes to rest.
float HexTile::Height() const {
    switch (State) {
    case TileState::Solid:
        return 0;
    case TileState::Cracked:
        return -0.03f;
    case TileState::Weak:
        return -0.08f;
    case TileState::Sinking:
        return -0.04f - (Timer > 0 ? 7 * Timer * Timer : 0);
    case TileState::Gone:
        return GoneDepth;
    case TileState::Rising: {
        const float risen = Clamp01(Timer / HexTiles::RiseTime);
        return 0.12f * std::sin(risen * Pi) - 3.5f * (1 - risen) * (1 - risen);
    }
    }
    return 0;
}

HexTiles::HexTiles() {
    places.fill(-1);
    const float side = std::sqrt(3.0f);
    for (int q = -Rings; q <= Rings; ++q) {
        for (int r = -Rings; r <= Rings; ++r) {
            // Cuts two corners off the square of coordinates, for example (5, 1), whose sum is 6.
            // That leaves 91 stones; the other slots keep their -1.
            if (std::abs(q + r) > Rings) continue;
            const auto column = static_cast<float>(q), row = static_cast<float>(r);
            const Vec2 center = Vec2(1.5f * column, side * (column / 2 + row)) * TileRadius;
            places[PlaceOf(q, r)] = static_cast<int>(tiles.size());
            tiles.push_back({.Q = q, .R = r, .Center = center});
            radius = std::max(radius, glm::length(center) + TileRadius);
        }
    }
}

// Inverts the constructor's formula for the centres, then rounds to the nearest hexagon. The
// negated comparison also turns away NaN, before anything is rounded to an integer.
int HexTiles::IndexAt(Vec2 point) const {
    if (!(glm::length(point) < radius)) return -1;
    const float column = point.x * 2 / 3 / TileRadius;
    const float row = (point.y / std::sqrt(3.0f) - point.x / 3) / TileRadius;
    int q = RoundToInt(column), r = RoundToInt(row);
    const int third = RoundToInt(-column - row);
    // The three hexagon coordinates always add up to zero. So the one with the largest rounding error is computed from
    // the other two.
    const float offColumn = std::abs(static_cast<float>(q) - column);
    const float offRow = std::abs(static_cast<float>(r) - row);
    // Example: column 0.45 and row 0.4 round to 0, 0 and -1, with errors 0.45, 0.4 and 0.15, so q
    // becomes 1. If the third error is the largest, q and r stay, as the third value isn't needed
    // afterwards.
    const float offThird = std::abs(static_cast<float>(third) + column + row);
    if (offColumn > offRow && offColumn > offThird)
        q = -r - third;
    else if (offRow > offThird)
        r = -q - third;
    return std::max(std::abs(q), std::abs(r)) <= Rings ? places[PlaceOf(q, r)] : -1;
}

HexTile* HexTiles::At(Vec2 point) {
    const int index = IndexAt(point);
    return index >= 0 ? &tiles[static_cast<std::size_t>(index)] : nullptr;
}
const HexTile* HexTiles::At(Vec2 point) const {
    const int index = IndexAt(point);
    return index >= 0 ? &tiles[static_cast<std::size_t>(index)] : nullptr;
}

float HexTiles::Safety(Vec2 point) const {
    const HexTile* tile = At(point);
    if (!tile || !tile->Carries()) return 0;
    // Indexed by TileState, from Solid to Sinking. Carries() lets no later state through, so four
    // entries are enough.
    constexpr float byState[] = {1, 0.6f, 0.2f, 0.02f};
    return byState[static_cast<int>(tile->State)];
}

void HexTiles::Reset() {
    Collapsing = false;
    for (HexTile& tile : tiles) Renew(tile);
}

// Doesn't check the cooldown itself; that is what CanWear is for. Stones that already sink, are
// gone or rise stay untouched, including their SinceChange.
void HexTiles::Wear(HexTile& tile) {
    switch (tile.State) {
    case TileState::Solid:
        tile.State = TileState::Cracked;
        ShowCrack(tile);
        HearCrack(tile);
        break;
    case TileState::Cracked:
        tile.State = TileState::Weak;
        ShowCrumbs(tile);
        break;
    case TileState::Weak:
        tile.State = TileState::Sinking;
        // Tick counts up from -0.9, so the stone still carries for 0.9 s and drops once the timer
        // passes 0.
        tile.Timer = -SinkDelay;
        break;
    default:
        return;
    }
    tile.SinceChange = 0;
}

void HexTiles::SinkOne() {
    HexTile* chosen = nullptr;
    float farthest = -1;
    for (HexTile& tile : tiles) {
        if (!tile.IsSafe()) continue;
        // The random part of up to 4 units blurs the order: a stone at distance 6 can win over one
        // at 9, but the middle stone can't.
        const float distance = glm::length(tile.Center) + Range(0.0f, 4.0f);
        if (distance <= farthest) continue;
        farthest = distance;
        chosen = &tile;
    }
    if (!chosen) return;
    // Wear then takes the stone straight to Sinking, whatever stage it had reached.
    chosen->State = TileState::Weak;
    Wear(*chosen);
}

void HexTiles::Settle() {
    for (HexTile& tile : tiles) // a stone that was touched still carried someone when this frame began
        if (tile.State == TileState::Sinking && (tile.Timer < 0 || tile.Touched)) Enter(tile, TileState::Weak);
}

void HexTiles::Tick(float dt) {
    for (HexTile& tile : tiles) {
        // Comparing the height before and after the step makes each splash happen once, in the
        // frame that crosses the threshold.
        const float before = tile.Height();
        switch (tile.State) {
        case TileState::Solid:
        case TileState::Cracked:
        case TileState::Weak:
            tile.SinceChange += dt;
            break;
        case TileState::Sinking:
            tile.Timer += dt;
            if (before >= SplashDepth && tile.Height() < SplashDepth) ShowSplash(tile);
            if (tile.Height() < GoneDepth) Enter(tile, TileState::Gone);
            break;
        case TileState::Gone:
            // The timer stands still too, but stones that are already rising finish.
            if (Collapsing) break;
            tile.Timer += dt;
            if (tile.Timer >= RegrowDelay) Enter(tile, TileState::Rising);
            break;
        case TileState::Rising:
            tile.Timer += dt;
            if (before <= SurfaceDepth && tile.Height() > SurfaceDepth) ShowSurfacing(tile);
            if (tile.Timer >= RiseTime) Renew(tile);
            break;
        }
    }
}

void HexTiles::Follow(HexTile& tile, TileState state, float timer) {
    const TileState before = std::exchange(tile.State, state);
    tile.Timer = timer;
    if (state == TileState::Solid) tile.SinceChange = HexTile::LongAgo;
    if (state == TileState::Cracked || state == TileState::Weak) tile.SinceChange = 0;
    if (state == TileState::Cracked) {
        if (before == TileState::Solid) ShowCrack(tile);
        HearCrack(tile);
    }
    // Relies on the order of TileState. A stone that Settle brought back from Sinking to Weak
    // drops no crumbs.
    if (state == TileState::Weak && before < TileState::Weak) ShowCrumbs(tile);
}
