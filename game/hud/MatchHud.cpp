#include "game/hud/MatchHud.h"

#include "engine/base/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float FadeSpeed = 6; // change of the HUD's alpha per second
// The clock of the idle animations restarts after this many seconds, when all of them are back at their start. If it
// kept growing, the float would lose precision and they would stutter after some days.
constexpr float WholeTurns = 10 * Tau;
// Layout units: size of the plate behind the hint, and the space beside its text.
constexpr float HintHeight = 40, WidestHint = 1300, BesideHint = 44;
} // namespace

MatchHud& MatchHud::Create(SceneObject& parent) {
    return UiRoot::CreateCanvas("HUD", &parent, UiRoot::HudOrder).Object().Add<MatchHud>();
}

MatchHud::MatchHud()
    : root(UiRoot::SafeArea(*Object().Get<RectTransform>())),
      fade(Object().Add<CanvasGroup>()),
      joystick(root),
      headline(root),
      pause(
          Ui::CreateIconButton("PauseButton", root, UiIcon::Pause, UiArt::Purple, 68, Ui::At(Ui::TopLeft, {24, -24}))),
      status(root),
      feed(root),
      hintPlate(HudPieces::AddPill("Hint", root, UiArt::Dark, Ui::At(Ui::Bottom, {0, 8}, {WidestHint, HintHeight}))),
      hint(Ui::CreateFillLabel("Text", hintPlate.Root, {}, {UiTheme::BodyOnDark(), 22, Ui::Centered, 0.6f})),
      controls(root),
      labels(root),
      scores(root, *this),
      objective(root),
      shout(root),
      spectate(root),
      results(root) {
    // The hint's plate is translucent, because it covers part of the arena.
    hintPlate.Art.SetTint(Color::White.WithAlpha(0.7f));
    hint.Rect().SetOffsets({BesideHint / 2 - 4, hintPlate.Lift}, {4 - BesideHint / 2, hintPlate.Lift});
    Wire(pause, &Buttons::Pause);
    Wire(controls.DashButton(), &Buttons::Dash);
    Wire(controls.AbilityButton(), &Buttons::Ability);
    Wire(spectate.RestartButton(), &Buttons::Restart);
    Wire(results.RestartButton(), &Buttons::Restart);
    Wire(results.HomeButton(), &Buttons::Home);
    Wire(results.DoubleButton(), &Buttons::Double);
}

void MatchHud::Wire(UiButton& button, std::function<void()> Buttons::* action) {
    button.Clicked = [this, action] {
        if (const std::function<void()> act = Clicked.*action) act();
    };
}

void MatchHud::Update() {
    const float dt = UiFx::FrameTime(0.1f);
    Fade(dt);
    if (Clock::Scale() <= 0) return; // while the match is paused, messages must not expire unseen behind a popup
    if (UiFx::IdleAllowed()) clock = std::fmod(clock + dt, WholeTurns);
    FitHint();
    headline.Tick(dt, clock);
    status.Tick(dt, clock, Network);
    feed.Tick(dt);
    controls.Tick(dt, clock);
    labels.Tick(dt);
    scores.Tick(dt, clock, headline.Rise());
    objective.Tick(dt);
    spectate.Tick(dt);
    shout.Tick(dt, spectate.ShowsBanner()); // the banner appears in the same place
    results.Tick(dt);
}

void MatchHud::LateUpdate() { labels.Follow(); }

void MatchHud::Fade(float dt) {
    const bool covered = Hidden || UiPopups::AnyOpen();
    fade.SetAlpha(Hidden ? 0 : MoveToward(fade.Alpha(), covered ? 0.0f : 1.0f, FadeSpeed * dt));
    fade.SetCatchesPointers(!covered);
    root.Object().SetActive(fade.Alpha() > 0); // saves drawing the HUD while it is invisible
}

void MatchHud::SetHintKey(std::string_view key) { LocalizedText::Bind(hint, key); }

void MatchHud::FitHint() {
    if (hint.Text() == shownHint) return; // the hint's plate fits its text already
    shownHint = hint.Text();
    hintPlate.Root.SetSizeDelta({std::min(hint.PreferredSize().x + BesideHint, WidestHint), HintHeight});
}

// Shows buttons, joystick and hint only while the player can use them.
void MatchHud::ShowControls() {
    const bool plays = controlsAllowed && !isDone && !spectate.IsShown() && !results.IsShown();
    controls.SetVisible(plays);
    joystick.Hidden = !plays;
    hintPlate.Root.Object().SetActive(plays);
}

void MatchHud::ShowMessageKey(std::string_view key, float duration, Color color) {
    ShowMessage(Loc::Get(key), duration, color);
}

void MatchHud::ShowSpectate(bool shown) {
    spectate.Show(shown);
    ShowControls();
}

void MatchHud::ShowEliminated() {
    spectate.ShowEliminated();
    objective.Hide(0); // an eliminated player has no objective any more
    EndPlay();
}

void MatchHud::EndPlay() {
    isDone = true;
    ShowControls();
}

void MatchHud::SetSpectateMode(std::string_view key, bool button) {
    spectate.SetText(key);
    restartOffered = button;
    ShowRestart();
}

void MatchHud::SetSpectateMode(TextSource text, bool button) {
    spectate.SetText(std::move(text));
    restartOffered = button;
    ShowRestart();
}

void MatchHud::ShowResults(TextSource title, TextSource subtitle, bool playerWon) {
    ShowSpectate(false);
    headline.MakeRoom(true);
    scores.MakeRoom(true);
    results.Show(std::move(title), std::move(subtitle), playerWon);
    ShowControls();
}

void MatchHud::HideResults() {
    headline.MakeRoom(false);
    scores.MakeRoom(false);
    results.Hide();
    isDone = false;
    ShowControls();
}

void MatchHud::AllowDouble(bool allowed) { results.DoubleButton().SetInteractable(allowed); }

void MatchHud::SetRoomResults(bool room) {
    isRoom = room;
    results.SetRoom(room);
    ShowRestart();
}

void MatchHud::SetRestartVisible(bool visible) {
    restartAllowed = visible;
    results.SetRestartAllowed(visible);
    ShowRestart();
}

void MatchHud::ShowRestart() { spectate.OfferRestart(restartAllowed && restartOffered && !isRoom); }

void MatchHud::SetControlsVisible(bool visible) {
    controlsAllowed = visible;
    ShowControls();
}
