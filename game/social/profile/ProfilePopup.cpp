/*
 * Fills the popup that shows the player's own profile, from the portrait at the top to the friend
 * code at the bottom. Open creates the popup and hands its body to one helper per section. The
 * helpers share no state and place their parts at fixed offsets from the body's top, so if one
 * section grows, the offsets of those below it must be changed by hand. Portrait and name follow
 * account changes while the popup is open, whereas the statistics are read once, when it opens.
 */
#include "game/social/profile/ProfilePopup.h"

#include "game/menu/MenuUi.h"
#include "game/menu/NorbleAvatar.h"
#include "game/online/FriendsHub.h"
#include "game/online/OnlineServices.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/social/TallPopup.h"
#include "game/social/account/AccountPopup.h"
#include "game/social/account/NamePickerPopup.h"
#include "game/social/friends/FriendsPage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/text/LocalizedText.h"

#include <fmt/format.h>

namespace {
// The name, the chips and the buttons start at TextStart, which leaves 196 - 6 - 170 = 20 units
// between them and the portrait.
constexpr float AvatarDiameter = 170, TextStart = 196;

void AddAvatar(RectTransform& body) {
    NorbleAvatar& avatar =
        NorbleAvatar::Create("Avatar", body, {}, Ui::At(Ui::TopLeft, {6, -10}, Vec2(AvatarDiameter)), false);
    avatar.SetPlayerLook();
    // The player can switch to another account while this popup is open.
    PlayerLook::Changed.Add(&avatar, [&avatar] { avatar.SetPlayerLook(); });
    avatar.Mascot().IdleHops = true;
    avatar.Mascot().IdleHopStrength = 260;
}

// The label is created empty and gets its text from the binding. The binding receives a function
// instead of a key, since the name comes from the account and not from a translation. Refresh
// calls that function again after the account has changed. A name too long for the label even at
// its smallest size ends in an ellipsis.
void AddName(RectTransform& body) {
    Label& name =
        Ui::CreateLabel("Name", body, {}, {UiTheme::CandyLook(UiTheme::PurpleDeep), 44, Ui::LeftOnCapitals, 0.55f},
                        Ui::At(Ui::TopLeft, {TextStart, -10}, {492, 56}));
    name.Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    LocalizedText& text = LocalizedText::Bind(name, &GuestAccount::DisplayName);
    GuestAccount::Changed.Add(&text, [&text] { text.Refresh(); });
}

// Lays out one line to the right of the portrait. The chip covers 196 to 386, the rename button
// begins at 196 + 204 = 400 and ends at 610, and the round account button is centred on 648 with a
// diameter of 62, so it begins at 617.
void AddButtons(RectTransform& body) {
    constexpr float Y = -74, Height = 48;
    const MenuUi::ChipParts level = MenuUi::Chip("Level", body, {UiIcon::Star, {}, UiArt::Gold, 25},
                                                 Ui::At(Ui::TopLeft, {TextStart, Y}, {190, Height}));
    // The level is read inside the function, not captured, so a rebuilt text shows the level of
    // that moment.
    LocalizedText::Bind(level.Text, [] { return Loc::Format("profile.level", {PlayerLevel::Level()}); });
    Ui::CreateButton("Rename", body, {"settings.rename", UiArt::Purple, UiIcon::Edit},
                     Ui::At(Ui::TopLeft, {TextStart + 204, Y}, {210, UiTheme::ButtonHeight(UiButtonSize::Small)}))
        .Clicked = [] { NamePickerPopup::Open(); };
    const bool isOnline = OnlineServices::IsOnline();
    // A round button is placed by its centre, unlike its neighbours, which are placed by their top
    // left corner. Hence half the line's height is subtracted: -74 - 24 = -98.
    Ui::CreateIconButton("Account", body, isOnline ? UiIcon::Cloud : UiIcon::CloudOff,
                         isOnline ? UiArt::Teal : UiArt::Grey, 62,
                         {.Anchor = Ui::TopLeft, .Position = {TextStart + 452, Y - Height / 2}})
        .Clicked = [] { AccountPopup::Open(); };
}

void AddAchievements(RectTransform& body) {
    const MenuUi::ChipParts chip = MenuUi::Chip("Achievements", body, {UiIcon::Medal, {}, UiArt::Dark, 24},
                                                Ui::At(Ui::TopLeft, {TextStart, -138}, {418, 44}));
    // Two separately translated parts are joined with a bullet, so neither translation has to
    // contain the other's numbers. All three numbers are read anew whenever the text is built.
    LocalizedText::Bind(chip.Text, [] {
        return Loc::Format("achievements.points", {Achievements::TotalPoints()}) + "  •  "
               + Loc::Format("achievements.tiers", {Achievements::TotalClaimedTiers(), Achievements::TotalTiers()});
    });
}

void AddStatistics(RectTransform& body) {
    constexpr Vec2 Size{161, 116};
    constexpr float Step = 177;
    // Can be null if there is no profile; matches and wins then show 0.
    const PlayerProfile* profile = GuestAccount::Current();
    const struct {
        const char* Key;
        UiIcon Icon;
        int Value;
    } Tiles[] = {{"profile.matches", UiIcon::Play, profile ? profile->Matches : 0},
                 {"profile.wins", UiIcon::Crown, profile ? profile->Wins : 0},
                 {"profile.xp", UiIcon::Star, PlayerLevel::TotalXp()},
                 {"profile.norbles", UiIcon::Norble, NorbleCollection::OwnedCount()}};
    int index = 0;
    for (const auto& [key, icon, value] : Tiles) {
        // Subtracting 1.5, the middle of the indices 0 to 3, centres the four tiles: x becomes
        // -265.5, -88.5, 88.5 and 265.5. With a width of 161 and a step of 177, the gaps are 16.
        // Another number of tiles needs another middle. The next line increments the index, so x
        // has to be computed before it.
        const float x = Step * (static_cast<float>(index) - 1.5f);
        RectTransform& tile = Ui::CreateRect(fmt::format("Stat{}", index++), body, Ui::At(Ui::Top, {x, -214}, Size));
        Ui::CreateInset("Well", tile, true, 26, {.Size = Size});
        Ui::CreateIcon("Icon", tile, icon, {.Anchor = Ui::Top, .Position = {0, -24}, .Size = Vec2(28)});
        Label& number = Ui::CreateLabel("Value", tile, {}, {UiTheme::PillLook(), 36, Ui::OnCapitals, 0.5f},
                                        {.Position = {0, -3}, .Size = {Size.x - 20, 42}});
        // The value is captured by copy because the function outlives this loop. Binding a
        // function instead of setting finished text lets the digits be grouped again by the rules
        // of a newly chosen language.
        LocalizedText::Bind(number, [value] { return Loc::Culture().Show(value, "N0"); });
        Ui::CreateLocLabel("Caption", tile, key, {UiTheme::BodyOnDark(), 19, Ui::OnCapitals, 0.7f},
                           {.Anchor = Ui::Bottom, .Position = {0, 22}, .Size = {Size.x - 20, 26}})
            .SetTint(Color::White.WithAlpha(0.85f));
    }
}

void AddCode(RectTransform& body) {
    constexpr Vec2 Size{692, 64};
    RectTransform& row = Ui::CreateRect("Code", body, Ui::At(Ui::Top, {0, -354}, Size));
    Ui::CreateInset("Well", row, true, 30, {.Size = Size});
    Ui::CreateLocLabel("Caption", row, "friends.your_code", {UiTheme::BodyOnDark(), 21, Ui::LeftOnCapitals, 0.6f},
                       Ui::At(Ui::Left, {28, 0}, {200, 34}));
    // Offline, the device has only made up a code, by which nobody can find the player. A note is shown instead.
    Ui::CreateLabel("Value", row, FriendsHub::Offline() ? Loc::Get("friends.code_offline") : FriendsHub::MyCode(),
                    {UiTheme::PillLook().WithFace({1, 0.9f, 0.45f}), 32, Ui::OnCapitals, 0.7f},
                    {.Position = {70, 0}, .Size = {360, 44}});
    Ui::CreateIconButton("Copy", row, UiIcon::Copy, UiArt::Teal, 56, {.Anchor = Ui::Right, .Position = {-38, 0}})
        .Clicked = &FriendsPage::CopyCode;
}
} // namespace

// The order of the calls doesn't determine where the sections appear, because each helper uses its
// own offsets. The returned popup is already filled.
UiPopup& ProfilePopup::Open() {
    UiPopup& popup = UiPopup::Open("Profile", "profile.title", UiArt::CardStyle, {760, TallPopup::Height}, 92);
    popup.Card().SetPosition({0, TallPopup::Rise});
    RectTransform& body = popup.Body();
    AddAvatar(body);
    AddName(body);
    AddButtons(body);
    AddAchievements(body);
    AddStatistics(body);
    AddCode(body);
    popup.AddFooterButtons({{"common.ok", UiArt::Green, {}, true, UiIcon::Check}});
    return popup;
}
