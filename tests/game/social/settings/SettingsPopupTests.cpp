/*
 * Opens the settings popup on a test stage, works its controls and compares what the widgets show
 * with the values that the settings, performance, privacy and language modules report. The fixture
 * opens the popup and lets frames pass before each test body. Its helpers look widgets up by
 * object name at every call, so a test reads the current state and not a remembered one.
 */
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/art/UiArt.h"

#include "engine/app/Browser.h"
#include "engine/ui/Label.h"
#include "game/diagnostics/Performance.h"
#include "game/online/Privacy.h"
#include "game/player/GameSettings.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToggle.h"
#include "tests/game/social/AccountStage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {
struct Settings : testing::Test {
    Settings() {
        SettingsPopup::Open();
        stage.Run(0.6f);
    }
    void Show(int tab) {
        SettingsPopup::Tabs()->Select(tab);
        stage.Run(0.5f);
    }
    static std::string Text(std::string_view name) { return AccountStage::Find(name).Get<Label>()->Text(); }
    static UiToggle& Switch(std::string_view row) { return *AccountStage::Find(row).Find("Toggle")->Get<UiToggle>(); }

    // Built before the constructor body runs, so the stage already stands when the popup opens on
    // it.
    AccountStage stage{AccountStage::Place::Alone};
};

TEST_F(Settings, EverySwitchIsStored) {
    const struct {
        int Tab;
        const char* Row;
        bool (*Stored)();
    } switches[] = {{1, "Music", &GameSettings::Music},
                    {1, "Sfx", &GameSettings::SoundEffects},
                    {1, "Haptics", &GameSettings::Haptics},
                    {2, "Battery", &Performance::BatterySaver},
                    {3, "Analytics", &Privacy::AnalyticsConsent},
                    {3, "Diagnostics", &Privacy::DiagnosticsConsent},
                    {3, "PersonalizedAds", &Privacy::PersonalizedAds}};
    for (const auto& [tab, row, stored] : switches) {
        SCOPED_TRACE(row);
        Show(tab);
        // Read first instead of assuming a default, so the check holds whichever way a switch
        // starts: a stored true has to be false after one tap, in the module and on the widget.
        const bool before = stored();
        EXPECT_EQ(Switch(row).Value(), before);
        stage.Tap(Switch(row).Object());
        EXPECT_EQ(stored(), !before);
        EXPECT_EQ(Switch(row).Value(), !before);
    }
}

TEST_F(Settings, ShowChangesMadeElsewhere) {
    GuestAccount::Rename("Deniz");
    EXPECT_EQ(Text("Name"), "Deniz");
    // One answer sets all three consents. Their switches have to follow without a tap and without
    // a change of tab.
    Privacy::Answer(true);
    for (const char* row : {"Analytics", "Diagnostics", "PersonalizedAds"}) EXPECT_TRUE(Switch(row).Value()) << row;

    SettingsPopup::Open().Close();
    // These frames give the popup time to close. The calls after it have no expectations, so the
    // test can only fail there if a listener that stayed behind crashes or reports an error.
    stage.Run(0.5f);
    GuestAccount::Rename("Mavi"); // the popup is closed and must not react
    Privacy::Answer(false);
    Performance::SetSetting("low");
    Loc::SetLanguage("de", false);
}

TEST_F(Settings, HighlightTheChosenOptions) {
    const auto isChosen = [](std::string_view name) {
        return AccountStage::Find(name).Get<UiButton>()->Style() == UiArt::Jade;
    };
    stage.Touch("Lang_ko");
    EXPECT_TRUE(isChosen("Lang_ko") && !isChosen("Lang_en"));
    // Loc::Get is asked after the switch, so the title has to be translated while the popup stays
    // open.
    EXPECT_EQ(Text("Title"), Loc::Get("settings.title"));
    EXPECT_THAT(Toasts(), testing::ElementsAre(Loc::Format("toast.language", {std::string("한국어")})));
    stage.Touch("Lang_ko");
    EXPECT_EQ(Toasts().size(), 1u) << "it is spoken already";
    std::vector<float> sizes;
    for (const LanguageInfo& language : Loc::Languages())
        sizes.push_back(AccountStage::Find("Lang_" + language.Code).Get<UiButton>()->Label->ShownSize());
    // Compares every label with the first one, so the language names must share one text size
    // however long they are.
    EXPECT_THAT(sizes, testing::Each(testing::FloatNear(sizes.front(), 0.01f)));

    Show(2);
    EXPECT_TRUE(isChosen("Quality_auto"));
    stage.Touch("Quality_high"); // the quality that was already detected automatically
    // Choosing a quality by hand moves the highlight even if the detected quality is the same.
    EXPECT_TRUE(isChosen("Quality_high") && !isChosen("Quality_auto"));
}

TEST_F(Settings, AskBeforeDeletingData) {
    int wipes = 0;
    SettingsPopup::WipeRequested = [&] { ++wipes; };
    Show(SettingsPopup::PrivacyTab);
    stage.Touch("Delete");
    stage.Touch("Button0");
    // Button0 declines, so the counter stays at 0. Delete then has to ask again before Button1
    // confirms and raises it to 1.
    EXPECT_EQ(wipes, 0);
    stage.Touch("Delete");
    stage.Touch("Button1");
    EXPECT_EQ(wipes, 1);
}
} // namespace
