#pragma once

#include "engine/base/Task.h"
#include "game/backend/IAuthService.h"
#include "game/backend/TextMap.h"
#include "game/backend/rest/ApiClient.h"

#include <optional>
#include <string>
#include <string_view>

struct PlayerProfile;

// Plays through everything that needs the game's server, as a player would, while raw requests play a second device, a
// friend and a game server. It leaves a report, pictures and an exit code.
//     ./play -norbleshot checks/a.png -norbleshotapi -api http://127.0.0.1:8080 -servertoken secret
class BackendSelfTest {
public:
    static Task<> Run(std::string path);

private:
    // An account as the server tells it, without the game's session.
    struct RawPlayer {
        std::string Id, Access, Refresh, Code;
    };

    explicit BackendSelfTest(std::string folder);
    Task<> RunChecks();

    // StartChecks.cpp
    Task<bool> CheckStart();
    Task<> CheckLatency();
    // SaveChecks.cpp
    Task<> CheckSaving();
    Task<> CheckConflicts();
    // FriendChecks.cpp
    Task<> CheckFriends();
    Task<> CheckBlocks();
    // BoardChecks.cpp
    Task<> CheckBoards();
    // RoomChecks.cpp
    Task<> CheckRooms();
    Task<bool> UntilMatch(float seconds);
    Task<> CheckMatchOnServer();
    Task<> CheckMatchAlone();
    // AccountChecks.cpp
    Task<> CheckLinking();
    Task<> CheckSignIn();
    Task<> CheckSignOut();
    Task<> CheckTokens();
    Task<> CheckDeletion();
    Task<> PictureOfAccount(std::string name);

    void Check(bool ok, std::string_view what);
    std::string Finish(); // the last line of the report
    Task<> Picture(std::string name);
    static Task<bool> SendPings();

    // Past the game's own services.
    static Task<ApiResult> Ask(std::string verb, std::string path, std::optional<JsonValue> body = {},
                               std::string bearer = {}, TextMap headers = {});
    static RawPlayer PlayerIn(const ApiResult& result);
    static Task<ApiResult> Store(const PlayerProfile& profile, std::string device, std::int64_t version,
                                 std::string bearer);
    static const AccountInfo& Me();
    static std::string MyToken();
    static std::string RandomHex(int bytes);
    static std::string NewPassword(std::string_view word);

    const std::string folder;
    const std::string serverToken;
    const bool onLiveServer;                 // a game server that runs takes the room's match: -apiroomserver
    const std::string suffix = RandomHex(3); // makes this run's names its own
    const std::string username = "e2e-" + suffix, password = NewPassword("jelly");
    const std::string otherUsername = "e2c-" + suffix, otherPassword = NewPassword("mint");

    int checks = 0, failures = 0;
    std::string report;

    std::string deviceAccount;
    int deviceXp = 0;
    std::int64_t saved = 0; // the first save's version
    RawPlayer friendly, other;
    std::string roomCode, roomId; // the friend's view of it
};
