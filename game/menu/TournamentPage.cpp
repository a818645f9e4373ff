/*
 * Lays out the page that presents a tournament: a gold hero panel with the join button on the
 * left, and on the right a card of rounds above a card of rewards. Build gives the hero a fixed
 * size and shares the remaining width between the two cards, whose rows take their contents from
 * TournamentRules, Tournament and MatchRewards. Texts that depend on the online feed are handed
 * over as functions instead of finished strings. After building, Update only has to turn the rays
 * that AddHero stored.
 */
#include "game/menu/TournamentPage.h"

#include "engine/scene/SceneObject.h"
#include "game/hud/tournament/Tournament.h"
#include "game/hud/tournament/TournamentPieces.h"
#include "game/hud/tournament/TournamentTrack.h"
#include "game/menu/EventSpotlight.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/TournamentTexts.h"
#include "game/menu/UiEventChip.h"
#include "game/menu/UiTickers.h"
#include "game/online/TournamentFeed.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/screens/UiBob.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// Sizes and distances on the page, in layout units.
constexpr Vec2 HeroSize{600, 640};
// A pitch is the distance from the start of one item to the start of the next. Rows 78 high at a
// pitch of 88 leave 10 units between them.
constexpr float Gap = 24, RoundsHeight = 330, RoundHeight = 78, RoundPitch = 88, RibbonRoom = 18;
// Must stay above the width in GameSize: 82 - 74 leaves 8 units between two pictures.
constexpr float GamePitch = 82;
constexpr Vec2 GameSize{74, 52};

// Returns a text about the times and prizes of online tournaments, or that they are not available.
std::string OnlineOffer() {
    return TournamentFeed::Available() ? TournamentTexts::Offer() : Loc::Get("tournament.page.offline");
}
} // namespace

// With a frame of 1480 x 700, the right column is 1480 - 600 - 24 = 856 wide, and the rewards card
// gets the height that is left: 700 - 18 - 330 - 46 = 306. A larger RoundsHeight therefore shrinks
// the rewards card by the same amount.
void TournamentPage::Build(RectTransform& frame, Vec2 size) {
    AddHero(frame);
    const float width = size.x - HeroSize.x - Gap;
    // The card starts RibbonRoom below the top of the frame because its ribbon rises above the
    // card's own upper edge.
    RectTransform& rounds =
        MenuUi::Panel("Format", frame, UiArt::CardStyle, Ui::At(Ui::TopRight, {0, -RibbonRoom}, {width, RoundsHeight}));
    Ui::CreateRibbon("Ribbon", rounds, "tournament.page.rounds", UiArt::Purple,
                     {.Anchor = Ui::Top, .Position = {0, 6}, .Size = {360, 84}}, 42);
    // Rounds count from 1, and AddRound turns the number into an index. The 56 units taken off the
    // width leave a margin of 28 on both sides of the centred rows.
    for (int number = 1; number <= Tournament::RoundCount(); ++number) AddRound(rounds, number, width - 56);

    // Wider than Gap, since the ribbon of the rewards card reaches up into this space.
    constexpr float Between = 46;
    RectTransform& rewards =
        MenuUi::Panel("Rewards", frame, UiArt::CardStyle,
                      Ui::At(Ui::BottomRight, {0, 0}, {width, size.y - RibbonRoom - RoundsHeight - Between}));
    Ui::CreateRibbon("Ribbon", rewards, "tournament.page.rewards", UiArt::Gold,
                     {.Anchor = Ui::Top, .Position = {0, 6}, .Size = {360, 84}}, 42);
    // Three places, one for each entry of Medals in AddReward. A fourth place would read past the
    // end of that array unless a medal is added there.
    for (int place = 1; place <= 3; ++place) AddReward(rewards, place);
    Ui::CreateLocLabel("Consolation", rewards, "tournament.page.consolation",
                       {.Look = UiTheme::BodyOnDark(), .Size = 20, .Least = 0.6f},
                       {.Anchor = Ui::Bottom, .Position = {0, 38}, .Size = {width - 70, 28}});
}

void TournamentPage::AddHero(RectTransform& frame) {
    RectTransform& hero =
        MenuUi::Panel("Hero", frame, MenuUi::CardOf(UiArt::Gold), Ui::At(Ui::BottomLeft, {0, 0}, HeroSize));
    RectTransform& crown = Ui::CreateRect("Crown", hero, {.Anchor = Ui::Top, .Position = {0, -86}, .Size = {260, 260}});
    crown.Object().Add<UiOverhang>();
    Ui::CreateImage("Glow", crown, BootArt::SoftDisc(), {1, 0.95f, 0.6f, 0.55f}, {.Size = {330, 330}})
        .Object()
        .Add<UiPulse>();
    // Kept in a member because Update turns the rays in each frame. They belong to the crown's
    // rect, so they stay behind the art that is created after them.
    rays = Ui::CreateImage("Rays", crown, UiArt::Rays(), {1, 0.97f, 0.75f, 0.5f}, {.Size = {420, 420}}).Rect();
    Image& art =
        Ui::CreateImage("Art", crown, UiIconArt::Get("Crown"), Color::White, {.Position = {0, 6}, .Size = {240, 240}});
    art.SetKeepsAspect(true);
    art.Object().Add<UiBob>();

    Label& format =
        Ui::CreateLabel("Format", hero, {}, {.Look = UiTheme::CandyLook(UiArt::Gold.Border), .Size = 30, .Least = 0.6f},
                        {.Anchor = Ui::Top, .Position = {0, -232}, .Size = {530, 44}});
    LocalizedText::Bind(format, "tournament.intro_subtitle", {TournamentRules::PlayerCount, Tournament::RoundCount()});
    // The chip gets its own source so that it shows the tournament. Without one it would show
    // EventSpotlight::Next(), which can be a different event.
    UiEventChip::Create("Status", hero, [] { return EventSpotlight::Tournament(); },
                        {.Anchor = Ui::Top, .Position = {0, -286}, .Size = {300, 46}});
    // Passes the function itself, because its answer depends on whether the feed is available and
    // on the schedule at the time of the call.
    MenuUi::LiveText(Ui::CreateLabel("Desc", hero, {},
                                     {.Look = UiTheme::CandyLook(UiArt::Gold.Border),
                                      .Size = 28,
                                      .Lies = Ui::Centered,
                                      .Least = 0.6f,
                                      .Wraps = true},
                                     {.Anchor = Ui::Top, .Position = {0, -364}, .Size = {500, 102}}),
                     OnlineOffer);
    MenuUi::LiveText(Ui::CreateLabel("Rank", hero, {},
                                     {.Look = UiTheme::CandyLook(UiArt::Gold.Border), .Size = 21, .Least = 0.6f},
                                     {.Anchor = Ui::Top, .Position = {0, -436}, .Size = {500, 30}}),
                     TournamentTexts::LastRank);
    UiButton& join = Ui::CreateButton("Join", hero, {"tournament.page.join", UiArt::Green, UiIcon::None, 44},
                                      Ui::At(Ui::Bottom, {0, 42}, {460, 112}));
    join.Jelly->SetShape(KitShape::Hero);
    // The handler keeps a plain pointer to this page, so the button must not outlive the page.
    join.Clicked = [this] { Menu().PlayMode("tournament"); };
}

// Builds one row: badge on the left, name and note beside it, pictures of the possible games on
// the right. `number` must lie between 1 and the number of stages, since number - 1 is used as an
// index without a check. Rows are placed from the top at -56, -144 and -232. The third ends at 232
// + 78 = 310, within the card's height of 330, so a further round needs a higher card or a smaller
// pitch.
void TournamentPage::AddRound(RectTransform& card, int number, float width) {
    const TournamentStage& stage = TournamentRules::Stages()[static_cast<std::size_t>(number - 1)];
    const Vec2 size{width, RoundHeight};
    RectTransform& row = Ui::CreateRect(fmt::format("Round{}", number), card,
                                        Ui::At(Ui::Top, {0, -56 - RoundPitch * static_cast<float>(number - 1)}, size));
    UiKit::AddStatic(row, "Ink", size, KitShape::Field);
    // Vertical offset for what lies on the row. The badge and the pictures use all of it, the two
    // lines of text half of it, so a new item has to include it too.
    const float lift = UiKit::FaceLift(KitShape::Field, size);
    constexpr Vec2 BadgeSize{60, 60};
    const UiPlace badge{.Anchor = Ui::Left, .Position = {46, lift}, .Size = BadgeSize};
    // The final has a crown where the other rounds have their number. It also gets a note of its
    // own in another colour, without a count of the players who leave.
    if (stage.IsFinal()) {
        RectTransform& root = Ui::CreateRect("Badge", row, badge);
        UiKit::AddStatic(root, "Gold", BadgeSize);
        Ui::CreateImage("Icon", root, UiIconArt::Get("Crown"), Color::White,
                        {.Position = {0, UiKit::FaceLift(KitShape::Bean, BadgeSize)}, .Size = {44, 44}})
            .SetKeepsAspect(true);
    } else {
        TournamentPieces::Badge("Badge", row, 34, badge).Show(number, "Purple");
    }

    // A row with six game pictures leaves little room for text.
    const float room = width - 92 - GamePitch * static_cast<float>(stage.Pool.size()) - 44;
    // The text takes what the pictures leave, up to 230. In a row 800 wide, five games leave 800 -
    // 92 - 410 - 44 = 254, so the text gets 230. Six games leave 172, and the text gets just that.
    // Longer texts can shrink to half their size.
    const float textWidth = std::min(230.0f, room);
    Label& name = Ui::CreateLabel(
        "Name", row, {}, {.Look = UiTheme::PunchLook(), .Size = 27, .Lies = Ui::LeftOfCenter, .Least = 0.5f},
        {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {92, lift / 2 - 24}, .Size = {textWidth, 34}});
    LocalizedText::Bind(name, TournamentTrack::NameOf(number));
    Label& note = Ui::CreateLabel(
        "Note", row, {},
        {.Look = UiTheme::PillLook().WithFace(stage.IsFinal() ? Color(1, 0.86f, 0.3f) : Color(1, 0.65f, 0.7f)),
         .Size = 20,
         .Lies = Ui::LeftOfCenter,
         .Least = 0.5f},
        {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {92, lift / 2 - 52}, .Size = {textWidth, 26}});
    if (stage.IsFinal())
        LocalizedText::Bind(note, "tournament.note_final");
    else
        LocalizedText::Bind(note, "tournament.note_out", {stage.Leavers()});
    AddPool(row, stage, lift);
}

// Places the pictures from left to right but aligns them on the right: the last one is at -77 for
// any number of games, and the first moves left as the pool grows. Three games are at -241, -159
// and -77. A change to these distances must also go into the room that AddRound computes for the
// text.
void TournamentPage::AddPool(RectTransform& row, const TournamentStage& stage, float lift) {
    float x = -77 - GamePitch * static_cast<float>(stage.Pool.size() - 1);
    for (const GameModeKind kind : stage.Pool) {
        constexpr float Radius = 14;
        const ModeDef& mode = ModeCatalog::Of(kind);
        RectTransform& window = MenuUi::PictureWindow("Game " + mode.Id, row, Radius, Radius, {0.12f, 0.2f, 0.5f},
                                                      {.Anchor = Ui::Right, .Position = {x, lift}, .Size = GameSize});
        TournamentPieces::ModePicture(window, GameSize.x / GameSize.y).Show(mode);
        x += GamePitch;
    }
}

// Builds the row for one place from 1 to 3, with a medal and a chip for each kind of reward. The
// rows lie at -58, -116 and -174, which leaves 8 units between rows 50 high.
void TournamentPage::AddReward(RectTransform& card, int place) {
    constexpr std::string_view Medals[] = {"Gold", "White", "Orange"};
    int xp = 0, damla = 0, kristal = 0;
    // Fills the three amounts. They are computed for a full tournament with all players and
    // rounds, so this page holds no reward numbers of its own.
    MatchRewards::ComputeTournament(place, TournamentRules::PlayerCount, Tournament::RoundCount(), xp, damla, kristal);
    RectTransform& row = Ui::CreateRect(fmt::format("Place{}", place), card,
                                        Ui::At(Ui::Top, {0, -58 * static_cast<float>(place)}, {538, 50}));
    TournamentPieces::Badge("Medal", row, 28, {.Anchor = Ui::Left, .Position = {25, 0}, .Size = {50, 50}})
        .Show(place, Medals[place - 1]);
    // Returns the chip's icon so that the caller can replace its picture, as the XP chip does. The
    // chips leave 12 units between them (72 + 168 + 12 = 252), and the last ends at 414 + 124 =
    // 538, the width of the row.
    const auto add = [&](const char* name, UiIcon icon, float x, float width, std::function<std::string()> text) {
        const auto chip = MenuUi::Chip(name, row, {icon, {}, UiArt::Dark, 23}, Ui::At(Ui::Left, {x, 0}, {width, 44}));
        LocalizedText::Bind(chip.Text, std::move(text));
        return chip.Icon;
    };
    // The text functions copy their amounts, since the local variables are gone once this method
    // returns.
    Image* star = add("Xp", UiIcon::Star, 72, 168,
                      [xp] { return Loc::Format("reward.xp_amount", {Loc::Culture().Show(xp, "N0")}); });
    Ui::ShowArt(*star, UiArt::Star(), 26);
    add("Damla", UiIcon::Drop, 252, 150, [damla] { return PlayerWallet::FormatGain(damla); });
    // Comes last in the row, so leaving it out for places without kristal makes no hole between
    // the other chips.
    if (kristal > 0) add("Kristal", UiIcon::Gem, 414, 124, [kristal] { return PlayerWallet::FormatGain(kristal); });
}

// The base class needs its own update first. The angle is computed from the total time instead of
// being added up: after 10 seconds it is -140. The test covers frames in which AddHero has not yet
// set the rays.
void TournamentPage::Update() {
    MenuPage::Update();
    clock += UiFx::FrameTime(0.1f);
    if (rays) rays->SetRotation(-14 * clock);
}
