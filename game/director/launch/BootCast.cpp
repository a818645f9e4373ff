/*
 * Puts a row of mascots on the launch screen and moves, fades and hides them together as the
 * launch goes on. Build has to come first, because it creates the row, the group and the mascots
 * that the other methods use. Mascots hop inside the row while Update shifts the row itself, so
 * both movements add up. Update works out the row's place from the given moment alone.
 */
#include "game/director/launch/BootCast.h"

#include "engine/ui/CanvasGroup.h"
#include "game/ui/Ui.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiAnim.h"

namespace {
// Mascots stand at Ground within the row. The row itself starts 40 units low, at Unsettled, and
// rises to 0 while loading.
constexpr float Ground = -232, Unsettled = -40; // layout units
constexpr float FallSpeed = 900, IdleHop = 430;
constexpr float ExitDepth = -520;

// Sorted by Delay, from the outer mascots to the middle one. Build makes the last entry the hero
// and Leap gives it the highest jump, so the big one has to stay last.
constexpr struct {
    const char* Name;
    MascotKind Kind;
    float X, Size, Delay, Height; // layout units; Delay in seconds
} Row[] = {{"Mascot_Gold", MascotKind::Gold, -575, 215, 0.10f, 820},
           {"Mascot_Orange", MascotKind::Orange, 575, 215, 0.18f, 820},
           {"Mascot_Pink", MascotKind::Pink, -318, 275, 0.30f, 860},
           {"Mascot_Green", MascotKind::Green, 318, 275, 0.38f, 860},
           {"Mascot_Blue", MascotKind::Blue, 0, 330, 0.56f, 1050}};

struct RowPlace {
    float Y, Alpha;
};
RowPlace PlaceAt(const BootMoment& moment) {
    const float time = moment.StageTime;
    switch (moment.Stage) {
    case BootStage::Loading:
        // Rises quickly, then slows down: at time 0.25 the easing gives 0.875, so the row is at
        // -5. It arrives at 0.5.
        return {Unsettled * (1 - UiAnim::EaseOutCubic(2 * time)), 1};
    case BootStage::NamePick: {
        // Sinks slowly at first: at time 0.2 the easing gives 0.125, so the row is 65 units down
        // with alpha 0.875.
        const float gone = UiAnim::EaseInCubic(time / 0.4f);
        return {ExitDepth * gone, 1 - gone};
    }
    case BootStage::Revealing:
        // With a card, the row stays where NamePick leaves it, sunk and invisible. Without one it
        // fades on the spot: full until 0.12, half at 0.23, gone at 0.34.
        return moment.HasCard ? RowPlace{ExitDepth, 0} : RowPlace{0, 1 - Clamp01((time - 0.12f) / 0.22f)};
    default:
        return {Unsettled, 1};
    }
}
} // namespace

void BootCast::Build(RectTransform& content) {
    row = Ui::CreateRect("Mascots", content, {.Position = {0, Unsettled}});
    group = row->Object().Add<CanvasGroup>();
    group->SetCatchesPointers(false);
    Ui::CreateImage("FloorGlow", *row, BootArt::SoftDisc(), {0.98f, 0.8f, 1, 0.2f},
                    {.Position = {0, Ground}, .Size = {1500, 200}});
    for (const auto& place : Row) {
        BootMascot& mascot = BootMascot::Create(place.Name, *row, place.Kind, place.Size, {place.X, Ground});
        mascot.DropIn(place.Delay, place.Height, FallSpeed);
        mascot.LookAt({place.X < 0 ? 0.6f : -0.6f, 0.6f});
        mascot.IdleHopStrength = IdleHop;
        // Landed and hero are read when a mascot lands, so both may be set after this line. Adding
        // the row's position keeps the place right while the row is still rising or shaking.
        mascot.Landed = [this](BootMascot& who, float) {
            if (Landed) Landed(who, row->Position() + who.Root().Position(), &who == hero.Get());
        };
        mascots.push_back(mascot);
    }
    hero = mascots.back();
}

void BootCast::Cheer(float seconds) {
    for (const auto& mascot : mascots) {
        mascot->Happy(seconds);
        // Turns each gaze up and towards the middle: a mascot at -575 gets about 0.96, the one at
        // 0 looks straight up.
        mascot->LookAt({mascot->Root().Position().x / -600, 1});
    }
}

void BootCast::HopByThemselves(bool on) {
    for (const auto& mascot : mascots) mascot->IdleHops = on;
}

void BootCast::HopAll(float strength) {
    // Mascots that are still in the air are left alone, so their fall isn't disturbed.
    for (const auto& mascot : mascots)
        if (mascot != hero && mascot->IsGrounded()) mascot->Hop(strength);
}

void BootCast::Leap() {
    // The five jumps have strengths 700, 740, 780, 820 and 860, in falling order.
    float strength = 700;
    for (const auto& mascot : mascots) {
        mascot->Happy(2);
        mascot->Hop(strength);
        strength += 40;
    }
}

void BootCast::Update(const BootMoment& moment) {
    const RowPlace place = PlaceAt(moment);
    row->SetPosition(Vec2(0, place.Y) + moment.Shake);
    group->SetAlpha(place.Alpha);
    row->Object().SetActive(place.Alpha > 0.001f);
}
