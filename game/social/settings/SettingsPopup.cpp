/*
 * Keeps at most one settings popup in use and fills it from a table of tabs. Open builds every
 * page at once under the popup's body and hands each to the tab bar, whose handle is kept beside
 * the popup's own. Prepare is a separate task that loads icons and fonts, spread over several
 * frames. ResetStatics, registered through a static entry, drops both handles and the wipe
 * callback.
 */
#include "game/social/settings/SettingsPopup.h"

#include "engine/base/Statics.h"
#include "engine/text/TextLayout.h"
#include "game/social/TallPopup.h"
#include "game/social/settings/SettingsPages.h"
#include "game/ui/Ui.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"
#include "game/ui/art/UiIcons.h"

namespace {
// May still hold a popup that is closing, so ask IsOpen instead of testing this handle alone.
Ref<UiPopup> open;
Ref<UiTabs> tabs;
const Statics::Entry reset{&SettingsPopup::ResetStatics};

// The order gives the tab indices, and SettingsPopup::PrivacyTab relies on it: Privacy is the
// fourth row, index 3. Inserting a row above it means changing that constant too.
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

// Empty until assigned, and again after ResetStatics. Calling an empty std::function throws, so
// test it first.
std::function<void()> SettingsPopup::WipeRequested;

UiPopup& SettingsPopup::Open() {
    // A popup that is already closing is not reused: a new one is built and both handles move on
    // to it.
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

// Also loads the icons of the popups that open from the settings: account, reports and profile.
Task<> SettingsPopup::Prepare(const MainMenu&) {
    co_await UiKit::Prepare(KitShape::Pill, "Grey");
    co_await UiIcons::Prepare({UiIcon::Gear,     UiIcon::Speaker, UiIcon::Bolt,    UiIcon::Lock,   UiIcon::Info,
                               UiIcon::Close,    UiIcon::Check,   UiIcon::Globe,   UiIcon::Edit,   UiIcon::Cloud,
                               UiIcon::CloudOff, UiIcon::Music,   UiIcon::Vibrate, UiIcon::Clock,  UiIcon::Alert,
                               UiIcon::Play,     UiIcon::Link,    UiIcon::Key,     UiIcon::User,   UiIcon::Reroll,
                               UiIcon::Dice,     UiIcon::Crown,   UiIcon::Star,    UiIcon::Norble, UiIcon::Medal,
                               UiIcon::Copy});
    // A copy, because the list may change during the following frames.
    const std::vector<LanguageInfo> languages = Loc::Languages();
    // One language per frame, so that the work for all fonts does not land in a single one. The
    // measured size is dropped; only the loading that comes with it matters.
    for (const LanguageInfo& language : languages) {
        co_await NextFrame();
        TextLayout::Preferred(
            language.NativeName,
            {.Face = Font::Get(FontRole::Display), .RightToLeft = language.RightToLeft, .Language = language.Code});
    }
}

bool SettingsPopup::IsOpen() { return open && !open->IsClosing(); }
UiTabs* SettingsPopup::Tabs() { return tabs.Get(); }

void SettingsPopup::ResetStatics() {
    open = nullptr;
    tabs = nullptr;
    WipeRequested = nullptr;
}
