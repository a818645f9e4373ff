/*
 * Keeps the player in at most one room on the server: requests enter, change and leave it, and a
 * poll watches it for changes made elsewhere. Answers that carry the room pass through Adopt() or
 * Follow() into Hold(), which replaces the room and raises Updated. Two counters sort out late
 * answers: `stay` tells whether a change or refresh still belongs to the room the player is in,
 * `changes` whether a poll is older than the last change. Tick() has to be called regularly, since
 * it alone starts the polls. Polls that keep failing end in Left.
 */
#include "game/backend/rest/ApiLobbies.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/backend/rest/ApiErrors.h"
#include "game/backend/rest/ApiJson.h"

#include <fmt/format.h>

namespace {
constexpr float Timeout = 10, ShortTimeout = 6, PollTimeout = 5; // timeouts of requests, in seconds
constexpr std::size_t SeatCount = 8;

// Only the id is escaped, because `answer` is a fixed word, "accept" or "decline".
std::string InvitePath(std::string_view inviteId, std::string_view answer) {
    return fmt::format("/api/invites/{}/{}", ApiClient::Escape(inviteId), answer);
}

std::string_view Visibility(bool isPublic) { return isPublic ? "public" : "private"; }
} // namespace

// Throws instead of building a path without an id. In the coroutines, the exception reaches
// whoever awaits the task.
std::string ApiLobbies::RoomPath(std::string_view suffix) const {
    if (!current) throw BackendException(BackendErrorCode::NotFound, "not in a room");
    return fmt::format("/api/rooms/{}{}", ApiClient::Escape(current->Id), suffix);
}

// --- Entering and leaving rooms

Task<LobbyInfo> ApiLobbies::CreateAsync(std::string name, int maxPlayers, bool /*isPrivate*/, TextMap data,
                                        TextMap memberData, std::optional<RoomCreateOptions> options) {
    JsonValue body = JsonValue::Object{{"name", std::move(name)},
                                       {"maxPlayers", maxPlayers},
                                       {"data", ApiErrors::Obj(data)},
                                       {"member", ApiErrors::Obj(memberData)}};
    // Without options, the request carries no seats, visibility or level limits.
    if (options) {
        JsonValue::List seats;
        // Sends exactly eight seats: missing or empty entries become open, and entries beyond the
        // eighth are dropped. Seats {"", "p7"} give one open seat, p7, and six more open ones.
        for (std::size_t index = 0; index < SeatCount; ++index) {
            const bool isNamed = index < options->Seats.size() && !options->Seats[index].empty();
            seats.emplace_back(isNamed ? std::string_view(options->Seats[index]) : LobbySeat::Open);
        }
        body.Set("seats", std::move(seats));
        body.Set("visibility", Visibility(options->IsPublic));
        body.Set("levelMin", options->LevelMin);
        body.Set("levelMax", options->LevelMax);
    }
    return Enter("/api/rooms", std::move(body), "create room");
}

Task<LobbyInfo> ApiLobbies::JoinByCodeAsync(std::string code, TextMap memberData) {
    return Enter("/api/rooms/join",
                 JsonValue::Object{{"code", std::move(code)}, {"member", ApiErrors::Obj(memberData)}}, "join room");
}

Task<LobbyInfo> ApiLobbies::AcceptInviteAsync(std::string inviteId, TextMap memberData) {
    return Enter(InvitePath(inviteId, "accept"), JsonValue::Object{{"member", ApiErrors::Obj(memberData)}},
                 "accept invite");
}

// Takes its arguments by value: the callers return this task without awaiting it, so their own
// locals are gone while the coroutine still needs the path and the purpose.
Task<LobbyInfo> ApiLobbies::Enter(std::string path, JsonValue body, std::string purpose) {
    const ApiResult result = co_await ApiClient::SendAuthedAsync("POST", path, ApiJson::Write(body), {}, Timeout);
    co_return Adopt(result, purpose);
}

Task<> ApiLobbies::LeaveAsync() {
    if (!current) co_return;
    // Built before Forget(), because the path needs the id of the current room.
    const std::string path = RoomPath("/leave");
    Forget(); // forget the room first, so that late answers can't bring the player back into it
    const ApiResult result = co_await ApiClient::SendAuthedAsync("POST", path, "{}", {}, ShortTimeout);
    // The room is already forgotten here, so a failed request is at most logged and not thrown to
    // the caller.
    if (!result.Ok && !result.Unreachable) Log::Info(fmt::format("[Quorbel] Odadan ayrılma: {}", result.Reason()));
}

// Sends nothing to the server, unlike LeaveAsync(), and does not raise Left. Polls and changes
// still under way find their counter moved on and drop their answers.
void ApiLobbies::Stop() { Forget(); }

void ApiLobbies::Forget() {
    current.reset();
    ++stay;
    ++changes;
}

void ApiLobbies::Hold(ApiRooms::Snapshot fresh) {
    // A new snapshot of the same room keeps `stay`, so that other changes still under way remain
    // valid.
    if (!current || current->Id != fresh.Room.Id) ++stay;
    current = std::move(fresh.Room);
    version = fresh.Version;
    const LobbyInfo copy = *current; // copy it: a listener may leave the room, which clears `current`
    Updated(copy);
}

// Checks the answer before touching any state, so a failed or unreadable one leaves the current
// room as it was. After that, the new count discards a poll that was sent earlier, and the reset
// timer puts a full interval before the next poll.
LobbyInfo ApiLobbies::Adopt(const ApiResult& result, std::string_view purpose) {
    ApiErrors::Ensure(result, purpose);
    std::optional<ApiRooms::Snapshot> fresh = ApiRooms::Read(result.Json);
    if (!fresh) throw BackendException(BackendErrorCode::Offline, fmt::format("{}: unreadable answer", purpose));
    ++changes;
    pollTimer = 0;
    failingSince.reset();
    // Copied before the snapshot is moved away. Reading `current` after Hold() would not do, since
    // a listener may have cleared it.
    LobbyInfo room = fresh->Room;
    Hold(std::move(*fresh));
    return room;
}

// --- Changing the current room

Task<std::optional<LobbyInfo>> ApiLobbies::Change(std::string suffix, JsonValue body, std::string purpose,
                                                  float timeout) {
    const std::string path = RoomPath(suffix);
    const int asked = stay;
    const ApiResult result = co_await ApiClient::SendAuthedAsync("POST", path, ApiJson::Write(body), {}, timeout);
    // Comes before Adopt(), so that even an error about a room the player has left is dropped and
    // not thrown.
    if (asked != stay) co_return std::nullopt;
    co_return Adopt(result, purpose);
}

Task<std::optional<LobbyInfo>> ApiLobbies::RefreshAsync() {
    if (!current) co_return std::nullopt;
    const int asked = stay;
    const ApiResult result = co_await ApiClient::SendAuthedAsync("GET", RoomPath(), {}, {}, ShortTimeout);
    if (asked != stay) co_return std::nullopt;
    co_return Adopt(result, "room");
}

Task<LobbyInfo> ApiLobbies::StartAsync(std::string directAddress) {
    JsonValue body = JsonValue::Object();
    if (!directAddress.empty()) body.Set("direct", std::move(directAddress));
    const std::optional<LobbyInfo> room = co_await Change("/start", std::move(body), "start room", Timeout);
    // The result must contain a room, so a player who leaves during the request gets the same
    // error as one who had no room.
    if (!room) throw BackendException(BackendErrorCode::NotFound, "not in a room");
    co_return *room;
}

// The returned room is ignored here and in the similar methods below, because listeners have
// already received it through Updated.
Task<> ApiLobbies::UpdateLobbyDataAsync(TextMap data) {
    co_await Change("/data", JsonValue::Object{{"data", ApiErrors::Obj(data)}}, "room data");
}

Task<> ApiLobbies::UpdateMemberDataAsync(TextMap data) {
    co_await Change("/member", JsonValue::Object{{"data", ApiErrors::Obj(data)}}, "member data");
}

Task<> ApiLobbies::KickAsync(std::string playerId) {
    co_await Change("/kick", JsonValue::Object{{"id", std::move(playerId)}}, "kick");
}

Task<> ApiLobbies::SetSeatAsync(int index, std::string state) {
    if (state.empty()) state = LobbySeat::Open;
    co_await Change("/seats", JsonValue::Object{{"index", index}, {"state", std::move(state)}}, "seat");
}

Task<> ApiLobbies::SetSettingsAsync(bool isPublic, int levelMin, int levelMax) {
    co_await Change(
        "/settings",
        JsonValue::Object{{"visibility", Visibility(isPublic)}, {"levelMin", levelMin}, {"levelMax", levelMax}},
        "room settings");
}

Task<> ApiLobbies::InviteAsync(std::string playerId, int seat) {
    JsonValue body = JsonValue::Object{{"id", std::move(playerId)}};
    // A seat of 0 or less is left out, so the invite then names no seat.
    if (seat > 0) body.Set("seat", seat);
    co_await Change("/invite", std::move(body), "invite");
}

// --- Public rooms and invites

Task<PublicRoomList> ApiLobbies::ListPublicAsync() {
    const ApiResult result = co_await ApiClient::SendAuthedAsync("GET", "/api/rooms/public", {}, {}, 8);
    ApiErrors::Ensure(result, "public rooms");
    co_return ApiRooms::ReadPublic(result.Json);
}

Task<std::vector<RoomInvite>> ApiLobbies::GetInvitesAsync() {
    const ApiResult result = co_await ApiClient::SendAuthedAsync("GET", "/api/invites", {}, {}, ShortTimeout);
    ApiErrors::Ensure(result, "invites");
    co_return ApiRooms::ReadInvites(result.Json);
}

Task<> ApiLobbies::DeclineInviteAsync(std::string inviteId) {
    const ApiResult result =
        co_await ApiClient::SendAuthedAsync("POST", InvitePath(inviteId, "decline"), "{}", {}, ShortTimeout);
    // An invite the server no longer knows needs no declining, so a 404 counts as success.
    const bool isGone = result.Status == 404 && !result.Unreachable;
    if (!isGone) ApiErrors::Ensure(result, "decline invite");
}

// --- Polling the current room

void ApiLobbies::Tick(float seconds) {
    // The timer stands still during a poll, so there is only one at a time, however slow the
    // server is. After the answer, ticks of 0.5 seconds reach 1.5 at the third one, which polls
    // again.
    if (!current || isPolling) return;
    pollTimer += seconds;
    if (pollTimer < PollSeconds) return;
    pollTimer = 0;
    Poll().Detach();
}

Task<> ApiLobbies::Poll() {
    isPolling = true;
    const int asked = changes;
    const ApiResult answer = co_await ApiClient::SendAuthedAsync("GET", RoomPath(), {}, {}, PollTimeout);
    // Cleared before the comparison, so that polling goes on even if this answer is discarded.
    isPolling = false;
    if (asked == changes) Follow(answer);
}

void ApiLobbies::Follow(const ApiResult& answer) {
    if (answer.Json.IsObject()) { // an answer without JSON comes from a proxy, not from the game's server
        if (answer.Status == 403 || answer.Status == 404) return Lose("closed");
        if (answer.Status == 410) return Lose(ApiJson::String(answer.Json, "why", "closed"));
    }
    if (std::optional<ApiRooms::Snapshot> fresh = answer.Ok ? ApiRooms::Read(answer.Json) : std::nullopt) {
        failingSince.reset();
        // Listeners hear of a polled room only if its version differs, not after each poll.
        if (fresh->Version != version) Hold(std::move(*fresh));
        return;
    }
    // Timeouts, error statuses and unreadable answers all count as failures here. If the first
    // comes at 100 seconds, one at 120 still changes nothing, and one at 120.5 leaves the room. A
    // readable room in between starts the count anew.
    const double now = Clock::RealTime();
    if (!failingSince)
        failingSince = now;
    else if (now - *failingSince > LostAfterSeconds)
        Lose("connection");
}

void ApiLobbies::Lose(std::string_view why) {
    // Listeners get "closed" where the server says "left". The room is forgotten before Left is
    // raised, so they already find no current room and can enter another.
    const std::string reason(why == "left" ? "closed" : why);
    Forget();
    Left(reason);
}
