/*
 * Sets a command line, reads a ServerConfig from it and checks the values that result. Read
 * replaces the command line of the whole process, so one call does not see the options of another,
 * and Rotation reduces the chosen modes to their ids.
 */
#include "game/server/ServerConfig.h"

#include "engine/base/CommandLine.h"
#include "game/player/ModeCatalog.h"
#include "tests/game/GameFolder.h"

#include <cstdlib>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace {
struct ServerConfigTest : testing::Test {
    GameFolder folder;

    static ServerConfig Read(std::vector<std::string> options) {
        // The program's name and `-server` come first, as in a real start.
        options.insert(options.begin(), {"quorbel", "-server"});
        CommandLine::Set(std::move(options));
        return ServerConfig::ReadServerConfig();
    }
    static std::vector<std::string> Rotation(std::vector<std::string> options) {
        std::vector<std::string> ids;
        for (const ModeDef* mode : Read(std::move(options)).Rotation) ids.push_back(mode->Id);
        return ids;
    }
};

// A number out of range moves to the nearest limit, so 20 players become 8 and 1 becomes 2. Text
// that is no number gives the default, and so does `nan`, which no comparison could limit. The
// smallest number of players also gives way to the largest: 5 with a maximum of 4 becomes 4.
TEST_F(ServerConfigTest, KeepsOptionsWithinTheirLimits) {
    EXPECT_EQ(Read({"-maxplayers", "20"}).MaxPlayers, 8);
    EXPECT_EQ(Read({"-maxplayers", "1"}).MaxPlayers, 2);
    EXPECT_EQ(Read({"-maxplayers", "many"}).MaxPlayers, 8);
    EXPECT_EQ(Read({"-minplayers", "5", "-maxplayers", "4"}).MinPlayers, 4);
    EXPECT_EQ(Read({"-lobbyseconds", "1"}).LobbySeconds, 3);
    EXPECT_EQ(Read({"-lobbyseconds", "7.5"}).LobbySeconds, 7.5f);
    EXPECT_EQ(Read({"-lobbyseconds", "nan"}).LobbySeconds, 20);
    // A bad port is not limited but replaced by the default.
    for (const char* port : {"70000", "0", "-1", "none"}) EXPECT_EQ(Read({"-port", port}).Port, 7777) << port;
    EXPECT_EQ(Read({"-port", "9000"}).Port, 9000);
    // Zero is valid here, unlike for the game's port.
    EXPECT_EQ(Read({"-statusport", "0"}).StatusPort, 0);
}

// Spaces are trimmed and repeated modes are kept, so a mode can take two turns. Unknown, empty and
// unsuitable names are dropped.
TEST_F(ServerConfigTest, RotatesOnlyModesForSeveralPlayers) {
    EXPECT_THAT(Rotation({"-servermodes", "sumo, sumo,playground,nosuch,tournament,,race"}),
                ElementsAre("sumo", "sumo", "race"));
    const std::vector<std::string> whole = Rotation({});
    EXPECT_EQ(whole.size(), 7u);
    // If no usable mode is left, the full rotation applies, so the server is not left without one.
    EXPECT_EQ(Rotation({"-servermodes", "playground"}), whole);
}

TEST_F(ServerConfigTest, ReadsItsTokenFromTheEnvironment) {
    setenv(ServerConfig::TokenVariable, "quiet", 1);
    EXPECT_EQ(Read({}).Token, "quiet");
    // The option wins over the environment, which is still set here. Environment variables belong
    // to the process, so it is removed afterwards.
    EXPECT_EQ(Read({"-servertoken", "said"}).Token, "said");
    unsetenv(ServerConfig::TokenVariable);
    EXPECT_EQ(Read({}).Token, "");
}
} // namespace
