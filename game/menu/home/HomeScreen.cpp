#include "game/menu/home/HomeScreen.h"

#include "game/menu/MainMenu.h"
#include "game/player/ModeCatalog.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"

HomeScreen::HomeScreen(MainMenu& menu, RectTransform& layer, RectTransform&) : menu(menu), layer(layer) {
    Ui::CreateButton("Play", layer, {"menu.play", UiArt::Gold}, Ui::At(Ui::BottomRight, {-16, 14}, {400, 116}))
        .Clicked = [&menu] { menu.PressPlay(); };
    UiButton& mode = Ui::CreateButton("Mode", layer, {ModeCatalog::Selected().NameKey, UiArt::Navy},
                                      Ui::At(Ui::Bottom, {0, 14}, {600, 104}));
    mode.Clicked = [&mode] {
        const std::vector<ModeDef>& all = ModeCatalog::Modes();
        const auto next = static_cast<std::size_t>(&ModeCatalog::Selected() - all.data() + 1) % all.size();
        ModeCatalog::Select(all[next].Id);
        mode.SetLabelKey(all[next].NameKey);
    };
}

void HomeScreen::Enter(bool) {}
void HomeScreen::Tick(float) { layer->Object().SetActive(menu.IsHome()); }
