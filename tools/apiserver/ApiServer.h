#pragma once

#include "engine/store/Json.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum class ApiTrouble {
    Late,        // the delay is all
    Status,      // another one
    Silence,     // no answer at all
    Cut,         // the connection, in place of the answer
    CutAmid,     // the connection, amid the answer
    WebPage,     // with status 200, as a hotel's network answers
    BrokenJson,  // with status 200, like the next two
    EndlessJson, // it never ends
    DeepJson,
};

// Something that goes wrong with the next answers.
//     server.Fail({.Where = "PUT /api/save", .Kind = ApiTrouble::Silence});
struct ApiFault {
    std::string Where = "*"; // "*" stands for any text; a path alone means every verb
    ApiTrouble Kind = ApiTrouble::Status;
    int Status = 503;
    double Delay = 0;  // seconds before any of this
    int Count = 1;     // so many answers; 0: all until Heal()
    bool Acts = false; // what was asked is done all the same, as it always is when the answer is late or cut amid
};

// What the server received.
struct ApiRequest {
    std::string Verb, Path, Body;
    std::map<std::string, std::string> Headers; // names in lower case
};

struct ApiAnswer {
    int Status = 0;
    JsonValue Body;

    bool Ok() const { return Status < 400; }
    const JsonValue& operator[](std::string_view key) const { return Body[key]; }
    std::string Reason() const { return Body["reason"].Text(); }
};

struct ApiServerSettings {
    int Port = 0;            // 0 takes a free one
    std::string ServerToken; // of game servers; without it none may call
    std::string AdminToken;
    int TokenSeconds = 900; // an access token's life
};

// The game's server for tests and for playing on one machine: accounts, saves, friends, rooms, boards and game
// servers, all in memory. It listens on this machine alone and can be made to fail on demand.
class ApiServer {
public:
    explicit ApiServer(ApiServerSettings settings = {}); // throws when the port is taken
    ~ApiServer();
    std::string Address() const; // "http://127.0.0.1:41234"

    void Fail(ApiFault fault);
    void Heal(); // no more faults; who waits in silence goes on waiting
    std::vector<ApiRequest> Received(std::string_view where = "*") const;

    // The same as a request over the net, at once and never hit by faults: another player's, or a game server's.
    ApiAnswer Ask(std::string_view verb, std::string_view path, JsonValue body = {}, std::string_view bearer = {},
                  std::string_view ifMatch = {});

    void PassTime(double seconds);                         // for tokens, invites, presence and game servers
    void Configure(std::string_view key, JsonValue value); // what /api/config hands out

private:
    class Core;
    std::unique_ptr<Core> core;
};
