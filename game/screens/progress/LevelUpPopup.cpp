/*
 * Assembles the level-up card from top to bottom: a star with the level number, the pay chips, up
 * to MaxRows rows for unlocked items, and a footer button. Open counts the rows first, because the
 * card's height depends on them, and then hands the popup's body to helpers that place their
 * widgets at fixed distances from its top edge. Texts are bound as functions that can run after
 * Open has returned, so they copy plain numbers but refer to the cosmetic and colour definitions,
 * which must outlive the popup.
 */
#include "game/screens/progress/LevelUpPopup.h"

#include "game/menu/MenuUi.h"
#include "game/menu/NorbleAvatar.h"
#include "game/menu/UiTickers.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/scene/sound/Haptics.h"
#include "game/screens/CosmeticArt.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/effects/UiSparkles.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float RowHeight = 96, RowStep = 104; // height of a row and distance between rows, in layout units
constexpr float HappySeconds = 5;

// Makes the level star pop up after the card has appeared, with sparks.
class StarLanding final : public Component {
public:
    void Update() override {
        constexpr float Begins = 0.25f, Grows = 0.4f; // start and duration of the star's animation, in seconds
        RectTransform& star = *Object().Get<RectTransform>();
        // Notes on which side of the halfway moment, 0.25 + 0.4 / 2 = 0.45 seconds, the clock
        // stood before this frame. The sparks then burst once, in the frame that crosses it, even
        // if a long frame jumps well past it.
        const bool wasThere = time >= Begins + Grows / 2;
        time += UiFx::FrameTime(0.1f);
        star.SetScale(UiAnim::EaseOutBack((time - Begins) / Grows, 3));
        if (!wasThere && time >= Begins + Grows / 2)
            UiSparkles::Burst(star, {0, 0}, 14, {1, 0.95f, 0.6f}, 1.4f * star.Size().x);
    }

private:
    float time = 0;
};

void AddStar(RectTransform& body, int level) {
    constexpr Vec2 Middle{0, -95};
    SceneObject& rays =
        Ui::CreateImage("Rays", body, UiArt::Rays(), {1, 0.9f, 0.55f, 0.8f}, Ui::AtTopEdge(Middle, Vec2(560))).Object();
    rays.Add<UiSpinner>().Speed = -20;
    rays.Add<UiPulse>();
    Image& star = Ui::CreateImage("Star", body, UiArt::Star(), Color::White, Ui::AtTopEdge(Middle, Vec2(170)));
    Label& number = Ui::CreateFillLabel("Level", star.Rect(), {},
                                        {TextLook::Stroked(UiFont::Display, {0.5f, 0.22f, 0.02f}, 0.26f), 72});
    number.Rect().SetOffsets({0, -4}, {0, -4});
    LocalizedText::Bind(number, [level] { return Loc::Culture().Show(level); });
    // Hides the star until StarLanding's first Update takes over its scale; otherwise it could be
    // seen at full size before it pops up. The number is a child of the star, so it grows with it.
    star.Rect().SetScale(0);
    star.Object().Add<StarLanding>();
}

// The Damla chip is added even for an amount of zero, but the Kristal chip needs a positive
// amount. A single chip sits in the middle; two have their centres at -120 and 120, which leaves
// 240 - 210 = 30 units between them.
void AddPay(RectTransform& body, const LevelReward& reward) {
    constexpr Vec2 Size{210, 62};
    constexpr float Y = -262, Aside = 120;
    const auto add = [&](std::string name, UiIcon icon, float x, int amount) {
        const MenuUi::ChipParts chip =
            MenuUi::Chip(std::move(name), body, {icon, {}, UiArt::Dark, 34}, Ui::AtTopEdge({x, Y}, Size));
        LocalizedText::Bind(chip.Text, [amount] { return PlayerWallet::FormatGain(amount); });
    };
    add("Damla", UiIcon::Drop, reward.Kristal > 0 ? -Aside : 0, reward.Damla);
    if (reward.Kristal > 0) add("Kristal", UiIcon::Gem, Aside, reward.Kristal);
}

RectTransform& AddRow(RectTransform& body, int index, std::string_view captionKey, std::function<std::string()> name) {
    constexpr float Width = 540, TextStart = 112, TextWidth = 410;
    // Row 0 lies at -272 - 96 = -368 and row 1 at -472, below the pay chips. Open makes the card
    // RowStep taller for each row, so a change of the step moves both together.
    const float y = -272 - RowHeight - RowStep * static_cast<float>(index);
    RectTransform& row =
        Ui::CreateRect(fmt::format("Unlock{}", index), body, Ui::AtTopEdge({0, y}, {Width, RowHeight}));
    Ui::CreateInset("Well", row, true, 30, {.Size = {Width, RowHeight}});
    Ui::CreateLocLabel("Caption", row, captionKey,
                       {.Look = UiTheme::BodyOnDark(), .Size = 22, .Lies = Ui::LeftOfCenter, .Least = 0.6f},
                       Ui::At(Ui::Left, {TextStart, 18}, {TextWidth, 30}));
    Label& text = Ui::CreateLabel("Name", row, {},
                                  {.Look = UiTheme::PillLook(), .Size = 30, .Lies = Ui::LeftOfCenter, .Least = 0.55f},
                                  Ui::At(Ui::Left, {TextStart, -14}, {TextWidth, 40}));
    LocalizedText::Bind(text, std::move(name));
    return row;
}

void AddItem(RectTransform& body, int index, const CosmeticDef& item) {
    RectTransform& row = AddRow(body, index, "levelup.unlocked_cosmetic", [&item] {
        return Loc::Get(item.NameKey()) + "  •  " + Loc::Get(CosmeticCatalog::SlotNameKey(item.Slot));
    });
    RectTransform& place = Ui::CreateRect("Thumb", row, {.Anchor = Ui::Left, .Position = {58, 0}, .Size = Vec2(86)});
    // Without a smile, which would hide the new eyes or mouth.
    if (BootMascot* mascot = CosmeticArt::Thumb(place, &item, 84).Mascot) mascot->Jiggle(4);
}

void AddColor(RectTransform& body, int index, const ColorDef& color) {
    RectTransform& row = AddRow(body, index, "levelup.unlocked",
                                [&color] { return Loc::Format("wardrobe.jelly_color", {LocKey{color.NameKey()}}); });
    // A colour has no thumbnail here, so a mascot in the default style wears it. It is free to
    // smile, as there are no new eyes or mouth to hide.
    NorbleAvatar::Create("Avatar", row, {std::string(SkinCatalog::DefaultStyle), color.Id},
                         {.Anchor = Ui::Left, .Position = {58, 0}, .Size = Vec2(84)})
        .Mascot()
        .Happy(HappySeconds);
}
} // namespace

UiPopup& LevelUpPopup::Open(const LevelReward& reward) {
    constexpr Vec2 Size{700, 540};
    const int things = static_cast<int>(reward.Cosmetics.size() + reward.Colors.size());
    // Items beyond MaxRows are left out, and the card doesn't grow for them: four unlocked items
    // still give two rows and a height of 540 + 2 * 104 = 748.
    const int rows = std::min(things, MaxRows);
    UiPopup& popup = UiPopup::Open("LevelUp", "levelup.title", MenuUi::CardOf(UiArt::Purple),
                                   Size + Vec2(0, RowStep * static_cast<float>(rows)), 96);
    RectTransform& body = popup.Body();
    AddStar(body, reward.Level);
    LocalizedText::Bind(
        Ui::CreateLabel("Line", body, {},
                        {.Look = UiTheme::HeadingOnCard(), .Size = 32, .Lies = Ui::Centered, .Least = 0.6f},
                        Ui::AtTopEdge({0, -205}, {620, 44})),
        "levelup.reached", {reward.Level});
    AddPay(body, reward);
    // Both loops share this counter, so colours continue below the cosmetics and get only the rows
    // that are left. With one cosmetic and two colours, the cosmetic takes row 0, the first colour
    // row 1, and the second colour is skipped.
    int row = 0;
    for (const CosmeticDef* item : reward.Cosmetics)
        if (row < rows) AddItem(body, row++, *item);
    for (const ColorDef* color : reward.Colors)
        if (row < rows) AddColor(body, row++, *color);
    popup.AddFooterButtons({{"levelup.great", UiArt::Green, {}, true, UiIcon::Check}});
    Haptics::Impact(false);
    return popup;
}
