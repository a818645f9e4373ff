/*
 * Checks how the online part is set up and started, and how the data of other players is made and
 * read. CommandLine::Set has to come before ApplyCommandLine, which turns the options into
 * settings of OnlineServices and ApiClient. The remaining tests cover the fallback to simulated
 * players, the names, looks and scores of those players, and looks with missing or unknown values.
 */
#include "game/online/OnlineServices.h"

#include "engine/base/CommandLine.h"
#include "engine/base/Random.h"
#include "game/backend/Backend.h"
#include "game/backend/BackendOptions.h"
#include "game/backend/FlatJson.h"
#include "game/online/PretendedPlayers.h"
#include "game/online/PublicLook.h"
#include "tests/game/backend/FakeApi.h"

#include <gtest/gtest.h>

TEST(OnlineServices, OptionsChooseTheServerOrSimulatedPlayers) {
    struct Case {
        std::vector<std::string> Arguments;
        bool ForceOffline, SimulateWorld;
        float Speed;
        std::string Address;
    };
    // -noapi wins over an address, and the slash at the end of an address is cut off. Both shot
    // options raise the speed to 8 as -fastmock does, but -norbleshot also goes offline, while
    // -modeshots keeps the server.
    const Case cases[] = {
        {{}, false, false, 1, ""},
        {{"-api", "http://10.0.0.1:8080/"}, false, false, 1, "http://10.0.0.1:8080"},
        {{"-api", "http://10.0.0.1", "-noapi"}, false, false, 1, ""},
        {{"-offline", "-mocklinks"}, true, true, 1, ""},
        {{"-mockworld", "-fastmock"}, false, true, 8, ""},
        {{"-norbleshot", "x.png"}, true, true, 8, ""},
        {{"-modeshots", "x", "-api", "http://10.0.0.1"}, false, false, 8, "http://10.0.0.1"},
    };
    for (const Case& one : cases) {
        const GameFolder game;
        std::vector<std::string> arguments{"quorbel"};
        arguments.insert(arguments.end(), one.Arguments.begin(), one.Arguments.end());
        CommandLine::Set(arguments);
        OnlineServices::ApplyCommandLine();
        SCOPED_TRACE(testing::PrintToString(one.Arguments));
        EXPECT_EQ(OnlineServices::ForceOffline, one.ForceOffline);
        EXPECT_EQ(OnlineServices::SimulateWorld, one.SimulateWorld);
        EXPECT_EQ(OnlineServices::MockSpeed, one.Speed);
        EXPECT_EQ(ApiClient::Enabled() ? ApiClient::BaseUrl() : "", one.Address);
    }
}

TEST(OnlineServices, StartOnceWithAllModesOfTheGame) {
    FakeApi api; // has no answers, so the game goes offline
    OnlineServices::SimulateWorld = true;
    api.Get(OnlineServices::StartAsync());
    EXPECT_EQ(Backend::ProviderName(), "Mock (world)");
    EXPECT_EQ(api.Count("GET /api/auth/providers"), 1);
    api.Get(OnlineServices::StartAsync());
    // The count stays at 1, so a second start ends without asking the server again.
    EXPECT_EQ(api.Count("GET /api/auth/providers"), 1);
    const std::vector<std::string>& modes = Backend::Options()->MockLobbyModes;
    EXPECT_TRUE(std::ranges::count(modes, "sumo"));
    EXPECT_FALSE(std::ranges::count(modes, "tournament"));
}

TEST(PretendedPlayers, LookAndScoreLikeRealPlayers) {
    const GameFolder game("key,en\nbot.fistik,Pistachio\n");
    // The fixed seed gives the same scatter in each run, so the limits below cannot fail by
    // chance.
    SeededRandom random(7);
    const TextMap look = FlatJson::Read(PretendedPlayers::Look(random));
    EXPECT_TRUE(look.Has("style") && look.Has("color") && look.Has("level"));
    for (int index = 0; index < 50; ++index) {
        // Scores fall by a constant factor per place: the weekly ones start near 46 and are at
        // about 27 for index 10. The tolerance leaves room for the random part.
        EXPECT_NEAR(PretendedPlayers::Score("solo_weekly", index, random), 46 * std::exp(-0.052 * index), 1.4);
        EXPECT_NEAR(PretendedPlayers::Score("solo_total", index, random), 1480 * std::exp(-0.034 * index), 1.4);
    }
    // What follows m_bot_ is the key of the bot's name, here bot.fistik, which the table above
    // translates. Ids without this start have no bot name, and unknown bots have no look.
    EXPECT_EQ(PretendedPlayers::BotName("m_bot_bot.fistik"), "=Pistachio");
    EXPECT_EQ(FlatJson::Read(PretendedPlayers::BotLook("m_bot_bot.fistik")).Get("level"), "3");
    EXPECT_EQ(PretendedPlayers::BotName("u_1234"), "");
    EXPECT_EQ(PretendedPlayers::BotLook("m_bot_nobody"), "");
}

TEST(PublicLook, ReadsTheDataOfOtherVersions) {
    const GameFolder game;
    const PublicLook empty = PublicLook::Read({});
    EXPECT_EQ(empty.Style, "jelly");
    EXPECT_EQ(empty.Level, 1);
    const PublicLook odd =
        PublicLook::Read({{"style", "plasma"}, {"color", "red"}, {"level", "abc"}, {"hat", "crown"}});
    // An unknown style falls back to jelly, but color and hat are taken over as they are. A level
    // that is no number gives 0, unlike a missing one, which gives 1.
    EXPECT_EQ(odd.Style, "jelly");
    EXPECT_EQ(odd.Color, "red");
    EXPECT_EQ(odd.Level, 0);
    EXPECT_EQ(odd.Outfit.Hat, "crown");
}
