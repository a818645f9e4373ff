/*
 * Drives a progress bar with a status text, a mascot that hops on its filled end, and a rotating
 * tip line. SetProgress and SetStatus store the latest state, and the bar's text callback reads
 * the status back. Update fades the group by launch stage and advances the tips, while PlaceRider
 * follows the value the bar has drawn. Build must come first, since the other methods use the
 * widgets it creates.
 */
#include "game/director/launch/BootLoading.h"

#include "engine/base/Random.h"
#include "engine/ui/CanvasGroup.h"
#include "game/ui/Ui.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr float BarWidth = 820, BarHeight = 48, BarY = -330, TipY = -386; // layout units
constexpr float BarMargin = 0.1f * BarHeight, BarInside = BarHeight - 2 * BarMargin;
// Height offset from which the group rises to its resting place as it fades in.
constexpr float Unsettled = -40;
constexpr int TipCount = 6;
constexpr float TipSeconds = 3.4f;
} // namespace

void BootLoading::Build(RectTransform& content) {
    root = Ui::CreateRect("Loading", content, {.Position = {0, Unsettled}});
    group = root->Object().Add<CanvasGroup>();
    group->SetCatchesPointers(false);
    bar =
        UiProgressBar::Create("Bar", *root, UiArt::Gold, true, {.Position = {0, BarY}, .Size = {BarWidth, BarHeight}});
    Ui::AutoSize(*bar->Label(), 0.6f);
    bar->Label()->SetMargins({BarHeight / 2, 0, BarHeight / 2, 0});
    rider = BootMascot::Create("Rider", *root, MascotKind::Pink, 96, {});
    rider->LookAt({1, 0.2f});

    RectTransform& tips = Ui::CreateRect("Tip", *root, {.Position = {0, TipY}, .Size = {1200, 40}});
    tipGroup = tips.Object().Add<CanvasGroup>();
    Label& text = Ui::CreateFillLabel("Text", tips, {},
                                      {.Look = UiTheme::BodyOnDark(), .Size = 22, .Lies = Ui::Centered, .Least = 0.7f});
    text.SetTint(Color::White.WithAlpha(0.92f));
    text.Restyle([](TextStyle& style) { style.Markup = true; });
    tipNumber = Random::Range(0, TipCount);
    tip = LocalizedText::Bind(text, [this] { return TipText(); });
    ShowBarText();
    root->Object().SetActive(false);
}

void BootLoading::SetProgress(float value) {
    progress = std::max(progress, Clamp01(value));
    bar->SetValue(progress);
}

void BootLoading::SetStatus(std::string_view key, std::vector<LocArg> args) {
    statusKey = key;
    statusArgs = std::move(args);
    ShowBarText();
}

void BootLoading::ShowBarText() {
    // The callback keeps `this`, so this object must stay at its address for as long as the bar
    // can call it.
    bar->SetFormat([this](float shown) { return BarText(shown); });
}

// A drawn value of 0.995 is also about where BarText begins to round up to 100 percent.
bool BootLoading::IsFull() const { return progress >= 1 && bar->Shown() >= 0.995f; }

std::string BootLoading::BarText(float shown) const {
    const int percent = static_cast<int>(std::nearbyint(100 * shown));
    if (statusKey.empty()) return Loc::Format("boot.loading", {percent});
    const std::string status = statusArgs.empty() ? Loc::Get(statusKey) : Loc::Format(statusKey, statusArgs);
    return Loc::Format("boot.loading_step", {status, percent});
}

std::string BootLoading::TipText() const {
    return fmt::format("<color=#FFD54A>{}</color>  {}", Loc::Get("boot.tip.label"),
                       Loc::Get(fmt::format("boot.tip.{}", tipNumber + 1)));
}

void BootLoading::TurnTips(float dt) {
    tipTime += dt;
    if (tipTime >= TipSeconds) {
        // Subtracting instead of resetting keeps the overshoot: 3.45 becomes 0.05, so late frames
        // don't stretch the rhythm.
        tipTime -= TipSeconds;
        tipNumber = (tipNumber + 1) % TipCount;
        tip->Refresh();
    }
    // Fades in over the first quarter second and out over the last, so the text changes while it
    // is nearly invisible. At 0.1 s the alpha is 0.4.
    tipGroup->SetAlpha(Clamp01(4 * tipTime) * Clamp01(4 * (TipSeconds - tipTime)));
}

void BootLoading::Update(const BootMoment& moment) {
    float alpha = 0, y = 0;
    if (moment.Stage == BootStage::Loading) {
        alpha = UiAnim::EaseOutCubic(moment.StageTime / 0.4f);
        y = Unsettled * (1 - alpha);
    } else if (moment.Stage == BootStage::NamePick || moment.Stage == BootStage::Revealing) {
        // Continues from the alpha reached so far, so leaving the loading stage early causes no
        // jump. From 1 it takes 0.2 s.
        alpha = std::max(group->Alpha() - 5 * moment.Step, 0.0f);
    }
    const bool shows = alpha > 0.001f;
    root->Object().SetActive(shows);
    group->SetAlpha(alpha);
    root->SetPosition({0, y});
    if (!shows) return;
    if (rider->IsGrounded()) rider->Hop(Random::Range(380.0f, 470.0f));
    TurnTips(moment.Step);
}

void BootLoading::PlaceRider() {
    if (!root->Object().IsActive()) return;
    // The width of the bar's filled part.
    const float end = BarInside + (BarWidth - 2 * BarMargin - BarInside) * Clamp01(bar->Shown());
    // Puts the rider over the middle of the last 38.4 units of the fill, which is also the fill's
    // width at zero. So x is -386 for an empty bar, 0 at one half and 386 when full.
    rider->Root().SetPosition({-BarWidth / 2 + BarMargin + end - BarInside / 2, BarY + BarHeight / 2 - 3});
}
