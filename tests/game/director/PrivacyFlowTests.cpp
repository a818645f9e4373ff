#include "game/director/PrivacyFlow.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/RectTransform.h"
#include "game/director/launch/BootScreen.h"
#include "game/menu/MainMenu.h"
#include "game/online/OnlineServices.h"
#include "game/online/Privacy.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/social/account/NamePickerPanel.h"
#include "game/social/account/PrivacyConsentPopup.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>

namespace {
// A new player's first minutes, with nothing passed over.
struct FirstMinutes : testing::Test {
    explicit FirstMinutes(std::vector<std::string> options = {"-offline", "-mockworld", "-fastmock"})
        : game(std::move(options), RunningGame::Beginning::Launch) {}

    void EnterMenu() {
        ASSERT_TRUE(game.RunUntil([] { return RunningGame::Launch()->NamePicker() != nullptr; }));
        game.Screen.Frame(60);
        Tap(RunningGame::Launch()->NamePicker()->Object(), "Confirm");
        ASSERT_TRUE(game.RunUntil([&] { return game.Director().InMenu() && !RunningGame::Launch(); }));
    }
    void Tap(SceneObject& within, std::string_view name) {
        SceneObject* object = within.FindDeep(name);
        ASSERT_TRUE(object) << name;
        game.Screen.Tap(object->Get<RectTransform>()->ScreenRect().Center());
        game.Screen.Frame(40);
    }
    void Tap(std::string_view name) { Tap(UiPopups::Top()->Object(), name); }
    bool Shows(std::string_view popup) {
        const bool comes =
            game.RunUntil([&] { return UiPopups::AnyOpen() && UiPopups::Top()->Object().Name() == popup; });
        game.Screen.Frame(40);
        return comes;
    }
    void AskForDeletion() {
        SettingsPopup::Open();
        SettingsPopup::Tabs()->Select(SettingsPopup::PrivacyTab, true);
        game.Screen.Frame(40);
        Tap("Delete");
        Tap("Button1");
    }

    RunningGame game;
};

TEST_F(FirstMinutes, EndWithAQuestionThatWantsAnAnswer) {
    EnterMenu();
    game.Screen.Frame(60);
    EXPECT_FALSE(UiPopups::AnyOpen()) << "first one looks around";
    ASSERT_TRUE(Shows("Consent"));
    game.Screen.Tap(Vec2(5, 5));
    EXPECT_FALSE(UiPopups::CloseTop());
    EXPECT_FALSE(Privacy::ConsentAsked());
    Tap("Button1");
    EXPECT_TRUE(Privacy::ConsentAsked());
    EXPECT_TRUE(Privacy::AnalyticsConsent() && Privacy::DiagnosticsConsent() && Privacy::PersonalizedAds());
    EXPECT_FALSE(PrivacyConsentPopup::IsOpen());
}

TEST_F(FirstMinutes, CanBeHadAgain) {
    EnterMenu();
    ASSERT_TRUE(Shows("Consent"));
    UiPopups::CloseAll(); // whoever gives no answer said no
    game.Screen.Frame(40);
    EXPECT_TRUE(Privacy::ConsentAsked());
    EXPECT_FALSE(Privacy::AnalyticsConsent());

    const std::string profile = GuestAccount::Current()->Id, account = OnlineServices::PlayerId();
    GuestAccount::Current()->Xp = 900;
    AskForDeletion();
    ASSERT_TRUE(Shows("Rename"));
    EXPECT_NE(GuestAccount::Current()->Id, profile);
    EXPECT_EQ(GuestAccount::Current()->Xp, 0);
    EXPECT_TRUE(game.RunUntil([&] { return !OnlineServices::PlayerId().empty(); }));
    EXPECT_NE(OnlineServices::PlayerId(), account);
    Tap("Button0");
    EXPECT_TRUE(Shows("Consent")) << "for the new player too";
}

TEST_F(FirstMinutes, TakeTheMatchAlongWhenTheyAreForgotten) {
    EnterMenu();
    ASSERT_TRUE(Shows("Consent"));
    Tap("Button0");
    game.Director().Matches().StartMatch(ModeCatalog::Modes().front());
    ASSERT_TRUE(game.RunUntil([&] { return game.Director().CurrentFlow() == GameBootstrap::Flow::Match; }));
    game.Screen.Frame(90); // until the wipe is gone
    AskForDeletion();
    ASSERT_TRUE(Shows("Rename"));
    EXPECT_TRUE(game.Director().InMenu());
}

struct MinutesAlone : FirstMinutes {
    MinutesAlone() : FirstMinutes({"-offline"}) {}
};

TEST_F(MinutesAlone, KeepWhatTheServerCanNotForget) {
    EnterMenu();
    ASSERT_TRUE(Shows("Consent"));
    Tap("Button0");
    const std::string profile = GuestAccount::Current()->Id;
    AskForDeletion();
    for (int attempt = 0; attempt < 2; ++attempt) {
        ASSERT_TRUE(Shows("Confirm")) << "it can be tried again";
        EXPECT_EQ(GuestAccount::Current()->Id, profile);
        Tap("Button1");
    }
}
} // namespace
