#include "game/online/rooms/Matchmaker.h"

#include "game/player/ModeCatalog.h"
#include "tests/game/online/rooms/WaitingServer.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <gtest/gtest.h>

namespace {
struct ServerSearch : testing::Test {
    bool Until(const std::function<bool()>& condition) {
        for (int frame = 0; !condition(); ++frame) {
            if (frame > 1200) return false;
            stage.Frame();
        }
        return true;
    }
    bool Reaches(MatchmakingState state) {
        return Until([=] { return Matchmaker::State() == state; });
    }
    void Wait() {
        Matchmaker::ConfigureDedicated(" " + server.Address() + " ", false);
        Matchmaker::Begin(ModeCatalog::Selected());
        ASSERT_TRUE(Reaches(MatchmakingState::Waiting));
    }

    ScreenPlayer stage;
    WaitingServer server;
};
} // namespace

TEST_F(ServerSearch, WaitsWithOthersUntilTheServerBegins) {
    NetSession::JoinMatch = "m_over"; // of a room that could not be joined
    Wait();
    EXPECT_EQ(server.Joined.Match, "");
    EXPECT_EQ(server.Joined.Player.Name, "Wobbles");
    server.Seat({.ClientId = 41, .PlayerId = "p1", .Name = "Pudding"});
    server.Seat({.ClientId = 42});
    ASSERT_TRUE(Until([] { return Matchmaker::Seats().size() == 3; }));
    EXPECT_TRUE(Matchmaker::Seats().front().IsMe);
    EXPECT_TRUE(Matchmaker::Seats()[1].HasAccount());
    EXPECT_EQ(Matchmaker::Seats()[2].Name, "Norble");
    EXPECT_FALSE(Matchmaker::Seats()[2].HasAccount());

    // What counts, and what the player reads of it.
    const struct {
        ServerLobby Told;
        float Countdown;
        const char* Status;
    } cases[] = {{{"countdown", 2.1f, 3, 8}, 2.1f, "Starting in 3"},
                 {{"countdown", -0.2f, 3, 8}, 0, "Starting in 0"},
                 {{"playing", 5, 3, 8}, -1, "They're finishing a match"},
                 {{"lobby", 5, 3, 1}, -1, "Everybody is here"}, // two seats at least
                 {{"lobby", 5, 3, 255}, -1, "Waiting for more players"}};
    for (const auto& [told, countdown, status] : cases) {
        server.Tell(told);
        EXPECT_TRUE(Until([wanted = status] { return Matchmaker::StatusText() == wanted; })) << status;
        EXPECT_FLOAT_EQ(Matchmaker::Countdown(), countdown) << status;
    }
    server.Tell({.Phase = "starting", .Capacity = 8});
    EXPECT_TRUE(Reaches(MatchmakingState::Connecting));
    Matchmaker::AfterMatch();
    EXPECT_FALSE(NetSession::IsActive());
}

TEST_F(ServerSearch, FallsBackToBotsWhenTheServerGoes) {
    Wait();
    server.Close();
    EXPECT_TRUE(Reaches(MatchmakingState::Failed));
    EXPECT_FALSE(Matchmaker::UsesDedicated());
    EXPECT_EQ(Matchmaker::LastErrorKey(), "match.bots_note");
    Matchmaker::Begin(ModeCatalog::Selected()); // nobody is there any more
    Matchmaker::Cancel();
    stage.Run(12); // the answer that comes now changes nothing
    EXPECT_EQ(Matchmaker::State(), MatchmakingState::Idle);
}

TEST_F(ServerSearch, NeedsAServerThatMayBeAsked) {
    EXPECT_FALSE(Matchmaker::Available()); // nobody would name one
    Matchmaker::ConfigureDedicated("10.0.0.5", false);
    EXPECT_TRUE(Matchmaker::Available());
    Matchmaker::ConfigureDedicated("10.0.0.5", true);
    EXPECT_FALSE(Matchmaker::Available());
}
