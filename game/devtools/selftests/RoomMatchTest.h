#pragma once

#include "engine/base/Task.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class GameBootstrap;
class NorbleBody;
struct NetMatchSetup;

// An online test with two running games, each with its own account. They meet in a room and play on a game server. The
// host invites and starts, the guest accepts. Each checks its own side, deletes its account and quits with exit code 0
// on success, else 4.
//     ./play -roomtest host -roomtestdir /tmp/friends -api http://127.0.0.1:8080
//     ./play -roomtest guest -roomtestdir /tmp/friends -api http://127.0.0.1:8080
// Further options: -roomtestgames 3 -roomtestmodes sumo,race,soccer; -roomtestforfeit makes the guest leave the first
// game.
class RoomMatchTest {
public:
    static bool IsWanted();                           // -roomtest
    static std::string ProfileSlot();                 // a separate profile, because the test deletes it at the end
    static std::vector<std::string> Modes(int games); // the modes to play, in order
    static int Games();

    static Task<> RoomTestRoutine(GameBootstrap& director);

private:
    explicit RoomMatchTest(GameBootstrap& director);

    // Returns the reason of the failure, or none on success.
    Task<std::optional<std::string>> RoomTestAsync();
    Task<> Play();
    Task<> Need(std::function<bool()> condition, float seconds, std::function<std::string()> otherwise);

    Task<> Invite();
    Task<> Accept();
    Task<> MeetAgain();
    Task<> PlayMatch();
    void CheckMatch(const std::string& net);
    Task<> CleanUp();
    std::filesystem::path IdFile(std::string_view whose) const;

    static void RoomTestLog(std::string_view line);
    void LogGame(std::string_view line) const;
    void Fail(std::string why); // keeps the first reason; the current game goes on

    std::string RoomTestMatchLine() const;
    static std::string RoomTestMatchId(const NetMatchSetup* setup);
    std::string RoomTestStandings() const;
    std::string RoomTestName(const NorbleBody* body) const;
    std::string ModePlayed() const;
    static std::string SeatList();

    GameBootstrap& director;
    const bool isHost;
    const std::string role;
    const std::filesystem::path folder;
    const int games;
    const std::vector<std::string> modes;

    int game = 1;
    std::string prefix; // starts the log lines about the current game
    std::string me;     // this game's account id
    std::optional<std::string> failure;
};
