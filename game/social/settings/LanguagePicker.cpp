/*
 * Lays out a grid with one button per language and keeps the current one highlighted. Pressing a
 * button calls Choose, which switches the language through Loc; the change event then leads back
 * to Highlight, which restyles the whole grid. Buttons and languages are matched by index, so the
 * buttons must stay in the order of Loc::Languages().
 */
#include "game/social/settings/LanguagePicker.h"

#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiToasts.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <vector>

namespace {
constexpr float Gap = 16, Height = 52, Pitch = 58; // layout units

// Shows each language's name in its own script. All names get the size at which the longest one fits its button.
void SetLetters(const std::vector<Ref<UiButton>>& buttons) {
    constexpr float RoomForText = 0.68f; // fraction of the button's width
    // Starts at 1, so names are only ever made smaller. If a button has room for 180 units and its
    // name takes 200, the result is at most 0.9 for all of them.
    float fits = 1;
    for (std::size_t index = 0; index < buttons.size(); ++index) {
        const LanguageInfo& language = Loc::Languages()[index];
        Label& name = *buttons[index]->Label;
        // Sets the full size again before measuring. This runs at each highlight, and without the
        // reset the names would shrink further every time.
        name.Restyle([&](TextStyle& style) {
            style.Language = language.Code;
            style.RightToLeft = language.RightToLeft;
            style.Size = style.MaxSize = UiTheme::ButtonLabelRatio * Height;
        });
        fits = std::min(fits, RoomForText * buttons[index]->Root().Size().x / name.PreferredSize().x);
    }
    // A second pass is needed because the common factor is known only after the last name was
    // measured.
    for (const Ref<UiButton>& button : buttons)
        button->Label->Restyle([&](TextStyle& style) { style.Size = style.MaxSize = fits * style.Size; });
}

void Highlight(const std::vector<Ref<UiButton>>& buttons) {
    for (std::size_t index = 0; index < buttons.size(); ++index) {
        UiButton& button = *buttons[index];
        const bool isChosen = Loc::Languages()[index].Code == Loc::CurrentCode();
        button.SetStyle(isChosen ? UiArt::Jade : UiArt::White, Height / 2);
        button.SetIcon(isChosen ? UiIcon::Check : UiIcon::Globe);
        if (isChosen) button.Pop(4);
    }
    SetLetters(buttons);
}

// Ignores a press on the current language, and shows no message if the switch fails. The message
// comes after the switch, so it uses the new language and its name.
void Choose(const std::string& code) {
    if (code == Loc::CurrentCode() || !Loc::SetLanguage(code, true)) return;
    UiToasts::ShowKey("toast.language", ToastKind::Success, {Loc::Current()->NativeName});
}
} // namespace

float LanguagePicker::Build(RectTransform& page, float y, float width) {
    const std::vector<LanguageInfo>& languages = Loc::Languages();
    if (languages.empty()) return y;
    const std::size_t columns = languages.size() >= 3 ? 3 : 2;
    // What remains of the width after the gaps is shared equally. With a width of 832 and three
    // columns, a button gets (832 - 32) / 3, about 266.7.
    const float slot = (width - Gap * static_cast<float>(columns - 1)) / static_cast<float>(columns);
    std::vector<Ref<UiButton>> buttons;
    for (const LanguageInfo& language : languages) {
        // The number of buttons made so far is the index of the next one: with three columns, the
        // fourth button gets column 0 and row 1.
        const auto column = static_cast<float>(buttons.size() % columns);
        const auto row = static_cast<float>(buttons.size() / columns);
        UiButton& button = Ui::CreateButton(
            "Lang_" + language.Code, page, {{}, UiArt::White, UiIcon::Globe},
            Ui::At(Ui::Top, {(Gap + slot) * column + (slot - width) / 2, y - Pitch * row}, {slot, Height}));
        button.SetLabel(language.NativeName);
        button.Clicked = [code = language.Code] { Choose(code); };
        buttons.emplace_back(button);
    }
    // Captures a copy of the vector, because the event calls this after Build has returned.
    const auto refresh = [buttons] { Highlight(buttons); };
    // The early return for an empty list guarantees that there is a first button.
    Loc::LanguageChanged.Add(buttons.front().Get(), refresh);
    refresh();
    // Rounds up, so that a partly filled row counts: 7 languages in 3 columns make 9 / 3 = 3 rows,
    // and the result is y - 116 - 52.
    const auto rows = static_cast<float>((languages.size() + columns - 1) / columns);
    return y - Pitch * (rows - 1) - Height;
}
