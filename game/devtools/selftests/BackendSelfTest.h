#pragma once

#include "engine/base/Task.h"
#include "game/backend/IAuthService.h"
#include "game/backend/TextMap.h"
#include "game/backend/rest/ApiClient.h"

#include <optional>
#include <string>
#include <string_view>

struct PlayerProfile;

// Tests everything that needs the game's server. The game acts as the player; raw HTTP requests play a second device, a
// friend and a game server. Writes a report and screenshots, and sets the exit code.
//     ./play -norbleshot checks/a.png -norbleshotapi -api http://127.0.0.1:8080 -servertoken secret
class BackendSelfTest {
public:
    static Task<> Run(std::string path);

private:
    // An account that is used only through raw requests, with its tokens.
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
    std::string Finish(); // returns the last line of the report
    Task<> Picture(std::string name);
    static Task<bool> SendPings();

    // Sends a raw request, bypassing the game's own services.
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
    const bool onLiveServer;                 // -apiroomserver: a real game server is running and takes the room's match
    const std::string suffix = RandomHex(3); // keeps the names of test runs apart
    const std::string username = "e2e-" + suffix, password = NewPassword("jelly");
    const std::string otherUsername = "e2c-" + suffix, otherPassword = NewPassword("mint");

    int checks = 0, failures = 0;
    std::string report;

    std::string deviceAccount;
    int deviceXp = 0;
    std::int64_t saved = 0; // version of the first cloud save
    RawPlayer friendly, other;
    std::string roomCode, roomId; // the room that the friend has joined
};
