/*
 * Adds one button per graphics quality and highlights the setting in use. A press stores the
 * option in Performance and then restyles the row, which also happens when Performance reports a
 * change from elsewhere. Buttons are matched to Options by index.
 */
#include "game/social/settings/QualityPicker.h"

#include "game/diagnostics/Performance.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"

#include <fmt/format.h>
#include <vector>

namespace {
constexpr float Gap = 16, RowHeight = 64; // layout units

// The comparison uses the chosen setting, not the quality that results from it, so "auto" stays
// highlighted whichever quality it leads to.
void Highlight(const std::vector<Ref<UiButton>>& buttons) {
    for (std::size_t index = 0; index < buttons.size(); ++index) {
        UiButton& button = *buttons[index];
        const bool isChosen = QualityPicker::Options[index] == Performance::Setting();
        button.SetStyle(isChosen ? UiArt::Jade : UiArt::White, button.Root().Size().y / 2);
        button.SetIcon(isChosen ? UiIcon::Check : UiIcon::None);
        if (isChosen) button.Pop(4);
    }
}
} // namespace

float QualityPicker::Build(RectTransform& page, float y, float width) {
    constexpr auto Count = static_cast<float>(Options.size());
    const float slot = (width - Gap * (Count - 1)) / Count;
    std::vector<Ref<UiButton>> buttons;
    for (const std::string_view option : Options) {
        // Measured from the page's centre to the button's centre. With a width of 832, a button
        // gets (832 - 48) / 4 = 196, and x becomes -318, -106, 106 and 318.
        const float x = (Gap + slot) * static_cast<float>(buttons.size()) + (slot - width) / 2;
        buttons.emplace_back(Ui::CreateButton(fmt::format("Quality_{}", option), page,
                                              {fmt::format("settings.quality.{}", option), UiArt::White, UiIcon::Check},
                                              Ui::At(Ui::Top, {x, y}, {slot, 52})));
    }
    const auto refresh = [buttons] { Highlight(buttons); };
    for (std::size_t index = 0; index < buttons.size(); ++index)
        buttons[index]->Clicked = [option = Options[index], refresh] {
            // Pressing the current option again changes nothing and doesn't replay the animation.
            if (Performance::Setting() == option) return;
            Performance::SetSetting(option);
            refresh(); // needed because Performance::Changed isn't raised if the resulting quality is the same
        };
    Performance::Changed.Add(buttons.front().Get(), refresh);
    refresh();
    // The buttons are 52 high, so 12 units remain free above whatever follows.
    return y - RowHeight;
}
