/*
 * Animates a group of icons that scatter from one point and then curve toward a target. Launch
 * creates a root object in the layer with one image per icon, each with a random burst point,
 * duration and spin. Update counts down each icon's delay, lets Move place it, and reports its
 * landing through `arrived`. Once all have landed, Update destroys the root and calls `done`.
 */
#include "game/screens/rewards/RewardFlight.h"

#include "engine/base/Random.h"
#include "game/screens/rewards/RewardBanner.h"
#include "game/ui/Ui.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>
#include <cmath>

RewardFlight& RewardFlight::Launch(RectTransform& layer, const Flock& flock, Vec2 from, RectTransform& target,
                                   std::function<void()> arrived, std::function<void()> done) {
    constexpr float Interval = 0.045f; // seconds between the starts of two icons
    RectTransform& root = Ui::CreateRect("RewardFlight", layer, {});
    // The root fills the layer, so positions relative to its centre are also relative to the
    // layer's centre.
    Ui::Stretch(root);
    RewardFlight& flight = root.Object().Add<RewardFlight>();
    flight.layer = layer;
    flight.target = target;
    flight.arrived = std::move(arrived);
    flight.done = std::move(done);
    for (int index = 0; index < flock.Count; ++index) {
        Image& image =
            Ui::CreateImage("Piece", root, flock.Art, Color::White, {.Position = from, .Size = Vec2(flock.Size)});
        image.Rect().SetScale(0);
        const float angle = Random::Range(0.0f, 2 * Pi), radius = Random::Range(50.0f, 150.0f);
        // The icons start one after another: the first at once, the fifth after 4 * 0.045 = 0.18
        // seconds.
        Piece piece{.Rt = image.Rect(), .Start = from, .Delay = Interval * static_cast<float>(index)};
        piece.Burst = from + radius * Vec2(std::cos(angle), std::sin(angle));
        piece.Duration = Random::Range(0.75f, 0.95f);
        piece.Spin = Random::Range(-200.0f, 200.0f);
        flight.pieces.push_back(piece);
    }
    return flight;
}

void RewardFlight::ClearAll(RectTransform& layer) {
    // Runs backwards so that removing a child can't shift the ones still to be visited. Only
    // direct children of the layer are checked.
    for (int index = layer.Object().ChildCount() - 1; index >= 0; --index) {
        SceneObject& child = layer.Object().Child(index);
        if (child.Get<RewardFlight>() || child.Get<RewardBanner>()) child.Destroy();
    }
}

// Places an icon from its elapsed time alone. With a duration of 0.8 seconds, the burst takes the
// first 0.24 and the flight home the rest. Launch picks durations of at least 0.75, so the
// division is sound.
void RewardFlight::Move(Piece& piece, Vec2 home) const {
    constexpr float BurstShare = 0.3f, Rise = 120; // share of the flight that is the burst; height of the arc
    const float share = Clamp01(piece.Time / piece.Duration);
    if (share < BurstShare) {
        const float t = share / BurstShare;
        piece.Rt->SetPosition(glm::mix(piece.Start, piece.Burst, UiAnim::EaseOutCubic(t)));
        piece.Rt->SetScale(UiAnim::EaseOutBack(t));
    } else {
        const float t = UiAnim::EaseInCubic((share - BurstShare) / (1 - BurstShare));
        const Vec2 middle = piece.Burst + Vec2(0, Rise);
        // The nested mixes form a quadratic Bézier curve from the burst point to `home`. Its
        // control point lies 120 above the burst point, so the icon sets off upward before it
        // turns toward the target.
        piece.Rt->SetPosition(glm::mix(glm::mix(piece.Burst, middle, t), glm::mix(middle, home, t), t));
        piece.Rt->SetScale(1 - 0.45f * t);
    }
    piece.Rt->SetRotation(piece.Spin * piece.Time * 0.3f);
}

void RewardFlight::Update() {
    // This also holds for an empty list, so a flock with a count of zero ends on its first Update
    // and still calls `done`.
    if (std::ranges::all_of(pieces, &Piece::Landed)) {
        // The callback is moved to a local variable first, so it doesn't depend on this component
        // once the object is destroyed.
        const std::function<void()> end = std::move(done);
        Object().Destroy();
        if (end) end();
        return;
    }
    const float dt = UiFx::FrameTime();
    // Worked out again each frame so that icons follow a target that moves. If the target is gone,
    // they head for the layer's centre.
    const Vec2 home = target ? target->Convert(Vec2(0.0f), *layer) : Vec2(0.0f);
    for (Piece& piece : pieces) {
        if (piece.Landed) continue;
        if (piece.Delay > 0) {
            piece.Delay -= dt;
            continue;
        }
        piece.Time += dt;
        Move(piece, home);
        if (piece.Time < piece.Duration) continue;
        // The icon is marked and hidden before the callback runs, so it can't land twice.
        piece.Landed = true;
        piece.Rt->Object().SetActive(false);
        if (arrived) arrived();
        if (Forgotten()) return; // the callback may have removed this flight
    }
}
