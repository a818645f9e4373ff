#include "game/social/settings/SettingsPopup.h"

#include "engine/base/Statics.h"
#include "game/social/TallPopup.h"
#include "game/social/settings/SettingsPages.h"
#include "game/ui/Ui.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"

namespace {
Ref<UiPopup> open;
Ref<UiTabs> tabs;
const Statics::Entry reset{&SettingsPopup::ResetStatics};

constexpr struct {
    const char* Key;
    UiIcon Icon;
    RectTransform& (*Build)(RectTransform& body);
} Pages[] = {{"settings.tab.general", UiIcon::Gear, &SettingsPages::BuildGeneral},
             {"settings.tab.audio", UiIcon::Speaker, &SettingsPages::BuildAudio},
             {"settings.tab.graphics", UiIcon::Bolt, &SettingsPages::BuildGraphics},
             {"settings.tab.privacy", UiIcon::Lock, &SettingsPages::BuildPrivacy},
             {"settings.tab.about", UiIcon::Info, &SettingsPages::BuildAbout}};
} // namespace

std::function<void()> SettingsPopup::WipeRequested;

UiPopup& SettingsPopup::Open() {
    if (IsOpen()) return *open;
    open = UiPopup::Open("Settings", "settings.title", UiArt::CardStyle, {900, TallPopup::Height}, 92);
    open->Card().SetPosition({0, TallPopup::Rise});
    std::vector<UiTabs::Entry> entries;
    for (const auto& page : Pages) entries.push_back({page.Key, page.Icon});
    tabs = UiTabs::Create("Tabs", open->Body(), entries, Ui::At(Ui::Top, {0, 2}, {832, 66}));
    int index = 0;
    for (const auto& page : Pages) tabs->SetPage(index++, page.Build(open->Body()));
    open->AddFooterButtons({{"common.ok", UiArt::Green, {}, true, UiIcon::Check}});
    return *open;
}

bool SettingsPopup::IsOpen() { return open && !open->IsClosing(); }
UiTabs* SettingsPopup::Tabs() { return tabs.Get(); }

void SettingsPopup::ResetStatics() {
    open = nullptr;
    tabs = nullptr;
    WipeRequested = nullptr;
}
