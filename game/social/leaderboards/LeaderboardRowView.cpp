/*
 * Builds the rows of the leaderboard page, both those in the scrolling list and the player's
 * pinned one. It also holds the number format and the button for acting on another player, which
 * the podium shares, so that both show an entry in the same way. An entry marked as the player's
 * gets a gold plate, its own look and no such button.
 */
#include "game/social/leaderboards/LeaderboardRowView.h"

#include "game/menu/MenuUi.h"
#include "game/menu/NorbleAvatar.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/online/PlayerSafety.h"
#include "game/social/safety/PlayerSafetyPopups.h"
#include "game/ui/UiButton.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

namespace {
// Leaves a margin of 12 units on both sides of the 860 unit wide list.
constexpr Vec2 Size{836, 88};
}

void LeaderboardRowView::ShowNumber(Label& label, int number) {
    // Binds a function instead of finished text, so the number is formatted with the culture in
    // use when it runs. The number is copied because the function outlives this call.
    LocalizedText::Bind(label, [number] { return Loc::Culture().Show(number, "N0"); });
}

void LeaderboardRowView::AddSafety(RectTransform& parent, const LeaderboardEntry& entry, const UiPlace& place) {
    // Players get no button on their own entry, nor on one that PlayerSafety rules out.
    if (!entry.IsPlayer && PlayerSafety::CanActOn(entry.PlayerId))
        PlayerSafetyPopups::ActionsButton(
            parent, {entry.PlayerId, entry.Name, "leaderboard", {entry.Style, entry.Color}}, place)
            .Object()
            .Add<UiOverhang>(); // lets the button stick out of its parent: on the podium, it overlaps a block's corner
}

RectTransform& LeaderboardRowView::Create(RectTransform& parent, const LeaderboardEntry& entry) {
    // Only the player's own row can count as unranked; any other row with a rank of 0 or less
    // shows the dash without the hint.
    const bool isOwn = entry.IsPlayer, isUnranked = isOwn && entry.Rank <= 0;
    RectTransform& root = Ui::CreateRect("Row", parent, {.Anchor = Ui::Top, .Size = Size});
    RectTransform& plate =
        Ui::CreatePanel("Bg", root, isOwn ? MenuUi::TileOf(UiArt::Gold) : UiArt::Glass, {.Size = Size}).Root;
    RectTransform& face = Ui::Face(plate);
    const TextLook look = isOwn ? UiTheme::CandyLook(UiArt::Gold.Border) : UiTheme::PillLook();

    Label& rank = Ui::CreateLabel("Rank", face, {}, {look, 32, Ui::OnCapitals, 0.45f},
                                  {.Anchor = Ui::Left, .Position = {56, 0}, .Size = {100, 44}});
    LocalizedText::Bind(
        rank, [place = entry.Rank] { return place > 0 ? "#" + Loc::Culture().Show(place, "N0") : std::string("—"); });
    NorbleAvatar& avatar = NorbleAvatar::Create("Avatar", face, {entry.Style, entry.Color},
                                                {.Anchor = Ui::Left, .Position = {146, 0}, .Size = Vec2(64)}, !isOwn);
    if (isOwn) avatar.SetPlayerLook();

    constexpr float TextStart = 192;
    const float width = isOwn ? 440 : 380; // width of the name: other players' rows have a button behind it
    // An unranked player's name moves up by 11 units to make room for the hint below it.
    Label& name = Ui::CreateLabel("Name", face, entry.Name, {look, 30, Ui::LeftOnCapitals, 0.6f},
                                  Ui::At(Ui::Left, {TextStart, isUnranked ? 11.0f : 0.0f}, {width, 40}));
    name.Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    // Replaces the plain name set above with the localized text that marks the row as the
    // player's.
    if (isOwn) LocalizedText::Bind(name, "ranks.you", {entry.Name});
    if (isUnranked)
        Ui::CreateLocLabel("Hint", face, "ranks.unranked", {UiTheme::BodyOnDark(), 18, Ui::LeftOfCenter, 0.7f},
                           Ui::At(Ui::Left, {TextStart, -18}, {400, 26}));

    const MenuUi::ChipParts score =
        MenuUi::Chip("Score", face, {UiIcon::Crown, {}, UiArt::Dark, 27}, Ui::At(Ui::Right, {-14, 0}, {160, 50}));
    ShowNumber(score.Text, entry.Score);
    // The button covers 179 to 229 units from the right edge, which leaves 5 units to the score
    // chip, whose left side is at 174.
    AddSafety(face, entry, {.Anchor = Ui::Right, .Position = {-204, 0}, .Size = Vec2(50)});
    return root;
}
