/*
 * Lets two complete games meet at an API server that the test itself starts. Deniz plays in the
 * test's own process, while Momo plays in a second process of the same program, which knows its
 * role from environment variables. The pipe from Momo's output tells Deniz when to look for the
 * request, and Momo's exit code carries the result of his checks.
 */
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "game/director/launch/BootScreen.h"
#include "game/online/FriendRow.h"
#include "game/online/FriendsHub.h"
#include "game/online/OnlineServices.h"
#include "game/ui/text/Loc.h"
#include "tests/game/support/NewPlayer.h"
#include "tests/support/WaitFor.h"
#include "tools/apiserver/ApiServer.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
constexpr const char *ServerOption = "QUORBEL_TEST_SERVER", *CodeOption = "QUORBEL_TEST_CODE";
// Written by one process and awaited by the other, so both must use this same text.
constexpr const char* HasAsked = "Momo has asked";

// One of two players at the same server, each with a game and a device of his own.
class Companion {
public:
    // Returns when the game is online, its friends are loaded and the friends page is open, which
    // is where Sees looks for rows.
    Companion(const std::string& server, std::string_view name) : player({"-api", server, "-noconsent"}) {
        EXPECT_TRUE(Until([] { return RunningGame::Launch()->NamePicker() != nullptr; }));
        player.EnterMenu(name);
        EXPECT_TRUE(Until([] { return OnlineServices::IsOnline() && FriendsHub::Loaded(); }));
        player.Tap("Social");
    }
    bool Until(const std::function<bool()>& condition) {
        return WaitFor(condition, [this] { player.Game.Screen.Frame(); });
    }
    bool Sees(std::string_view name, std::string_view stateKey) {
        // Both the data and the row on the screen must agree. The order matters: the label is
        // looked up only once Row0 is known to exist.
        const bool comes = Until([&] {
            const auto& rows = FriendsHub::Rows();
            return rows.size() == 1 && rows[0].Name == name && player.Sees("Row0")
                   && NewPlayer::Find({"Row0", "State"}).Get<Label>()->Text() == Loc::Get(stateKey);
        });
        player.Game.Screen.Frame(40); // until the row has grown
        return comes;
    }

    NewPlayer player;
};

// The other player sits in a program of his own: this one, started once more.
void PlayMomo(const std::string& server, const std::string& code) {
    Companion momo(server, "Momo");
    momo.player.Type({"Code", "Field"}, code);
    momo.player.Tap({"Code", "Add"});
    std::puts(HasAsked);
    // Output to a pipe is buffered. Without the flush Deniz would wait for this text while Momo
    // waits to be accepted.
    std::fflush(stdout);
    EXPECT_TRUE(momo.Sees("Deniz", "friends.state.online"));
}

// Reads what the other program writes, up to this text or to its end.
std::string Read(FILE* output, std::optional<std::string_view> upTo = {}) {
    std::string told;
    // Reads single characters and checks the end before each one, so it never waits for output
    // beyond the text it was asked for.
    for (int letter = 0; !(upTo && told.ends_with(*upTo)) && (letter = std::fgetc(output)) != EOF;)
        told += static_cast<char>(letter);
    return told;
}
} // namespace

TEST(TwoGames, SeeEachOtherComeAndGo) {
    // Must come first. The second process runs this same test and would otherwise start a server
    // and a further process of its own.
    if (const char* code = std::getenv(CodeOption)) return PlayMomo(std::getenv(ServerOption), code);

    // A token lasts 86,400 seconds, so that moving the server's time on below doesn't sign Deniz
    // out.
    ApiServer server({.TokenSeconds = 24 * 3600});
    Companion deniz(server.Address(), "Deniz");
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    // The shell sets both variables for the new process alone, and the filter keeps it from
    // running other tests.
    FILE* momo = popen(fmt::format("{}={} {}={} '{}' --gtest_filter=TwoGames.*", ServerOption, server.Address(),
                                   CodeOption, FriendsHub::MyCode(), program)
                           .c_str(),
                       "r");
    ASSERT_TRUE(momo);
    std::string told = Read(momo, HasAsked); // however long it takes to start
    EXPECT_TRUE(deniz.Sees("Momo", "friends.state.incoming"));
    deniz.player.Tap({"Row0", "Accept"});
    EXPECT_TRUE(deniz.Sees("Momo", "friends.state.online"));
    // Reads until Momo's process closes its output, which happens when he has seen Deniz online
    // and ends.
    told += Read(momo);
    EXPECT_EQ(pclose(momo), 0) << told;
    // Nothing is heard from Momo any more. Moving the server's time on spares the test the real
    // wait until he counts as offline.
    server.PassTime(600);
    EXPECT_TRUE(deniz.Sees("Momo", "friends.state.offline"));
}
