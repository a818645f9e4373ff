/*
 * Shows the players whom the player has blocked, with a button to unblock each one shown.
 * OpenBlockedList sizes the card for the current number of entries and calls Fill, which rebuilds
 * the whole content from PlayerSafety. Unblocking changes the list there and calls Fill again, so
 * no row has to be moved or removed on its own. The card keeps the height it was opened with.
 */
#include "game/menu/PlayerMascot.h"
#include "game/online/PlayerSafety.h"
#include "game/social/safety/PlayerSafetyPopups.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// Further players are only counted in a line at the bottom. They move up into the rows as others
// are unblocked.
constexpr int MostRows = 5;
constexpr float Step = 82; // layout units from row to row

// Declared early because the button made by AddRow calls Fill, which in turn calls AddRow.
void Fill(RectTransform& body);

void AddRow(RectTransform& body, const BlockedPlayer& player, int index) {
    constexpr Vec2 Size{620, 72};
    RectTransform& row = Ui::CreateRect(fmt::format("Row{}", index), body,
                                        Ui::At(Ui::Top, {0, -4 - Step * static_cast<float>(index)}, Size));
    UiKit::AddStatic(row, "Ink", Size, KitShape::Field);
    const float lift = UiKit::FaceLift(KitShape::Field, Size);
    // An entry without a name shows a masked form of its ID instead, so that the row isn't blank.
    Label& name =
        Ui::CreateLabel("Name", row, player.Name.empty() ? PlayerSafety::Masked(player.PlayerId) : player.Name,
                        {UiTheme::PillLook(), 28, Ui::LeftOnCapitals, 0.6f}, Ui::At(Ui::Left, {28, lift}, {330, 40}));
    name.Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    UiButton& unblock = Ui::CreateButton("Unblock", row, {"safety.unblock", UiArt::Teal, UiIcon::Check},
                                         Ui::At(Ui::Right, {-12, lift}, {236, 50}));
    Ui::SetFontSize(*unblock.Label, 24, 0.6f);
    // The ID is copied because the player is a reference into the list of blocked players, which
    // is no longer valid to rely on when the button is pressed. Unblock must come before Fill,
    // which reads the list again.
    unblock.Clicked = [&body, playerId = player.PlayerId] {
        PlayerSafety::Unblock(playerId);
        Fill(body);
    };
}

// Shown if no player is blocked: the player's creature looks happy about it.
void AddNobody(RectTransform& body) {
    BootMascot& mascot = PlayerMascot::Create(body, 140, {0, -14});
    mascot.IdleHopStrength = 260;
    mascot.Happy(2);
    Ui::CreateLocLabel("Empty", body, "safety.blocked_empty", {UiTheme::BodyOnDark(), 26, Ui::Centered, 0.7f, true},
                       {.Position = {0, -52}, .Size = {580, 60}});
}

void Fill(RectTransform& body) {
    // Counts down, so that the remaining indices stay right even if a destroyed child leaves the
    // list at once.
    for (int child = body.Object().ChildCount(); child-- > 0;) body.Object().Child(child).Destroy();
    const auto blocked = PlayerSafety::Blocked();
    if (blocked.empty()) return AddNobody(body);
    int index = 0;
    // The smaller of the two numbers is taken because first must not be asked for more elements
    // than there are. With 7 blocked players, 5 get a row and the line below reports 2 more.
    for (const BlockedPlayer& player : blocked.first(std::min<std::size_t>(blocked.size(), MostRows)))
        AddRow(body, player, index++);
    if (const int more = static_cast<int>(blocked.size()) - MostRows; more > 0)
        LocalizedText::Bind(Ui::CreateLabel("More", body, {}, {UiTheme::BodyOnDark(), 22, Ui::Centered, 0.7f},
                                            Ui::At(Ui::Bottom, {0, 22}, {600, 30})),
                            "safety.blocked_more", {more});
}
} // namespace

UiPopup& PlayerSafetyPopups::OpenBlockedList() {
    constexpr float Frame = 150, More = 36, Least = 300;
    const int count = static_cast<int>(PlayerSafety::Blocked().size());
    // An empty list counts as one row. With 0 or 1 players the sum is 150 + 82 = 232, which is
    // raised to 300; with 5 it is 560; with 7 it is 560 + 36 = 596, the same as for any larger
    // number.
    const float height =
        Frame + Step * static_cast<float>(std::clamp(count, 1, MostRows)) + (count > MostRows ? More : 0);
    UiPopup& popup = UiPopup::Open("Blocked", "safety.blocked_title", UiArt::CardStyle, {700, std::max(Least, height)});
    Fill(popup.Body());
    return popup;
}
