/*
 * Builds the badge from a pill, a white disc with the first letter of the name, and the name
 * itself, all measured in shares of the height.
 */
#include "game/ui/KivvyIdBadge.h"

#include "game/ui/Ui.h"

RectTransform& KivvyIdBadge::Create(RectTransform& parent, const UiPlace& place) {
    constexpr std::string_view Name = "KivvyID";
    // At height 50 the disc is 39 wide and ends at 45, the text starts at 52, and the pill is 220
    // wide.
    const float height = place.Size.y, mark = 0.78f * height, textStart = 0.26f * height + mark;
    UiPlace fitted = place;
    // Replaces whatever width the caller asked for; the place's pivot decides to which side the
    // pill grows.
    fitted.Size.x = 4.4f * height;
    RectTransform& root = Ui::CreatePill("KivvyIdBadge", parent, UiArt::Purple, fitted).Root;
    Image& ball = Ui::CreateDisc("Mark", root, UiArt::White,
                                 {.Anchor = Ui::Left, .Position = {0.12f * height + mark / 2, 1}, .Size = Vec2(mark)});
    const std::string_view letter = Name.substr(0, 1);
    Ui::CreateLabel(
        std::string(letter), ball.Rect(), letter,
        {TextLook::Candy(UiTheme::PurpleDeep, 0.16f, 0.2f).WithGradient({1, 0.45f, 0.72f}, {0.55f, 0.25f, 1}),
         0.62f * mark},
        {.Position = {0, 1}, .Size = Vec2(mark)});
    Ui::CreateLabel("Text", root, Name, {.Look = UiTheme::PillLook(), .Size = 0.62f * height, .Least = 0.6f},
                    Ui::At(Ui::Left, {textStart, 0.06f * height}, {fitted.Size.x - textStart - 0.3f * height, height}));
    return root;
}
