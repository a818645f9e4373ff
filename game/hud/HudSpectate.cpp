/*
 * Tells players that they are out, with a banner and a red flash that pass, and a bar that stays
 * until Show(false). ShowEliminated() switches on all three and sets the age to 0. From then on
 * Tick() advances the age, and flash and banner take their whole look from it. A negative age
 * means that no banner is running, so Tick() has nothing to do.
 */
#include "game/hud/HudSpectate.h"

#include "game/ui/UiButton.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float FlashSeconds = 0.9f, DropSeconds = 0.5f, StaySeconds = 1.9f, LeaveSeconds = 0.45f;
// Position of the banner before it drops in, and at rest: layout units above the middle of the screen.
constexpr float Above = 600, Place = 70;
constexpr Color FlashTint{1, 0.15f, 0.25f, 0.75f};
} // namespace

HudSpectate::HudSpectate(RectTransform& root)
    : flash(&UiCoverScreen::Backdrop("RedFlash", root, UiArt::Vignette(), FlashTint)),
      banner(&Ui::CreateRect("EliminatedBanner", root, {.Position = {0, Place}, .Size = {420, 88}})),
      bar(&Ui::CreateRect("Spectate", root, Ui::At(Ui::Bottom, {0, 26}, {600, 170}))) {
    bannerText = &HudPieces::Banner(*banner, UiArt::Red, 49, 0.5f).Title();
    SetEliminatedKey({});

    const HudPieces::Pill pill = HudPieces::AddPill("Bar", *bar, UiArt::Dark, Ui::At(Ui::Bottom, {0, 0}, {560, 52}));
    plate = &pill.Root;
    barText = &Ui::CreateFillLabel("Text", pill.Root, {}, {UiTheme::BodyOnDark(), 26, Ui::Centered, 0.6f});
    barText->Rect().SetOffsets({24, pill.Lift}, {-24, pill.Lift});
    SetText(std::string_view());
    restart = &Ui::CreateButton("SpectateRestart", *bar, {"hud.play_again", UiArt::Green, UiIcon::Play, 29},
                                Ui::At(Ui::Bottom, {0, 8}, {292, 66}));
    OfferRestart(true);
    Show(false);
}

// Shows or hides the Play Again button. Without it, the bar moves down into its place and covers less of the arena.
void HudSpectate::OfferRestart(bool offered) {
    restart->SetVisible(offered);
    plate->SetPosition({0, offered ? 114 : 0});
}

void HudSpectate::Show(bool shown) {
    bar->Object().SetActive(shown);
    // Showing the bar leaves a running banner alone, but hiding it also cancels the banner and the
    // flash.
    if (shown) return;
    age = -1;
    banner->Object().SetActive(false);
    flash->Object().SetActive(false);
}

void HudSpectate::ShowEliminated() {
    Show(true);
    age = 0;
    banner->Object().SetActive(true);
    flash->Object().SetActive(true);
    // Lifts the banner to its start at once; otherwise it could be seen where its last flight
    // ended until the next Tick().
    MoveBanner(0);
}

void HudSpectate::SetEliminatedKey(std::string_view key) {
    LocalizedText::Bind(*bannerText, key.empty() ? "hud.eliminated" : key);
}
void HudSpectate::SetText(std::string_view key) { LocalizedText::Bind(*barText, key.empty() ? "hud.spectate" : key); }
void HudSpectate::SetText(HudView::TextSource text) { LocalizedText::Bind(*barText, std::move(text)); }

void HudSpectate::Tick(float dt) {
    if (age < 0) return;
    age += dt;
    const float light = Clamp01(1 - age / FlashSeconds);
    flash->SetTint(FlashTint.WithAlpha(FlashTint.A * light));
    flash->Object().SetActive(light > 0);
    MoveBanner(age);
    // The banner ends after 2.35 seconds, long after the flash, which is gone at 0.9.
    if (age < StaySeconds + LeaveSeconds) return;
    banner->Object().SetActive(false);
    age = -1;
}

// The banner drops in from above, shakes, stays for a while, and flies off upwards.
void HudSpectate::MoveBanner(float time) {
    const float down = UiAnim::EaseOutBack(time / DropSeconds, 1.9f), since = time - DropSeconds;
    // The clamp must come before the square, which would turn the negative values before
    // StaySeconds into a rise. At 2.125 seconds the share is 0.5 and its square 0.25, so the
    // banner is 112.5 units higher and an eighth smaller.
    const float up = std::pow(Clamp01((time - StaySeconds) / LeaveSeconds), 2.0f);
    banner->SetPosition({0, Above - (Above - Place) * down + 450 * up});
    // The shake starts from a sine of 0 when the drop ends, so it sets in without a jump.
    banner->SetRotation(since < 0 ? -10 * (1 - down) : 4 * std::sin(18 * since) * std::exp(-4 * since));
    banner->SetScale(since < 0 ? 1 : (1 + 0.03f * std::sin(8 * since)) * (1 - 0.5f * up));
}
