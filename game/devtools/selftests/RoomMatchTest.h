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

// Two games with an account each meet in a room and play on a game server. One invites and starts, the other accepts;
// each judges for itself, deletes its account and ends the program: 0 when all went well, else 4.
//     ./play -roomtest host -roomtestdir /tmp/friends -api http://127.0.0.1:8080
//     ./play -roomtest guest -roomtestdir /tmp/friends -api http://127.0.0.1:8080
// More of it: -roomtestgames 3 -roomtestmodes sumo,race,soccer, and -roomtestforfeit: the guest leaves the first game.
class RoomMatchTest {
public:
    static bool IsWanted();                           // -roomtest
    static std::string ProfileSlot();                 // a run deletes its profile: it is not the player's own
    static std::vector<std::string> Modes(int games); // that are played, one after the other
    static int Games();

    static Task<> RoomTestRoutine(GameBootstrap& director);

private:
    explicit RoomMatchTest(GameBootstrap& director);

    // Nothing when all went well, else what did not.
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
    void Fail(std::string why); // the first counts; the game is played to its end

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
    std::string prefix; // of what is told about this game
    std::string me;     // the account
    std::optional<std::string> failure;
};
