/*
 * Builds the profile button and keeps its level star, experience bar and name up to date.
 * Displayed experience goes through `xp`: Hold freezes it, AnimateFrom and Update make it count,
 * and ApplyXp draws it. The level is derived from the displayed experience instead of the real
 * one, so the star changes at the moment the count passes a threshold. Changes of look or account
 * arrive as events.
 */
#include "game/screens/rewards/ProfileChip.h"

#include "game/menu/NorbleAvatar.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

namespace {
constexpr float TextStart = 118, TextEnd = 16; // layout units: from the chip's left and right edges to its texts

TextLook LevelLook() { return TextLook::Candy({0.42f, 0.18f, 0}, 0.24f, 0.3f); }
} // namespace

ProfileChip& ProfileChip::Create(RectTransform& parent, const UiPlace& place) {
    constexpr float TileSize = 84, AvatarSize = 66, StarSize = 50;
    UiPlace fitted = place;
    fitted.Size = BlockSize;
    ::UiButton& button = Ui::CreateButton("Profile", parent, {{}, UiArt::Navy}, fitted);
    button.Label->Object().SetActive(false);
    button.Jelly->SetShape(KitShape::Bean);
    RectTransform& content = *button.Content;
    const float lift = button.Jelly->FaceLift(), lip = button.Jelly->LipUnits();
    ProfileChip& chip = button.Object().Add<ProfileChip>();
    chip.Button = button;

    RectTransform& tile = Ui::CreateRect("AvatarTile", content, Ui::At(Ui::Left, {8, lift}, Vec2(TileSize)));
    UiKit::AddStatic(tile, "Blue", Vec2(TileSize));
    chip.avatar = NorbleAvatar::Create(
        "Avatar", tile, {PlayerLook::StyleId(), PlayerLook::ColorId()},
        {.Position = {0, UiKit::FaceLift(KitShape::Bean, Vec2(TileSize))}, .Size = Vec2(AvatarSize)}, false);
    chip.avatar->SetPlayerLook();
    chip.avatar->Mascot().IdleHops = false;

    Image& star = Ui::CreateImage(
        "LevelStar", content, UiArt::Star(), Color::White,
        {.Anchor = Ui::Left, .Position = {88, lift - (BlockSize.y - lip - 8) / 2 + 12}, .Size = Vec2(StarSize)});
    chip.star = star.Rect();
    chip.levelLabel = Ui::CreateFillLabel("Level", star.Rect(), {}, {LevelLook(), 22});
    chip.levelLabel->Rect().SetOffsets({0, -1}, {0, -1});
    // The callback may keep a reference to the chip, because the label is destroyed with it.
    LocalizedText::Bind(*chip.levelLabel, [&chip] { return Loc::Culture().Show(chip.shownLevel); });

    const float width = BlockSize.x - TextStart - TextEnd;
    chip.nameLabel = Ui::CreateLabel(
        "Name", content, {}, {.Look = UiTheme::PunchLook(), .Size = 30, .Lies = Ui::LeftOfCenter, .Least = 0.6f},
        Ui::At(Ui::Left, {TextStart, lift + 16}, {width, 38}));
    chip.nameLabel->Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    LocalizedText::Bind(*chip.nameLabel, GuestAccount::DisplayName);
    chip.bar = UiProgressBar::Create("Xp", content, UiArt::Teal, true,
                                     Ui::At(Ui::Left, {TextStart, lift - 18}, {width - 2, 24}));
    Ui::SetFontSize(*chip.bar->Label(), 16, 0.6f);
    // The counter comes first, because the level, the bar's text and ApplyXp read its displayed
    // value.
    chip.xp = CountUp(PlayerLevel::TotalXp());
    chip.shownLevel = PlayerLevel::LevelOf(chip.ShownXp());
    chip.bar->SetFormat([&chip](float) { return chip.XpText(); });
    chip.ApplyXp(true);

    PlayerLook::Changed.Add(&chip, [&chip] { chip.OnLookChanged(); });
    GuestAccount::Changed.Add(&chip, [&chip] { chip.OnPlayerChanged(); });
    return chip;
}

RectTransform& ProfileChip::AvatarRect() const { return *avatar->Object().Get<RectTransform>(); }

void ProfileChip::OnLookChanged() {
    avatar->SetPlayerLook();
    avatar->Mascot().Happy(1);
    avatar->Mascot().Jiggle(3);
}

// Called after the player was renamed or another player's profile was loaded.
void ProfileChip::OnPlayerChanged() {
    LocalizedText::Of(*nameLabel).Refresh();
    // Jump refuses while a reward is held, so the held number stays. The name above is refreshed
    // in either case.
    if (!xp.Jump(PlayerLevel::TotalXp())) return;
    shownLevel = PlayerLevel::LevelOf(ShownXp());
    ApplyXp(true);
}

void ProfileChip::Hold(int value) {
    xp.Hold(value);
    // Sets the level directly, so going back to the value before a reward isn't a level change in
    // Update, and the later climb can raise LevelReached.
    shownLevel = PlayerLevel::LevelOf(value);
    ApplyXp(true);
}

void ProfileChip::AnimateFrom(int value, float seconds) {
    // The end point is read once, here. Experience gained during the count is picked up by
    // CountUp::Step after this count has finished.
    xp.Run(value, PlayerLevel::TotalXp(), seconds);
    shownLevel = PlayerLevel::LevelOf(value);
    ApplyXp(true);
}

void ProfileChip::Release() { xp.Release(); }

void ProfileChip::ApplyXp(bool instant) {
    int level = 0, into = 0, needed = 0;
    PlayerLevel::Split(ShownXp(), level, into, needed);
    // A `needed` of zero fills the bar and avoids a division by zero.
    bar->SetValue(needed > 0 ? static_cast<float>(into) / static_cast<float>(needed) : 1, instant);
    // ApplyXp skips the level label otherwise, so a caller that has changed shownLevel must pass
    // true.
    if (instant) LocalizedText::Of(*levelLabel).Refresh();
    LocalizedText::Of(*bar->Label()).Refresh();
}

std::string ProfileChip::XpText() const {
    int level = 0, into = 0, needed = 0;
    PlayerLevel::Split(ShownXp(), level, into, needed);
    return Loc::Format("menu.xp", {into, needed});
}

void ProfileChip::Update() {
    const float dt = UiFx::FrameTime(0.1f);
    if (xp.Step(PlayerLevel::TotalXp(), dt)) {
        const int level = PlayerLevel::LevelOf(ShownXp()), before = std::exchange(shownLevel, level);
        if (level != before) starBump.Value = 1.6f;
        // A new level passes true, so the star gets its new number and the bar jumps to its place
        // in the new level instead of sliding back from full.
        ApplyXp(level != before);
        // A falling count bumps the star too, but only a rise is celebrated. A step that crosses
        // two levels raises the event once, with the higher level.
        if (level > before) {
            Sfx::Play(SfxId::LevelUp);
            Haptics::Play(Haptics::Kind::Success);
            LevelReached(level);
        }
    }
    const float size = starBump.Step(1, 300, 10, dt);
    star->SetScale(size);
    // Ties the tilt to the size: a bump to 1.6 gives 24, and the star is upright again at size 1.
    star->SetRotation((size - 1) * 40);
}
