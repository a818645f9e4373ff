/*
 * Keeps the title, clock and player count at the top of the screen and moves them together. The
 * setters store what should be shown and skip texts that have not changed; Tick plays the
 * animations. It moves the title first, because Rise derives the height of both counters from how
 * much of the title is showing. Titles can hide after a delay, which any later call to show one
 * cancels.
 */
#include "game/hud/HudHeadline.h"

#include "engine/ui/CanvasGroup.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
// Layout units below the upper edge.
constexpr float BannerShown = 56, BannerHidden = -110, TimerShown = 118, RemainingShown = 168;
constexpr float TitleRoom = 72; // layout units that clock and number move up when the name is hidden
constexpr float SlideSeconds = 0.45f;
constexpr float DigitWidth = 0.64f; // in ems; equal digit widths keep the running clock from jittering

float SmoothStep(float share) { return share * share * (3 - 2 * share); }
} // namespace

// bannerFade is made from `banner`, so `banner` must stay declared before it in the class.
HudHeadline::HudHeadline(RectTransform& root)
    : banner(&Ui::CreateRect("Banner", root, {.Anchor = Ui::Top, .Position = {0, -BannerShown}, .Size = {320, 64}})),
      bannerFade(&banner->Object().Add<CanvasGroup>()) {
    bannerFade->SetCatchesPointers(false);
    name.emplace(*banner, UiArt::Purple, 38, 0.55f);

    const auto steady = [](TextStyle& style) { style.DigitWidth = DigitWidth; };
    const HudPieces::Pill clock = HudPieces::AddPill(
        "Timer", root, UiArt::White, {.Anchor = Ui::Top, .Position = {0, -TimerShown}, .Size = {190, 50}});
    timer = &clock.Root;
    Ui::CreateImage("Stopwatch", *timer, UiArt::Stopwatch(), Color::White,
                    {.Position = {-60, clock.Lift + 1}, .Size = {34, 37}});
    timerText = &Ui::CreateLabel("TimerText", *timer, "1:30", {UiTheme::InkDisplay(), 37},
                                 {.Position = {18, clock.Lift + 1}, .Size = {124, 48}});
    timerText->Restyle(steady);

    const HudPieces::Pill counter = HudPieces::AddPill(
        "Remaining", root, UiArt::Dark, {.Anchor = Ui::Top, .Position = {0, -RemainingShown}, .Size = {124, 42}});
    remaining = &counter.Root;
    Ui::CreateImage("NorbleIcon", *remaining, UiArt::NorbleIcon(), Color::White,
                    {.Position = {-32, counter.Lift}, .Size = {30, 26}});
    remainingText = &Ui::CreateLabel("RemainingText", *remaining, "8/8", {UiTheme::PillLook(), 28},
                                     {.Position = {15, counter.Lift}, .Size = {84, 42}});
}

void HudHeadline::SetTitleKey(std::string_view key) {
    // Comes before the comparison, so that setting the same name again still brings back a hidden
    // title.
    ShowTitle();
    if (key == titleKey) return;
    titleKey = key;
    LocalizedText::Bind(name->Title(), key);
    titleBump = 1;
}

void HudHeadline::ShowTitle() {
    titleVisible = true;
    titleHideAt = -1;
}

void HudHeadline::HideTitle(float delay) {
    // A negative delay becomes 0, because negative values mean that no hiding is planned. With 0
    // the title starts to leave at the next Tick.
    if (titleVisible) titleHideAt = std::max(delay, 0.0f);
}

void HudHeadline::SetTimer(float seconds, bool danger) {
    constexpr float Longest = 99 * 60;
    // Rounds up, so 89.2 s shows 1:30, and 0:00 appears only when the time is over. Values that
    // are not finite count as 0, since converting them to int is undefined; the longest time shown
    // is 99:00.
    const int whole = std::isfinite(seconds) ? static_cast<int>(std::ceil(Clamp(seconds, 0, Longest))) : 0;
    if (danger != shownDanger) timerText->SetTint(danger ? UiTheme::Danger : UiTheme::Ink);
    // Stored before the early return, because danger can change within the same second.
    shownDanger = danger;
    if (whole == shownSeconds) return;
    shownSeconds = whole;
    timerText->SetText(fmt::format("{}:{:02}", whole / 60, whole % 60));
    // In danger, each new second makes the clock jump in size; Tick lets it shrink back.
    if (danger && whole > 0) timer->SetScale(1.15f);
}

void HudHeadline::SetTimerVisible(bool visible) {
    timerVisible = visible;
    ShowCounters();
}

void HudHeadline::SetRemainingVisible(bool visible) {
    remainingVisible = visible;
    ShowCounters();
}

void HudHeadline::MakeRoom(bool on) {
    makesRoom = on;
    ShowCounters();
}

void HudHeadline::ShowCounters() {
    timer->Object().SetActive(timerVisible && !makesRoom);
    remaining->Object().SetActive(remainingVisible && !makesRoom);
}

void HudHeadline::SetRemaining(int alive, int total) {
    if (alive == shownAlive && total == shownTotal) return;
    // Reacts only to a loss within the same group: 8/8 to 7/8 does, but 8/8 to 6/6, with a new
    // total, does not.
    if (alive < shownAlive && total == shownTotal) remainingBump = 1;
    shownAlive = alive;
    shownTotal = total;
    remainingText->SetText(fmt::format("{}/{}", alive, total));
}

// Half a title gives 72 * (1 - 0.5) = 36 units. This depends on the slide alone, so a title
// without a key still keeps its room.
float HudHeadline::Rise() const { return TitleRoom * (1 - SmoothStep(titleShown)); }

void HudHeadline::Tick(float dt, float clock) {
    MoveTitle(dt, clock);
    const float rise = Rise();
    timer->SetPosition({0, rise - TimerShown});
    // Without the clock, the number takes its place.
    remaining->SetPosition({0, rise - (timerVisible ? RemainingShown : TimerShown)});

    const float pulse = shownDanger && shownSeconds > 0 ? 1 + 0.05f * std::abs(std::sin(6 * clock)) : 1;
    timer->SetScale(HudPieces::Settle(timer->Scale().x, pulse, 12, dt));
    remainingBump = MoveToward(remainingBump, 0, 3 * dt);
    remaining->SetScale(1 + 0.25f * UiAnim::Bump(remainingBump));
    remainingText->SetTint(Lerp(Color::White, UiTheme::Danger, remainingBump));
}

void HudHeadline::MoveTitle(float dt, float clock) {
    // The first test keeps the countdown from running when no hiding is planned.
    if (titleHideAt >= 0 && (titleHideAt -= dt) <= 0) {
        titleVisible = false;
        titleHideAt = -1;
    }
    titleShown = MoveToward(titleShown, titleVisible ? 1.0f : 0.0f, dt / SlideSeconds);
    titleBump = MoveToward(titleBump, 0, 2.5f * dt);
    const bool isSeen = titleShown > 0 && !titleKey.empty();
    banner->Object().SetActive(isSeen);
    if (!isSeen) return;
    // The title overshoots a little as it arrives and leaves slowly at first: with half of the
    // slide left, `in` is still 0.875.
    const float in = titleVisible ? UiAnim::EaseOutBack(titleShown, 1.3f) : 1 - UiAnim::EaseInCubic(1 - titleShown);
    // Runs from 110 units above the edge, at `in` = 0, to 56 below it, at 1. The overshoot carries
    // it further down for a moment, while the scale below is clamped and does not follow.
    banner->SetPosition({0, -BannerHidden + (BannerHidden - BannerShown) * in});
    banner->SetScale((0.82f + 0.18f * Clamp01(in))
                     * (1 + 0.18f * UiAnim::Bump(titleBump) + 0.012f * std::sin(2.2f * clock)));
    banner->SetRotation(0.8f * std::sin(1.3f * clock));
    // Reaches full opacity at 0.625 of the slide, before the title has arrived.
    bannerFade->SetAlpha(1.6f * titleShown);
}
