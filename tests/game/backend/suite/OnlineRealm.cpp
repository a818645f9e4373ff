/*
 * Plays the other players of a test against an ApiServer that the test owns. The provider under
 * test reaches this server through ApiClient, while the other players' requests go through Ask
 * with the token that NewPlayer got for them. FriendCode and Invitee remember the players they
 * make, and AnswerRequests and AnswerInvites act for them later, so the player under test must
 * send the request or invite in between. Frame follows real time; Pass moves the server's time and
 * the game's time ahead without waiting for it.
 */
#include "tests/game/backend/suite/OnlineRealm.h"

#include "engine/base/Crypto.h"
#include "engine/net/HttpClient.h"
#include "game/backend/FriendCodes.h"
#include "game/backend/rest/ApiBackend.h"
#include "game/backend/rest/ApiClient.h"

#include <chrono>
#include <fmt/format.h>
#include <thread>

namespace {
constexpr std::chrono::microseconds Breath{200}; // real time for the server's answers to arrive

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }
} // namespace

// Server is a member, so it already exists here. Its address must be set before Start makes a
// provider that sends requests.
OnlineRealm::OnlineRealm() : lastFrame(Now()) { ApiClient::Configure(Server.Address(), false); }
OnlineRealm::~OnlineRealm() = default;

std::unique_ptr<Realm> Realm::Online() { return std::make_unique<OnlineRealm>(); }
std::unique_ptr<IBackendProvider> OnlineRealm::MakeProvider() { return std::make_unique<ApiBackend>(); }

void OnlineRealm::Frame() {
    std::this_thread::sleep_for(Breath);
    const double now = Now();
    // A frame lasts as long as the real time since the one before; the first counts from the
    // constructor. Pass leaves lastFrame alone, so the next frame after it also includes the real
    // time that Pass took.
    Realm::Frame(static_cast<float>(now - std::exchange(lastFrame, now)));
}

void OnlineRealm::Pass(float seconds) {
    constexpr float Step = 0.25f;
    // The server gets the whole span at once, before the game's first step.
    Server.PassTime(seconds);
    // Pass(5) makes 20 steps. A rest counts as a full step: 0.3 seconds make two steps, or 0.5
    // seconds of game time.
    for (; seconds > 0; seconds -= Step) {
        Realm::Frame(Step);
        while (HttpClient::UnderWay() > 0) { // game time does not pass while the server answers
            std::this_thread::sleep_for(Breath);
            // A frame of no length still runs posted work and ticks the provider, so answers are
            // handled while the clock stands still.
            Realm::Frame(0);
        }
    }
}

OnlineRealm::Player OnlineRealm::NewPlayer(const std::string& name) {
    // The new secret makes each player a device of its own. This request goes out as a blank
    // Player, because the token comes with its answer; the name can be set only after that.
    const JsonValue session = Ask({}, "POST", "/api/auth/guest", JsonValue::Object{{"deviceSecret", Crypto::Guid()}});
    Player player{session["accountId"].Text(), session["accessToken"].Text(), session["refreshToken"].Text()};
    Ask(player, "PUT", "/api/me/name", JsonValue::Object{{"name", name}});
    return player;
}

JsonValue OnlineRealm::Ask(const Player& player, std::string_view verb, std::string_view path, JsonValue body) {
    const ApiAnswer answer = Server.Ask(verb, path, std::move(body), player.Token);
    // A test that expects a refusal calls Server.Ask instead and reads the status.
    if (!answer.Ok()) throw std::runtime_error(fmt::format("{} {}: {}", verb, path, answer.Reason()));
    return answer.Body;
}

void OnlineRealm::TakeUsername(const std::string& username, const std::string& password) {
    Ask({}, "POST", "/api/auth/register", JsonValue::Object{{"username", username}, {"password", password}});
}

std::string OnlineRealm::FriendCode() { return FriendCodes::FromPlayerId(asked.emplace_back(NewPlayer()).Id); }

void OnlineRealm::AnswerRequests() {
    // The path names the sender of the request, who is the player under test, so it is the same
    // for all who accept.
    const std::string path = fmt::format("/api/friends/{}/accept", Backend().Auth().Account()->PlayerId);
    for (const Player& player : asked) {
        Ask(player, "POST", path);
        Ask(player, "POST", "/api/presence", JsonValue::Object{{"status", "online"}, {"activity", "{}"}});
    }
    // Without this, a second call would accept the same requests again.
    asked.clear();
}

void OnlineRealm::AskForFriendship() {
    Ask(NewPlayer("Minik"), "POST", "/api/friends",
        JsonValue::Object{{"code", FriendCodes::Pretty(Backend().Auth().Account()->FriendCode)}});
}

OnlineRealm::Player OnlineRealm::OpenRoom(JsonValue options, JsonValue& room) {
    Player host = NewPlayer("Lokum");
    options.Set("name", "Lokum");
    options.Set("data", JsonValue::Object{{"mode", "sumo"}, {"state", "waiting"}});
    options.Set("member", JsonValue::Object{{"name", "Lokum"}, {"ready", "1"}});
    options.Set("seats", JsonValue::List());
    // The room goes out through the parameter, because the caller may also need the host's token
    // for further requests, as InvitePlayer does.
    room = Ask(host, "POST", "/api/rooms", std::move(options))["room"];
    return host;
}

std::string OnlineRealm::OpenRoom(bool forEverybody) {
    JsonValue room;
    // PlayerLevel is 3, so a room that is not for everybody asks for level 4.
    OpenRoom(JsonValue::Object{{"visibility", "public"}, {"levelMin", forEverybody ? 0 : PlayerLevel + 1}}, room);
    return room["code"].Text();
}

void OnlineRealm::FillRoom() {
    Ask(NewPlayer(), "POST", "/api/rooms/join",
        JsonValue::Object{{"code", Backend().Lobbies().Current()->Code},
                          {"member", JsonValue::Object{{"ready", "1"}}}});
    // The guest joined without the player's game taking part. These seconds let the game learn of
    // it.
    Pass(5);
}

// The seat is not needed here: the test names it when it sends the invite.
std::string OnlineRealm::Invitee(int, bool accepts) { return invited.emplace_back(NewPlayer(), accepts).first.Id; }

void OnlineRealm::AnswerInvites() {
    for (const auto& [player, accepts] : invited) {
        // A player who was never really invited, because the room was full, gets an empty list and
        // answers nothing.
        const JsonValue invites = Ask(player, "GET", "/api/invites")["invites"];
        for (const JsonValue& invite : invites.Items())
            Ask(player, "POST", fmt::format("/api/invites/{}/{}", invite["id"].Text(), accepts ? "accept" : "decline"),
                JsonValue::Object{{"member", JsonValue::Object{{"ready", "1"}}}});
    }
    Pass(5);
}

void OnlineRealm::InvitePlayer() {
    JsonValue room;
    const Player host = OpenRoom(JsonValue::Object(), room);
    Ask(host, "POST", fmt::format("/api/rooms/{}/invite", room["id"].Text()),
        JsonValue::Object{{"id", Backend().Auth().Account()->PlayerId}});
}

void OnlineRealm::Configure(const std::string& key, const std::string& value) { Server.Configure(key, value); }
