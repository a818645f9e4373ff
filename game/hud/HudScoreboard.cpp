/*
 * Shows the ranking as a list of sliding rows, and the scores of two teams as a pair of pills.
 * Configure() prepares both for a minigame and must run before Refresh(), which reads the game's
 * ranking and scores and decides which row shows whom and where it belongs. Tick() then moves the
 * rows towards these targets and plays the bumps that Refresh() has started. A row stays with its
 * body while that body is listed, so a change of rank is seen as a slide. The local player gets a
 * row below the best four if ranked lower.
 */
#include "game/hud/HudScoreboard.h"

#include "engine/ui/CanvasGroup.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/look/FaceAtlas.h"
#include "game/look/NorbleRenderer.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyArt.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr Vec2 RowSize{292, 44};
// Rows are 44 high, so a step of 51 leaves 7 units between them.
constexpr float RowStep = 51, OwnRowGap = 10; // OwnRowGap: extra space above the player's row below the best four
constexpr int Best = 4;
constexpr float TeamPlace = -206;
constexpr float BadgeSize = 40, ScoreIconSize = 23;
constexpr float NameStart = 85, ScoreRoom = 84; // layout units: left edge of the names, width for the scores
constexpr float DigitWidth = 0.62f;
constexpr float OutAlpha = 0.6f;     // alpha of the rows of eliminated players
constexpr float PassedAlpha = 0.25f; // alpha of a row while a better one passes in front of it
constexpr float CoverToFade = 0.4f;  // a row has faded to PassedAlpha when this fraction of it is covered

const UiArt::PillStyle& MedalOf(int rank) {
    // Ranks count from 0. The first three have their own colours, and later ones share the last.
    const UiArt::PillStyle* const medals[] = {&UiArt::Gold, &UiArt::White, &UiArt::Orange, &UiArt::Purple};
    return *medals[std::min(rank, 3)];
}

// A small white creature that faces the viewer. Tinted later with the colour of the row's player.
Image& AddCreature(RectTransform& row, Vec2 place) {
    constexpr float Size = 35, EyeSize = 14;
    Image& body = Ui::CreateImage("Dot", row, UiJellyArt::Bubble("White"), Color::White,
                                  {.Anchor = Ui::Left, .Position = place, .Size = Vec2(Size)});
    for (const float side : {-1.0f, 1.0f})
        Ui::CreateImage("Eye", body.Rect(), &FaceAtlas::CellSprite(FaceAtlas::Cell::EyeOpen, 64), Color::White,
                        {.Position = {6.5f * side, 0}, .Size = Vec2(EyeSize)});
    return body;
}

std::string Number(int number) { return Loc::Culture().Show(number); }
} // namespace

HudScoreboard::HudScoreboard(RectTransform& root, HudView& view)
    : hud(&view),
      list(&Ui::CreateRect("List", root, Ui::At(Ui::TopLeft, {24, -112}, {RowSize.x, 360}))),
      teamLine(&Ui::CreateRect("TeamScore", root, {.Anchor = Ui::Top, .Position = {0, TeamPlace}, .Size = {460, 64}})) {
    for (int number = 0; number < MaxRows; ++number) BuildRow(number);
    for (int number = 0; number < 2; ++number) BuildTeam(number);
    Ui::CreateLabel("Colon", *teamLine, ":", {UiTheme::TitleLook(), 52}, {.Position = {0, 4}, .Size = {30, 60}});
    Hide();
}

void HudScoreboard::BuildRow(int number) {
    Row& row = rows[static_cast<std::size_t>(number)];
    const HudPieces::Pill pill =
        HudPieces::AddPill(fmt::format("Row{}", number), *list, UiArt::Dark, Ui::At(Ui::TopLeft, {0, 0}, RowSize));
    row.Root = &pill.Root;
    row.Fade = &row.Root->Object().Add<CanvasGroup>();
    row.Art = &pill.Art;
    row.Lift = pill.Lift;
    // From the left, the badge covers 3 to 43 and the creature 45.5 to 80.5, which is why names
    // start at 85.
    row.Badge = &Ui::CreateDisc("Badge", *row.Root, UiArt::Gold,
                                {.Anchor = Ui::Left, .Position = {23, 0}, .Size = Vec2(BadgeSize)});
    row.Badge->Object().Add<UiOverhang>(); // the badge's edge sticks out of the row
    const float onBadge = UiKit::FaceLift(KitShape::Bean, Vec2(BadgeSize));
    row.Rank = &Ui::CreateLabel("Rank", *row.Root, {}, {UiTheme::PillLook(), 24},
                                {.Anchor = Ui::Left, .Position = {23, onBadge}, .Size = Vec2(BadgeSize)});
    row.Dot = &AddCreature(*row.Root, {63, row.Lift});
    row.Name = &Ui::CreateLabel("Name", *row.Root, {}, {UiTheme::BodyOnDark(), 21, Ui::LeftOnCapitals},
                                Ui::At(Ui::Left, {NameStart, row.Lift}, {122, 36}));
    row.Name->Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    row.ScoreIcon = &Ui::CreateIcon("ScoreIcon", *row.Root, UiIcon::Star,
                                    {.Anchor = Ui::Right, .Position = {-26, row.Lift}, .Size = Vec2(ScoreIconSize)});
    row.Score = &Ui::CreateLabel("Score", *row.Root, {}, {UiTheme::PillLook(), 26, Ui::RightOnCapitals, 0.6f},
                                 Ui::At(Ui::Right, {-scoreEnd, row.Lift}, {ScoreRoom, 40}));
    row.Score->Restyle([](TextStyle& style) { style.DigitWidth = DigitWidth; });
    row.Root->Object().SetActive(false);
}

// Builds the pill of a team, with the score on the outer side and the name on the inner side.
void HudScoreboard::BuildTeam(int number) {
    Team& team = teams[static_cast<std::size_t>(number)];
    const UiArt::PillStyle& style = number == 0 ? UiArt::Blue : UiArt::Red;
    // The sign mirrors the layout. For team 0 the pill's centre is at -116, with the score 62 to
    // the left of it and the name 28 to the right. For team 1 these signs are reversed.
    const float side = number == 0 ? -1.0f : 1.0f;
    const HudPieces::Pill pill = HudPieces::AddPill(fmt::format("Team{}", number), *teamLine, style,
                                                    {.Position = {116 * side, 0}, .Size = {200, 58}});
    team.Pill = &pill.Root;
    team.Name = &Ui::CreateLabel("Name", *team.Pill, {}, {UiTheme::ButtonLook(style), 26, Ui::OnCapitals, 0.6f},
                                 {.Position = {-28 * side, pill.Lift}, .Size = {118, 50}});
    team.Score = &Ui::CreateLabel("Score", *team.Pill, {}, {UiTheme::ButtonLook(style), 46},
                                  {.Position = {62 * side, pill.Lift}, .Size = {66, 58}});
}

// Remembers what the game wants apart from what is visible, so that MakeRoom() can hide the team
// line and bring it back later.
void HudScoreboard::Show(bool withList, bool withTeams) {
    listOn = withList;
    teamsOn = withTeams;
    list->Object().SetActive(listOn);
    teamLine->Object().SetActive(teamsOn && !makesRoom);
}

void HudScoreboard::MakeRoom(bool on) {
    makesRoom = on;
    Show(listOn, teamsOn);
}

// Call this when a minigame starts, before the first Refresh().
void HudScoreboard::Configure(Minigame& game, const NorbleList&, NorbleBody* localPlayer) {
    player = localPlayer;
    const MinigameScoring scoring = game.Scoring();
    const bool isRace = scoring == MinigameScoring::Race;
    // The team line is built for two teams, so games with another number of teams do without it.
    Show(isRace || scoring == MinigameScoring::Score, scoring == MinigameScoring::Team && game.TeamCount() == 2);
    hud->SetRemainingVisible(isRace || scoring == MinigameScoring::LastStanding);
    bumpSize = isRace ? 0.35f : 1.0f; // scores bump less in races, where they change all the time
    const UiIcon icon = game.ScoreIcon();
    // Without an icon, scores move 25 units closer to the right edge. Fill() uses the same value
    // for the width of the names.
    scoreEnd = icon == UiIcon::None ? 22.0f : 47.0f;
    for (Row& row : rows) {
        row.ScoreIcon->SetEnabled(icon != UiIcon::None);
        Ui::ShowIcon(*row.ScoreIcon, icon, ScoreIconSize);
        row.Score->Rect().SetPosition({-scoreEnd, row.Lift});
        // A row that shows nobody counts as new in Refresh(), so it appears in place instead of
        // sliding from where the last game left it.
        row.Shown = nullptr;
        row.Root->Object().SetActive(false);
    }
    for (int number = 0; teamsOn && number < 2; ++number) {
        Team& team = teams[static_cast<std::size_t>(number)];
        LocalizedText::Bind(*team.Name, game.TeamNameKey(number));
        // Marks that no score has been shown yet, so the first one appears without a bump.
        team.Shown = -1;
        team.Bump = 0;
    }
}

void HudScoreboard::Refresh(Minigame& game, const NorbleList& participants, const NorbleList& eliminated) {
    if (teamsOn) RefreshTeams(game);
    if (!listOn) return;
    if (const RoundManager* round = game.Round(); round && !round->Ranking().empty())
        order = round->Ranking(); // play has ended: show the same places as the results, whoever falls now
    else
        game.BuildRanking(participants, eliminated, order);
    const int count = static_cast<int>(order.size()), best = std::min(count, Best);
    const auto own = std::ranges::find(order, player);
    // The rank is -1 if the player is not in the ranking, and then no extra row is added.
    const int ownRank = own == order.end() ? -1 : static_cast<int>(own - order.begin());

    struct Entry {
        NorbleBody* Body;
        int Rank;
    };
    // Holds at most Best + 1 = 5 entries, so MaxRows must not be smaller than that.
    std::array<Entry, MaxRows> shown;
    int rowCount = 0;
    for (; rowCount < best; ++rowCount)
        shown[static_cast<std::size_t>(rowCount)] = {order[static_cast<std::size_t>(rowCount)], rowCount};
    // With eight bodies and the player at rank 6, the list shows ranks 0 to 3 and then 6. A player
    // among the best four already has a row.
    if (ownRank >= best) shown[static_cast<std::size_t>(rowCount++)] = {player, ownRank};

    const std::span entries(shown.data(), static_cast<std::size_t>(rowCount));
    // Rows whose bodies stay in the list are reserved before rows are handed out. Otherwise a
    // newcomer near the top could take the row of a body further down, which would then jump
    // instead of slide.
    for (Row& row : rows)
        row.Used =
            row.Shown && std::ranges::any_of(entries, [&](const Entry& entry) { return row.Shown == entry.Body; });
    for (int place = 0; const Entry& entry : entries) {
        const bool detached = entry.Rank >= best;
        Row& row = RowFor(*entry.Body);
        // Positions go down from 0. The fifth row, if it is the player's own, lies at -51 * 4 - 10
        // = -214.
        row.Target = -RowStep * static_cast<float>(place) - (detached ? OwnRowGap : 0);
        row.Root->Object().SetSiblingIndex(MaxRows - 1 - place++); // better rows are drawn in front
        // Must come before Fill(), which changes Shown. A row that gets a new body is put straight
        // into its place with a small bump, since a slide would suggest that this body had been
        // elsewhere in the list.
        if (row.Shown != entry.Body) {
            row.Root->SetPosition({0, row.Target});
            row.Bump = 0.6f;
        }
        Fill(row, *entry.Body, entry.Rank, game);
        // Bodies that are out are drawn paler, but the player's extra row stays opaque.
        row.Art->SetTint(Color::White.WithAlpha(entry.Body->State == NorbleState::Active || detached ? 1 : OutAlpha));
        row.Root->Object().SetActive(true);
    }
    for (Row& row : rows) {
        // Rows that were not reserved or handed out are released, so that a body that comes back
        // later is treated as new.
        if (row.Used) continue;
        row.Shown = nullptr;
        row.Root->Object().SetActive(false);
    }
}

void HudScoreboard::RefreshTeams(Minigame& game) {
    for (int number = 0; number < 2; ++number) {
        Team& team = teams[static_cast<std::size_t>(number)];
        const int score = game.TeamScore(number);
        if (score == team.Shown) continue;
        // Only a gain bumps the pill. From 3 to 4 it bumps; from 4 to 2 just the text changes.
        if (team.Shown >= 0 && score > team.Shown) team.Bump = 1;
        team.Shown = score;
        team.Score->SetText(Number(score));
    }
}

// Returns the row that already shows this body, so that it slides when ranks change, or else a free row.
HudScoreboard::Row& HudScoreboard::RowFor(const NorbleBody& body) {
    auto row = std::ranges::find_if(rows, [&](const Row& known) { return known.Shown == &body; });
    // There is a free row as long as the list has no more entries than there are rows, so the
    // result is not checked.
    if (row == rows.end()) row = std::ranges::find(rows, false, &Row::Used);
    row->Used = true;
    return *row;
}

// Updates the body, the rank and the score separately, so that sprites and texts are made again
// only when their own part has changed.
void HudScoreboard::Fill(Row& row, NorbleBody& body, int rank, Minigame& game) {
    if (row.Shown != &body) {
        row.Shown = body;
        // The label still holds the score of the previous body. This flag makes the new score
        // count as a change even if both texts are equal.
        row.HasScore = false;
        // Must come before the name is bound, because it sets the row's Mine flag, which selects
        // the player's own name text.
        Dress(row, &body == player);
        // A body without a visual gets a white creature.
        const Color accent = body.Visual ? body.Visual->Style().AccentColor : Color::White;
        row.Dot->SetTint(Lerp(accent, Color::White, 0.15f));
        LocalizedText::Bind(*row.Name, row.Mine ? "name.you" : std::string_view(body.NameKey));
    }
    // The rank belongs to the row, not to the body: a row that gets another body at the same rank
    // keeps its badge.
    if (rank != std::exchange(row.ShownRank, rank)) {
        row.Badge->SetSprite(UiArt::Circle(BadgeSize, MedalOf(rank)));
        UiFonts::Apply(*row.Rank, UiTheme::ButtonLook(MedalOf(rank)));
        // Ranks count from 0 but are shown from 1.
        LocalizedText::Bind(*row.Rank, [rank] { return Number(rank + 1); });
    }
    const std::string score = game.ScoreText(body);
    if (row.HasScore && score == row.Score->Text()) return;
    // The first score of a body does not bump; later changes do.
    if (std::exchange(row.HasScore, true)) row.Bump = bumpSize;
    row.Score->SetText(score);
    // Long names are cut off where the score begins.
    const float points = std::min(row.Score->PreferredSize().x, ScoreRoom);
    // With an icon and a score 40 wide, the name gets 292 - 85 - 47 - 40 - 6 = 114 units. Scores
    // count as at most 84 wide, so at least 70 units remain.
    row.Name->Rect().SetSizeDelta({RowSize.x - NameStart - scoreEnd - points - 6, 36});
}

void HudScoreboard::Dress(Row& row, bool mine) {
    // The look changes only when the row passes between the player and someone else. BuildRow()
    // starts with the look for others.
    if (mine == std::exchange(row.Mine, mine)) return;
    row.Art->SetSprite(UiArt::Pill(RowSize, RowSize.y / 2, mine ? UiArt::Gold : UiArt::Dark));
    const TextLook own = UiTheme::ButtonLook(UiArt::Gold);
    UiFonts::Apply(*row.Name, mine ? own : UiTheme::BodyOnDark());
    UiFonts::Apply(*row.Score, mine ? own : UiTheme::PillLook());
}

// How much of a row is covered by better rows that are passing it, from 0 to 1.
float HudScoreboard::CoverOf(const Row& row) const {
    // A higher target means a better place. Rows at rest are 51 apart, which gives 1 - 51 / 44,
    // below 0, and so no cover. At a distance of 22 the cover is 0.5.
    float cover = 0;
    for (const Row& other : rows)
        if (other.Shown && other.Target > row.Target)
            cover = std::max(cover, 1 - std::abs(other.Root->Position().y - row.Root->Position().y) / RowSize.y);
    return cover;
}

void HudScoreboard::Tick(float dt, float clock, float rise) {
    if (listOn)
        for (Row& row : rows) {
            if (!row.Root->Object().IsSwitchedOn()) continue;
            row.Bump = MoveToward(row.Bump, 0, 3 * dt);
            // The player's row sways sideways a little. The vertical position is read back from
            // the row itself, so a new target in the middle of a slide just bends the motion.
            row.Root->SetPosition({row.Mine ? 1.5f * std::sin(3 * clock) : 0,
                                   HudPieces::Settle(row.Root->Position().y, row.Target, 10, dt)});
            row.Root->SetScale(1 + 0.12f * UiAnim::Bump(row.Bump));
            // A cover of 0.2 is half of CoverToFade and gives an alpha of 0.625; from 0.4 on it
            // stays at 0.25.
            row.Fade->SetAlpha(Lerp(1, PassedAlpha, Clamp01(CoverOf(row) / CoverToFade)));
        }
    if (!teamsOn) return;
    // The caller's offset is added to the fixed place, not to the current one, so it does not
    // build up over frames.
    teamLine->SetPosition({0, TeamPlace + rise});
    for (Team& team : teams) {
        team.Bump = MoveToward(team.Bump, 0, 1.6f * dt);
        team.Pill->SetScale(1 + 0.35f * UiAnim::Bump(team.Bump));
        // While the bump falls from 1 to 0 in about 0.6 seconds, the sine runs through nearly two
        // full swings. The factor behind it makes them die away, so the pill ends upright.
        team.Pill->SetRotation(6 * std::sin(12.5f * (1 - team.Bump)) * team.Bump);
    }
}
