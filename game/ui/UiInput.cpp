/*
 * Assembles a single-line text field from a sunken well, an optional icon, a clipped text area, a
 * placeholder and the text itself, then hands the parts to an InputField on the root. The filters
 * are stateless functions that look at one typed character at a time and return it, a replacement,
 * or 0 to refuse it.
 */
#include "game/ui/UiInput.h"

#include "engine/base/Unicode.h"
#include "engine/ui/ClipArea.h"
#include "game/ui/Ui.h"
#include "game/ui/art/UiIcons.h"

#include <algorithm>

// Corner radius and icon size follow from place.Size.y, so the place needs a real height.
InputField& UiInput::Create(std::string name, RectTransform& parent, std::string_view placeholder, const UiPlace& place,
                            Options options) {
    constexpr float Margin = 26, MarginWithIcon = 56;
    const float height = place.Size.y;
    const bool hasIcon = options.Icon != UiIcon::None;
    RectTransform& root = Ui::CreateRect(std::move(name), parent, place);
    // The well covers the whole field and catches pointers, so taps beside the letters count too.
    // Its corner radius is 25.2 at a height of 60 and stops at 28.
    Ui::CreateInset("Well", root, false, std::min(28.0f, 0.42f * height), {.Size = place.Size})
        .SetCatchesPointers(true);
    // The icon is at most 34 wide around x = 30, so it ends at 47, before the text starts at 56.
    if (hasIcon)
        Ui::CreateImage("Icon", root, UiIcons::Get(options.Icon), UiTheme::InkSoft,
                        {.Anchor = {0, 0.5f}, .Position = {30, 0}, .Size = Vec2(std::min(34.0f, 0.5f * height))});
    RectTransform& area = Ui::CreateRect("TextArea", root, {});
    Ui::Stretch(area);
    area.SetOffsets({hasIcon ? MarginWithIcon : Margin, 6}, {-Margin, -4});
    // Keeps text that is longer than the field from being drawn over the icon or past the edge.
    area.Object().Add<ClipArea>();
    Label& hint = Ui::CreateFillLabel("Placeholder", area, placeholder,
                                      {UiTheme::CaptionOnLight(), 0.86f * options.FontSize, Ui::LeftOfCenter, 0.6f});
    hint.SetTint(hint.Tint().WithAlpha(0.55f));
    Label& text = Ui::CreateFillLabel("Text", area, {}, {UiTheme::InkDisplay(), options.FontSize, Ui::LeftOfCenter});

    InputField& field = root.Object().Add<InputField>();
    field.SetParts(area, text, &hint);
    field.CharacterLimit = options.CharacterLimit;
    // The filter is moved out of options, so it must not be read from there afterwards.
    field.Filter = std::move(options.Filter);
    field.SetPassword(options.Password);
    field.CaretColor = UiTheme::Purple;
    field.CaretWidth = 3;
    field.SelectionColor = {0.62f, 0.45f, 1, 0.45f};
    return field;
}

// Accepts only ASCII letters, digits and the hyphen: typing "ab-1 é" leaves "AB-1", as the space
// and the accented letter give 0.
EditedText::Filter UiInput::CodeFilter() {
    return [](const std::string&, int, char32_t added) -> char32_t {
        if (added >= 'a' && added <= 'z') return added - 'a' + 'A';
        const bool fits = added == '-' || (added >= 'A' && added <= 'Z') || (added >= '0' && added <= '9');
        return fits ? added : 0;
    };
}

// Names may also contain combining accents.
EditedText::Filter UiInput::NameFilter() {
    return [](const std::string&, int, char32_t added) -> char32_t {
        constexpr std::u32string_view Marks = U"-.@_# ";
        // The range check comes first, so IsNonSpacingMark is asked only about code points up to
        // 0xFFFF. A combining acute accent (U+0301) passes, while "!" fits no group and gives 0.
        const bool isAccent = added <= 0xFFFF && Unicode::IsNonSpacingMark(added);
        const bool fits = Unicode::IsLetter(added) || Unicode::IsDigit(added) || isAccent
                          || Marks.find(added) != std::u32string_view::npos;
        return fits ? added : 0;
    };
}
