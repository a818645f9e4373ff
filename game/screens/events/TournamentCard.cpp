/*
 * Makes the golden card that invites the player to an online tournament. Create builds the parts
 * and returns the card hidden; its owner then sets Opened, which both the card and its button
 * call, and uses Show to switch it on. Show also resets the growth that Update plays frame by
 * frame, along with the colour of the glow. The texts get their content from functions, so Update
 * doesn't touch them.
 */
#include "game/screens/events/TournamentCard.h"

#include "engine/ui/Label.h"
#include "game/menu/MenuUi.h"
#include "game/menu/TournamentTexts.h"
#include "game/menu/UiEventButton.h"
#include "game/menu/UiEventChip.h"
#include "game/menu/UiTickers.h"
#include "game/online/TournamentFeed.h"
#include "game/screens/UiBob.h"
#include "game/ui/UiButton.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/Loc.h"

#include <cmath>

namespace {
constexpr Color Waits{1, 0.9f, 0.5f, 0.45f}, Runs{0.7f, 1, 0.6f};

UiPlace TextAt(Vec2 position, Vec2 size) { return Ui::At(Ui::TopLeft, position, size); }
UiPlace FootAt(Vec2 position, Vec2 size) {
    return {.Anchor = Ui::BottomLeft, .Pivot = Ui::Left, .Position = position, .Size = size};
}

TextLook OnGold() { return UiTheme::CandyLook(UiArt::Gold.Border); }
} // namespace

TournamentCard& TournamentCard::Create(RectTransform& parent, const UiPlace& place) {
    RectTransform& root = Ui::CreateRect("Tournament", parent, place);
    TournamentCard& made = root.Object().Add<TournamentCard>();
    RectTransform& card = MenuUi::Panel("Card", root, MenuUi::CardOf(UiArt::Gold), {.Size = place.Size});
    UiButton& whole = UiButton::Attach(root, nullptr, nullptr, 0);
    whole.Content = card;
    // Opened is tested at the time of the click because it is still empty here: the owner can't
    // set it until Create has returned. The reference to made stays valid as long as the button,
    // since both sit on the same object.
    whole.Clicked = [&made] {
        if (made.Opened) made.Opened();
    };
    made.AddPicture(card);
    AddTexts(card);
    made.AddWayIn(card);
    // Starts hidden, which matches EventsPage, where hasTournament starts as false.
    root.Object().SetActive(false);
    return made;
}

void TournamentCard::AddPicture(RectTransform& card) {
    glow = Ui::CreateImage("Glow", card, BootArt::SoftDisc(), Waits,
                           {.Anchor = Ui::Left, .Position = {122, 0}, .Size = Vec2(250)});
    glow->Object().Add<UiPulse>();
    Image& crown = Ui::CreateImage("Art", card, UiIconArt::Get("Crown"), Color::White,
                                   {.Anchor = Ui::Left, .Position = {120, 10}, .Size = Vec2(168)});
    crown.SetKeepsAspect(true);
    UiBob::Attach(crown.Rect());
}

void TournamentCard::AddTexts(RectTransform& card) {
    Ui::CreateLocLabel("Title", card, "events.tournament.title", {OnGold(), 36, Ui::LeftOfCenter, 0.6f},
                       TextAt({232, -28}, {316, 50}));
    Label& about =
        Ui::CreateLabel("Desc", card, {}, {OnGold(), 20, Ui::LeftFromTop, 0.6f, true}, TextAt({232, -80}, {316, 88}));
    about.Restyle([](TextStyle& text) { text.LineSpacing = -6; });
    MenuUi::LiveText(about, TournamentTexts::Offer);
    Label& last =
        Ui::CreateLabel("Rank", card, {}, {OnGold(), 18, Ui::LeftOfCenter, 0.67f}, TextAt({232, -168}, {316, 26}));
    last.SetTint({1, 0.95f, 0.75f});
    MenuUi::LiveText(last, TournamentTexts::LastRank);
}

void TournamentCard::AddWayIn(RectTransform& card) {
    // The chip and the button are 42 and 58 high, but share y = 64, which is their middle because
    // the pivot is on the left side. The chip ends at 188 + 154 = 342, 8 before the button.
    UiEventChip::Create("Countdown", card, EventSpotlight::Tournament, FootAt({188, 64}, {154, 42}),
                        UiEventChip::Shows::Time);
    UiEventButton& join =
        UiEventButton::Create("Play", card, UiEventButton::Layout::Wide, FootAt({350, 64}, {214, 58}));
    // The source has to be set before Refresh, so that the button's first state is that of the
    // tournament.
    join.Source = EventSpotlight::Tournament;
    join.Refresh(true);
    join.Button().Clicked = [this] {
        if (Opened) Opened();
    };
}

void TournamentCard::Show(bool on) {
    Object().SetActive(on);
    // Also reset when hiding, so the card doesn't come back at full size for a frame.
    grown = 0;
}

void TournamentCard::Update() {
    constexpr float PopSeconds = 0.4f;
    const float dt = UiFx::FrameTime(0.1f);
    clock += dt;
    // A frame of 0.1 s adds 0.1 / 0.4 = 0.25, so the entrance takes 0.4 s. The limit of 1 then
    // holds the card at its final size.
    grown = std::min(1.0f, grown + dt / PopSeconds);
    Object().Get<RectTransform>()->SetScale(UiAnim::EaseOutBack(grown, 1.6f));
    // During a live tournament the glow is green and its alpha swings between 0.4 and 0.7.
    // Otherwise it has a steady warm tint.
    glow->SetTint(TournamentFeed::IsLive() ? Runs.WithAlpha(0.55f + 0.15f * std::sin(4 * clock)) : Waits);
}
