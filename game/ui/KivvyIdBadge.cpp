#include "game/ui/KivvyIdBadge.h"

#include "game/ui/Ui.h"

RectTransform& KivvyIdBadge::Create(RectTransform& parent, const UiPlace& place) {
    constexpr std::string_view Name = "KivvyID";
    const float height = place.Size.y, mark = 0.78f * height, textStart = 0.26f * height + mark;
    UiPlace fitted = place;
    fitted.Size.x = 4.4f * height;
    RectTransform& root = Ui::CreatePill("KivvyIdBadge", parent, UiArt::Purple, fitted).Root;
    Image& ball = Ui::CreateImage(
        "Mark", root, UiArt::Circle(mark, UiArt::White), Color::White,
        {.Anchor = {0, 0.5f}, .Position = {0.12f * height + mark / 2, 1}, .Size = Vec2(mark + 2 * UiArt::Padding)},
        true, 1.5f);
    const std::string_view letter = Name.substr(0, 1);
    Ui::CreateLabel(
        std::string(letter), ball.Rect(), letter,
        TextLook::Candy(UiTheme::PurpleDeep, 0.16f, 0.2f).WithGradient({1, 0.45f, 0.72f}, {0.55f, 0.25f, 1}),
        0.62f * mark, {.Position = {0, 1}, .Size = Vec2(mark)});
    Label& text = Ui::CreateLabel("Text", root, Name, UiTheme::PillLook(), 0.62f * height,
                                  {.Anchor = {0, 0.5f},
                                   .Pivot = {0, 0.5f},
                                   .Position = {textStart, 0.06f * height},
                                   .Size = {fitted.Size.x - textStart - 0.3f * height, height}});
    Ui::AutoSize(text, 0.6f);
    return root;
}
