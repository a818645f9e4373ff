#pragma once

#include "engine/store/Json.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum class ApiTrouble {
    Late,        // a normal answer after the delay
    Status,      // an error with ApiFault::Status
    Silence,     // no answer at all
    Cut,         // closes the connection instead of answering
    CutAmid,     // closes the connection in the middle of the answer
    WebPage,     // HTML with status 200, like a hotel's login page
    BrokenJson,  // JSON that breaks off, with status 200 like the next two
    EndlessJson, // JSON that never ends
    DeepJson,    // JSON that is nested thousands of levels deep
};

// Makes the server fail on purpose: something that goes wrong with its next answers.
//     server.Fail({.Where = "PUT /api/save", .Kind = ApiTrouble::Silence});
struct ApiFault {
    std::string Where = "*"; // which requests; "*" matches any text, a path alone matches every verb
    ApiTrouble Kind = ApiTrouble::Status;
    int Status = 503;
    double Delay = 0;  // seconds to wait first
    int Count = 1;     // number of answers to spoil; 0: all until Heal()
    bool Acts = false; // still carries out the request before failing; Late and CutAmid always do
};

// A request that the server has received.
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
    int Port = 0;            // 0 picks a free port
    std::string ServerToken; // password of game servers; if empty, none may call
    std::string AdminToken;
    int TokenSeconds = 900; // how long an access token is valid
};

// The game's server for tests and for playing on one machine: accounts, saves, friends, rooms, leaderboards and game
// servers, all in memory. It accepts connections from this machine only and can be made to fail on demand.
class ApiServer {
public:
    explicit ApiServer(ApiServerSettings settings = {}); // throws when the port is taken
    ~ApiServer();
    std::string Address() const; // "http://127.0.0.1:41234"

    void Fail(ApiFault fault);
    void Heal(); // ends all faults; requests that already wait for an answer keep waiting
    std::vector<ApiRequest> Received(std::string_view where = "*") const;

    // Answers a request directly, without the network and without faults. Tests use it to play other players and game
    // servers.
    ApiAnswer Ask(std::string_view verb, std::string_view path, JsonValue body = {}, std::string_view bearer = {},
                  std::string_view ifMatch = {});

    void PassTime(double seconds); // moves the clock forward for everything that expires, such as tokens and invites
    void Configure(std::string_view key, JsonValue value); // sets a value that /api/config returns

private:
    class Core;
    std::unique_ptr<Core> core;
};
