/*
 * Runs the full-screen views between tournament rounds, either the standings or the roulette, on
 * one set of widgets that is built once and reused. ShowStandings and ShowRoulette both start with
 * Open, which resets the entrance time and hides what the previous view left behind; then they
 * fill their own widgets and end with Tick(0). After that, fading and movement advance only
 * through Tick, from the shared values `time`, `fade` and `fit`. Hide merely starts the fade-out.
 * Tick switches the object off once the fade reaches 0, and Disabled gives back the toasts and the
 * render scale.
 */
#include "game/hud/tournament/TournamentOverlay.h"

#include "engine/render/IdlePictures.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "game/diagnostics/Performance.h"
#include "game/hud/tournament/GameRoulette.h"
#include "game/hud/tournament/NextGamePanel.h"
#include "game/hud/tournament/SurvivorRow.h"
#include "game/hud/tournament/Tournament.h"
#include "game/hud/tournament/TournamentTrack.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ModeArt.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <utility>

using TournamentPieces::Entrance;

namespace {
// Positions and distances of the cards, in layout units.
constexpr float CardTop = 216, ButtonsReserve = 146;
// NextGap stays the same at every card scale, because Arrange does not multiply it by `fit`.
constexpr float NextGap = 24, SideMargin = 16;
// Heights relative to the top edge, where negative is below it. CardTop is stored as a positive
// distance instead and negated where it is used. The ribbon starts 80 above the edge and comes to
// rest 64 below it.
constexpr float TrackY = -184, RibbonY = -64, RibbonAbove = 80;

// Returns a function instead of finished text, so the key is looked up each time the label asks
// for its words.
std::function<std::string()> Says(std::string key) {
    return [key = std::move(key)] { return Loc::Get(key); };
}
// The values are fixed when the function is made. Only the wording around them is looked up again,
// so a label keeps the numbers of the moment it was filled.
std::function<std::string()> Says(std::string key, std::vector<LocArg> values) {
    return [key = std::move(key), values = std::move(values)] { return Loc::Format(key, values); };
}
void Show(RectTransform& rect, bool on) { rect.Object().SetActive(on); }
} // namespace

// Both are defined here and not in the header, because the unique_ptr members point to classes
// that the header only declares. Deleting them needs the full types included above.
TournamentOverlay::TournamentOverlay() = default;
TournamentOverlay::~TournamentOverlay() = default;

TournamentOverlay& TournamentOverlay::Create(SceneObject& parent) {
    Canvas& canvas = UiRoot::CreateCanvas("TournamentOverlay", &parent, UiRoot::PodiumOrder);
    TournamentOverlay& overlay = canvas.Object().Add<TournamentOverlay>();
    overlay.Build();
    return overlay;
}

// Creates every widget once. The order matters in places: everything hangs on `root`, and
// BuildButtons reaches into `next`, so the panel has to exist by then.
void TournamentOverlay::Build() {
    RectTransform& canvas = *Object().Get<RectTransform>();
    group = Object().Add<CanvasGroup>();
    group->SetAlpha(0);
    Image& dim = UiCoverScreen::Backdrop("Backdrop", canvas, MenuUi::VerticalFade(0.8f, 0.93f), {0.06f, 0.04f, 0.22f});
    Ui::CatchPointers(dim.Rect(), 0);
    root = &UiRoot::SafeArea(canvas);

    roulette = std::make_unique<GameRoulette>(*root);
    survivors = std::make_unique<SurvivorRow>(*root);
    const Ui::Ribbon banner =
        Ui::CreateRibbon("Ribbon", *root, {}, UiArt::Gold, {.Anchor = Ui::Top, .Size = {600, 104}}, 62);
    ribbon = &banner.Root;
    title = &banner.Title;
    subtitle = &Ui::CreateLabel("Subtitle", *root, {},
                                {.Look = UiTheme::BodyOnDark(), .Size = 28, .Lies = Ui::Centered, .Least = 0.6f},
                                {.Anchor = Ui::Top, .Position = {0, -134}, .Size = {1200, 36}});
    track = std::make_unique<TournamentTrack>(*root,
                                              UiPlace{.Anchor = Ui::Top, .Position = {0, TrackY}, .Size = {760, 50}});
    card = std::make_unique<StandingsCard>(*root, Ui::At(Ui::Top, {0, -CardTop}, StandingsCard::Size));
    BuildRewards();
    // Starts on the same spot as the standings card. Arrange moves the two apart before they are
    // shown together.
    next = std::make_unique<NextGamePanel>(*root, Ui::At(Ui::Top, {0, -CardTop}, NextGamePanel::Size));
    BuildButtons();
    bursts = std::make_unique<TournamentPieces::StarBursts>(*root);
    // Nobody waits for this task. It continues on its own after Build has returned, which is why
    // it has to check whether the overlay still exists.
    PreparePictures().Detach();
    Object().SetActive(false);
}

// The rewards lie at the same height as the track. This works because ShowStandings hides the
// track for a player who is out, and only such a player gets rewards.
void TournamentOverlay::BuildRewards() {
    constexpr Vec2 WellSize{760, 64};
    rewards = &Ui::CreateRect("Rewards", *root, {.Anchor = Ui::Top, .Position = {0, TrackY}, .Size = WellSize});
    Ui::CreateInset("Well", *rewards, true, 30, {.Size = WellSize});
}

void TournamentOverlay::BuildButtons() {
    go = &Ui::CreateButton("Continue", *root, {"tournament.continue", UiArt::Green, UiIcon::None, 42},
                           Ui::At(Ui::Bottom, {0, 47}, {400, 92}));
    go->Jelly->SetShape(KitShape::Hero);
    UiProgressBar& bar =
        UiProgressBar::Create("Auto", *root, UiArt::Gold, true, Ui::At(Ui::Bottom, {16, 12}, {280, 20}));
    // The bar's own rect serves as `wait`, and the badge with the seconds is its child, so showing
    // or scaling `wait` affects both.
    wait = bar.Object().Get<RectTransform>();
    clock.emplace(
        TournamentPieces::Badge("Count", *wait, 24, {.Anchor = Ui::Left, .Position = {-26, 4}, .Size = {40, 40}}), bar);
    spectate = &Ui::CreateButton("Spectate", *root, {"tournament.spectate", UiArt::Purple, UiIcon::Play},
                                 Ui::At(Ui::Bottom, {190, 58}, Ui::ButtonArea(UiButtonSize::Medium, 360)));
    leave = &Ui::CreateButton("Leave", *root, {"hud.main_menu", UiArt::White, UiIcon::Home},
                              Ui::At(Ui::Bottom, {-190, 58}, Ui::ButtonArea(UiButtonSize::Medium, 320)));
    // All three buttons lead to the same callback, so the owner decides what continuing means. The
    // callback is read at the click, not now: it can be set after Create, and a click does nothing
    // while it is empty.
    for (UiButton* button : {go, spectate, &next->Button()})
        button->Clicked = [this] {
            if (Continue) Continue();
        };
    leave->Clicked = [this] {
        if (Leave) Leave();
    };
}

// Loads the pictures of all games ahead of time, so that the roulette never stalls.
Task<> TournamentOverlay::PreparePictures() {
    // Tells after each wait whether the overlay still exists, since it can be destroyed while a
    // picture loads.
    const Ref<TournamentOverlay> self(this);
    for (const TournamentStage& stage : TournamentRules::Stages())
        for (const GameModeKind kind : stage.Pool) {
            co_await ModeArt::Prepare(ModeCatalog::Of(kind));
            // Loads the game's picture again, because it is unloaded during matches.
            co_await IdlePictures::Restore(ModeArt::Thumbnail(ModeCatalog::Of(kind)));
            if (!self) co_return;
        }
}

// Common start of both views. It may be called while the other view is still open or fading out:
// `fade` is left as it is, so the alpha continues from its present value, while the entrances
// begin again.
void TournamentOverlay::Open(bool standings, const UiArt::PillStyle& ribbonStyle) {
    if (!holdsToasts) UiToasts::Hold(true); // holds toasts back, which would cover the names
    // Remembers the hold, so that switching from one view to the other does not request it twice.
    // Disabled releases it once.
    holdsToasts = true;
    Object().SetActive(true);
    group->SetCatchesPointers(true);
    visible = true;
    closing = false;
    time = 0;
    // Needs a child named "Art" below the ribbon; the result of Find is used without a check.
    UiKit::Banner(*ribbon->Object().Find("Art")->Get<Image>(), ribbonStyle, ribbon->SizeDelta());
    UiFonts::Apply(*title, UiTheme::ButtonLook(ribbonStyle));
    // This switch also decides which branch Tick takes: the roulette while its root is on,
    // otherwise the standings.
    Show(roulette->Root(), !standings);
    for (RectTransform* part : {&card->Root(), &track->Root()}) Show(*part, standings);
    // Parts that not every view needs start hidden, and the Show methods switch on what applies. A
    // reward from an earlier view therefore cannot linger.
    for (RectTransform* part : {rewards, &next->Root(), wait}) Show(*part, false);
    for (UiButton* button : {go, spectate, leave}) button->SetVisible(false);
    survivors->Hide();
}

void TournamentOverlay::SetTexts(std::function<std::string()> heading, std::function<std::string()> line) {
    LocalizedText::Bind(*title, std::move(heading));
    LocalizedText::Bind(*subtitle, std::move(line));
}

void TournamentOverlay::ShowStandings(const Tournament& tournament, StandingsMode mode, const MatchReward* reward,
                                      std::optional<GameModeKind> coming) {
    const bool isOut = mode == StandingsMode::PlayerOut;
    Open(true, isOut ? UiArt::Red : UiArt::Gold);
    SetStandingsTexts(tournament, mode);
    track->Fill(tournament);
    card->Fill(tournament, mode);
    // The track makes way for the rewards, which use the same place.
    Show(track->Root(), !isOut);
    Show(next->Root(), coming.has_value());
    if (coming) next->Fill(tournament, *coming);
    // Has to run before the survivors are filled, because it computes `fit`, and the height left
    // below the card depends on it.
    Arrange(coming.has_value());
    if (coming) survivors->Fill(tournament, root->Size().y - CardTop - fit * StandingsCard::Size.y);
    // The panel for the next game has its own clock and button, so the bar and the continue button
    // appear only without it.
    Show(*wait, !coming);
    go->SetVisible(!isOut && !coming);
    spectate->SetVisible(isOut);
    leave->SetVisible(isOut);
    if (isOut) {
        if (reward) ShowReward(*reward);
        Haptics::Impact(true);
        Sfx::Play(SfxId::Lose, 0.9f);
    } else {
        go->SetLabelKey(mode == StandingsMode::Intro ? "tournament.start"
                        : tournament.Finished()      ? "tournament.podium"
                                                     : "tournament.continue");
    }
    // Applies the state at time 0 at once. Widgets with a delayed entrance get scale 0 and do not
    // appear at full size for a frame.
    Tick(0);
}

// The order of the cases matters: a player who is out gets that message even if the tournament has
// finished too. The intro returns early, before the last lines read the most recent game, which
// needs a list that is not empty.
void TournamentOverlay::SetStandingsTexts(const Tournament& tournament, StandingsMode mode) {
    const int players = tournament.EntryCount(), played = tournament.RoundsPlayed();
    if (mode == StandingsMode::Intro)
        return SetTexts(Says("tournament.title"),
                        Says("tournament.intro_subtitle", {players, Tournament::RoundCount()}));
    // Written out instead of using Says, so that the ordinal is also formed anew whenever the text
    // is requested.
    if (mode == StandingsMode::PlayerOut)
        return SetTexts(Says("tournament.you_are_out"), [place = tournament.PlayerPlacement(), players, played] {
            return Loc::Format("tournament.out_subtitle", {Loc::Ordinal(place), players, played});
        });
    if (tournament.Finished()) return SetTexts(Says("tournament.final_over_title"), Says("tournament.final_done"));
    const int fallen = static_cast<int>(std::ranges::count_if(
        tournament.Entries(), [&](const TournamentEntry& entry) { return tournament.EliminatedLastRound(entry); }));
    SetTexts(Says("tournament.round_over_title", {played}),
             Says("tournament.round_over_sub",
                  {LocKey{ModeCatalog::Of(tournament.Games().back()).NameKey}, tournament.AliveCount(), fallen}));
}

// Places the standings and, to their right, the panel with the next game. Both are centred together and shrink on small
// screens.
void TournamentOverlay::Arrange(bool hasNext) {
    // Example with a card 600 wide, a panel 400 wide and fit 1: `middle` is -(400 + 24) / 2 =
    // -212, so the card spans -512 to 88. The panel is centred at -212 + 500 + 24 = 312 and spans
    // 112 to 512, which makes the pair symmetric around 0.
    const float beside = hasNext ? NextGamePanel::Size.x : 0, gap = hasNext ? NextGap : 0;
    const Vec2 space = root->Size() - Vec2(gap + 2 * SideMargin, CardTop + ButtonsReserve);
    const Vec2 shares = space / Vec2(StandingsCard::Size.x + beside, StandingsCard::Size.y);
    // The tighter direction decides. Cards never grow beyond their designed size, and below 0.7
    // they stop shrinking even if the space is smaller.
    fit = std::clamp(std::min(shares.x, shares.y), 0.7f, 1.0f);
    const float middle = -(fit * beside + gap) / 2;
    card->Root().SetPosition({middle, -CardTop});
    track->Root().SetPosition({middle, TrackY});
    next->Root().SetPosition({middle + fit * (StandingsCard::Size.x + NextGamePanel::Size.x) / 2 + NextGap, -CardTop});
}

void TournamentOverlay::ShowReward(const MatchReward& reward) {
    constexpr Vec2 ChipSize{220, 50};
    // Three chips sit at -250, 0 and 250, two at -125 and 125. Either way their centres are 250
    // apart, which leaves 30 between chips 220 wide.
    const float apart = reward.Kristal > 0 ? 250 : 125;
    while (rewards->Object().ChildCount() > 1) rewards->Object().Child(1).Destroy();
    // Makes one chip and returns its icon, so that the caller can replace the picture.
    const auto add = [&](const char* name, UiIcon icon, float x, std::function<std::string()> text) {
        const auto chip =
            MenuUi::Chip(name, *rewards, {icon, {}, UiArt::Dark, 27}, {.Position = {x, 0}, .Size = ChipSize});
        LocalizedText::Bind(chip.Text, std::move(text));
        return chip.Icon;
    };
    Image* star = add("Xp", UiIcon::Star, -apart, [amount = reward.Xp] {
        return Loc::Format("reward.xp_amount", {Loc::Culture().Show(amount, "N0")});
    });
    Ui::ShowArt(*star, UiArt::Star(), 30);
    add("Damla", UiIcon::Drop, reward.Kristal > 0 ? 0 : apart,
        [amount = reward.Damla] { return PlayerWallet::FormatGain(amount); });
    if (reward.Kristal > 0)
        add("Kristal", UiIcon::Gem, apart,
            [amount = reward.Kristal] { return fmt::format("+{}", Loc::Culture().Show(amount)); });
    Show(*rewards, true);
}

// The subtitle tells how many players will drop out: 8 players with 5 survivors give 3. The limit
// at 0 covers a stage that has fewer players left than places.
void TournamentOverlay::ShowRoulette(const Tournament& tournament, GameModeKind game) {
    Open(false, UiArt::Purple);
    const TournamentStage& stage = tournament.Stage();
    const int players = tournament.AliveCount();
    if (stage.IsFinal())
        SetTexts(Says("tournament.final_game"), Says("tournament.final_subtitle", {players}));
    else
        SetTexts(Says("tournament.next_game"),
                 Says("tournament.round_subtitle", {tournament.RoundNumber(), Tournament::RoundCount(), players,
                                                    std::max(players - stage.Survivors, 0)}));
    roulette->Spin(tournament, game);
    Tick(0);
}

float TournamentOverlay::SinceLanding() const { return roulette->SinceLanding(); }

// Feeds both clocks without asking which is visible, so the caller need not know whether the panel
// for the next game is open.
void TournamentOverlay::ShowWait(float progress, float remaining) {
    clock->Show(progress, remaining);
    next->Clock().Show(progress, remaining);
}

// Pointers pass through from this moment, and the full render scale returns before the fade,
// because the arena becomes visible again during it.
void TournamentOverlay::Hide() {
    if (!visible) return;
    closing = true;
    group->SetCatchesPointers(false);
    DrawFinely(true);
}

// Renders the island at a lower resolution while these screens cover most of it. This way they cost no more than a
// match.
void TournamentOverlay::DrawFinely(bool fine) {
    constexpr float Coarse = 0.5f;
    // Multiplies the scale from Performance instead of replacing it: 0.8 becomes 0.4 in coarse
    // mode. The value is read only at this call.
    RenderQuality::Current().Scale = (fine ? 1 : Coarse) * Performance::RenderScale();
}

void TournamentOverlay::Tick(float dt) {
    if (!visible) return;
    time += dt;
    // Fading in takes a quarter of a second, fading out a fifth. The limits yield exactly 1 and 0,
    // which the comparisons below rely on.
    const float before = std::exchange(fade, closing ? std::max(fade - 5 * dt, 0.0f) : std::min(fade + 4 * dt, 1.0f));
    group->SetAlpha(fade);
    // True only in the one step where the overlay becomes opaque. Lowering the resolution earlier
    // would show through the fade.
    if (before < 1 && fade == 1) DrawFinely(false);
    if (closing && fade == 0) return Object().SetActive(false);
    // Entrance briefly exceeds 1, and lerp then goes past its target: 1.1 would give 80 - 1.1 *
    // 144 = -78.4, before the ribbon springs back to -64.
    ribbon->SetPosition({0, std::lerp(RibbonAbove, RibbonY, Entrance(time, 0, 0.45f))});
    ribbon->SetRotation(1.2f * std::sin(1.6f * time));
    subtitle->SetTint(subtitle->Tint().WithAlpha(Clamp01((time - 0.3f) / 0.3f)));
    if (roulette->Root().Object().IsSwitchedOn())
        roulette->Tick(dt, *bursts);
    else
        MoveStandings(dt);
    bursts->Tick(dt);
}

// Staggers the entrances by their delays: card, track, next game, buttons and finally rewards.
// Card, track and panel also carry `fit`, so any other code that sets their scale would be
// overwritten here.
void TournamentOverlay::MoveStandings(float dt) {
    track->Root().SetScale(fit * Entrance(time, 0.2f, 0.4f, 1.5f));
    card->Root().SetScale(fit * Entrance(time, 0.1f, 0.4f, 1.4f));
    next->Root().SetScale(fit * Entrance(time, 0.25f, 0.4f, 1.4f));
    rewards->SetScale(Entrance(time, 1.1f, 0.35f, 2));
    for (RectTransform* part : {&go->Root(), &spectate->Root(), &leave->Root(), wait, &next->Button().Root()})
        part->SetScale(Entrance(time, 0.9f, 0.35f));
    card->Tick(dt, *bursts);
    clock->Tick(dt);
    next->Clock().Tick(dt);
}

// Undoes only what was really taken. The flags are still false when Build switches the new overlay
// off, so nothing is released that was never held.
void TournamentOverlay::Disabled() {
    if (visible) DrawFinely(true);
    if (holdsToasts) UiToasts::Hold(false);
    holdsToasts = visible = closing = false;
}
