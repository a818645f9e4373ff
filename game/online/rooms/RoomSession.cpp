/*
 * Keeps the player's current room in `current` and sends their actions to the lobby service. Enter
 * subscribes to the service's events and stores the room; from then on OnUpdated replaces it with
 * each new state, tells the host about answered invitations and offers a started match to
 * StartHandler through StartWatch. Most requests run through Enter or Attempt, which set isBusy
 * and show errors, so that a second request is refused or waits. After a match,
 * ResetAfterMatchAsync puts the room back into the waiting state, or takes back the player's own
 * readiness.
 */
#include "game/online/rooms/RoomSession.h"

#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/base/Statics.h"
#include "engine/base/Subscription.h"
#include "game/backend/Backend.h"
#include "game/net/session/NetSession.h"
#include "game/online/GameConfig.h"
#include "game/online/OnlineServices.h"
#include "game/online/PlayerSafety.h"
#include "game/online/PublicLook.h"
#include "game/online/rooms/RoomMember.h"
#include "game/online/rooms/RoomStart.h"
#include "game/online/rooms/StartWatch.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/ui/UiToasts.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr std::string_view UsualMode = "sumo";

// Empty while the player is in no room. Handlers and requests may replace or clear it, so check it
// again after each co_await or event.
std::optional<LobbyInfo> current;
Subscription roomChanges; // subscription to the room events of the provider in use
bool isBusy = false;
bool isEntering = false; // true while the player is entering a room: ignore a match that is already running there
StartWatch starts;
// The newest answer the host has been told about. If it is empty, TellAnswers treats all notices
// as new.
std::optional<LobbyNotice> lastNotice;

const Statics::Entry reset{&RoomSession::ResetStatics};

// Raises Changed both when a request begins and when it ends, so that listeners can disable the
// buttons and enable them again.
void SetBusy(bool busy) {
    isBusy = busy;
    RoomSession::Changed();
}

// Each change of readiness sends the player's look again as well, so the other members also get a
// look that has changed since.
TextMap MyMemberData(bool ready) {
    TextMap data = OnlineServices::MyLookMap();
    data.Set(RoomSession::KeyReady, ready ? "1" : "0");
    return data;
}

void TellAnswers(const LobbyInfo& room) {
    if (room.Notices.empty() || !room.IsHostedBy(OnlineServices::PlayerId())) return;
    const std::optional<LobbyNotice> seen = std::exchange(lastNotice, room.Notices.back());
    auto first = room.Notices.end();
    // Walks back from the newest notice to the one seen last. The time alone isn't enough, as two
    // answers can carry the same one: if the last seen notice is from 100 and the list has it,
    // another from 100 and one from 105, the last two are new. If the seen notice has dropped out
    // of the list, the first older one ends the walk.
    while (first != room.Notices.begin()) {
        const LobbyNotice& notice = *std::prev(first);
        if (seen && (notice.AtUtc < seen->AtUtc || notice == *seen)) break;
        --first;
    }
    const std::vector<LobbyNotice> fresh(first, room.Notices.end());
    for (const LobbyNotice& notice : fresh)
        RoomSession::InviteAnswered(OnlineServices::DisplayName(notice.Name), notice.Outcome);
}

// Called after each update of the room, and again from Tick while the start is due, because
// StartHandler may refuse a match it can't start yet. The statistics count a match only once it is
// taken.
void OfferStart() {
    if (!current) return;
    switch (starts.Offer(*current, RoomSession::StartHandler)) {
    case StartWatch::Outcome::Taken:
        Progression::Count(Stat::RoomMatches);
        break;
    case StartWatch::Outcome::Missed:
        RoomSession::MarkMissed();
        break;
    case StartWatch::Outcome::Nothing:
        break;
    }
}

void OnUpdated(const LobbyInfo& room) {
    const LobbyInfo copy = room; // copy the room's data: listeners may change it
    current = copy;
    TellAnswers(copy);
    // While Enter runs, the room may already have a match in progress that the player has no part
    // in. Enter passes that room to Skip instead.
    if (!isEntering) {
        starts.See(copy);
        OfferStart();
    }
    RoomSession::KeepBlockedOut();
    RoomSession::Changed();
}

// Opens a game server on the host's own device, used if no dedicated server takes the match. Returns its address, or an
// empty one.
Task<std::string> OpenForFriends() {
    // Set before the session opens, so that it applies from the first player who connects.
    NetSession::RequiredRoom = RoomSession::Code();
    // The host plays on this device and needs no connection: a room for 8 opens 7 places. At least
    // 1 is kept.
    if (!co_await NetSession::HostDirectAsync(NetSession::DefaultPort, std::max(RoomSession::MaxPlayers() - 1, 1)))
        co_return std::string();
    co_return NetSession::LanEndpoint().value_or("");
}

void StopSession() {
    NetSession::Stop();
    NetSession::RequiredRoom.clear();
}

// Called when the room is gone. A match that is already running continues.
void OnLeft(std::string_view reason) {
    const std::string why(reason.empty() ? "closed" : reason);
    current.reset();
    starts = {};
    // Without an AcceptsPeers callback the session is stopped. With one, it is stopped only while
    // it still takes players in, which a running match doesn't.
    if (!NetSession::AcceptsPeers || NetSession::AcceptsPeers()) StopSession();
    RoomSession::Changed();
    RoomSession::Left(why);
}

// Runs on each entry, so that the handlers are attached to the provider in use at that time. Both
// share one owner, which ResetStatics ends.
void Hook() {
    const Ref<const Referable> owner = roomChanges.Renew();
    Backend::Lobbies().Updated.Add(owner, &OnUpdated);
    Backend::Lobbies().Left.Add(owner, &OnLeft);
}

// Rethrows the stored error to sort it by type. Refusals that have a text of their own return
// early; a BackendException with another reason leaves the try block normally and gets the general
// message at the end, like all other errors.
void TellRefusal(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const BackendException& refusal) {
        // A missing or unreadable number becomes 0, which LevelLabel reads as no limit on that
        // side.
        const auto number = [&](std::string_view key) { return Parse::Int(refusal.Details.Get(key)).value_or(0); };
        const bool isTooLow = refusal.Reason == "level_too_low";
        if (isTooLow || refusal.Reason == "level_too_high") {
            Log::Info(fmt::format("[Quorbel] Odaya katılınamadı: {}", refusal.what()));
            return UiToasts::ShowKey(
                isTooLow ? "room.join_level_low" : "room.join_level_high", ToastKind::Error,
                {RoomSession::LevelLabel(number("levelMin"), number("levelMax")), std::max(number("level"), 1)});
        }
        if (refusal.Reason == "room_started") return UiToasts::ShowKey("room.join_started", ToastKind::Error);
    } catch (...) { // all other errors are shown below
    }
    OnlineServices::ToastError(error);
}

// Takes a function rather than a task, so that the request is made only after the handlers are
// attached and isEntering is set. `current` is assigned only if the request succeeds; on failure
// the player sees the reason and the result is false.
Task<bool> Enter(std::function<Task<LobbyInfo>()> ask) {
    Hook();
    starts = {};
    lastNotice.reset();
    isEntering = true;
    SetBusy(true);
    std::exception_ptr error;
    try {
        current = co_await ask();
        starts.Skip(*current);
        // Answers from before the player entered are old news: TellAnswers reports only what comes
        // after this one.
        if (!current->Notices.empty()) lastNotice = current->Notices.back();
    } catch (...) {
        error = std::current_exception();
    }
    isEntering = false;
    if (error) TellRefusal(error);
    SetBusy(false);
    co_return !error;
}

// Runs a request that changes the room, and turns an exception into a message and a false result.
// It doesn't touch `current`: the new state arrives through OnUpdated.
Task<bool> Attempt(Task<> request) {
    SetBusy(true);
    bool isDone = false;
    try {
        co_await request;
        isDone = true;
    } catch (...) {
        OnlineServices::ToastError(std::current_exception());
    }
    SetBusy(false);
    co_return isDone;
}

bool CanManage() { return RoomSession::IsHost() && !isBusy; }

// Waits until the host's previous request is done, instead of failing: the dialog with the host's choice has already
// closed, so the player couldn't try again. Returns false if the player is no longer the room's host.
Task<bool> HostsTurn() {
    // During the wait the player may have left and opened another room. The choice was made for
    // this one, so being a host again isn't enough.
    const std::string room = RoomSession::Code();
    co_await Until([] { return !isBusy; });
    co_return RoomSession::IsHost() && RoomSession::Code() == room;
}
} // namespace

Event<> RoomSession::Changed;
Event<std::string_view> RoomSession::Left;
Event<const std::string&, const std::string&> RoomSession::InviteAnswered;
std::function<bool(const RoomStart&)> RoomSession::StartHandler;
bool RoomSession::PlayedOnServer = false;

const LobbyInfo* RoomSession::Current() { return current ? &*current : nullptr; }
bool RoomSession::InRoom() { return current.has_value(); }
bool RoomSession::Busy() { return isBusy; }
std::string RoomSession::Code() { return current ? current->Code : std::string(); }
bool RoomSession::IsHost() { return current && current->IsHostedBy(OnlineServices::PlayerId()); }
std::string RoomSession::ModeId() { return current ? current->Get(KeyMode, UsualMode) : std::string(UsualMode); }
bool RoomSession::IsStarting() { return current && current->Get(KeyState) == StateStarting; }
int RoomSession::MaxPlayers() { return current ? current->MaxPlayers : GameConfig::RoomMaxPlayers(); }
bool RoomSession::HasSeats() { return current && current->HasSeats(); }
bool RoomSession::IsPublic() { return current && !current->IsPrivate; }
int RoomSession::BotSeats() { return current ? current->BotSeats() : 0; }
int RoomSession::Competitors() { return current ? static_cast<int>(current->Members.size()) + BotSeats() : 0; }

std::vector<RoomMember> RoomSession::Members() {
    std::vector<RoomMember> members;
    if (!current) return members;
    for (const LobbyMember& member : current->Members) {
        const PublicLook look = PublicLook::Read(member.Data);
        const bool isHost = member.IsHost || member.PlayerId == current->HostId;
        const bool isMe = member.PlayerId == OnlineServices::PlayerId();
        // Only a seat the member has taken counts. A member without one gets -1.
        const auto seat = std::ranges::find_if(current->Seats, [&](const LobbySeat& taken) {
            return taken.State == LobbySeat::Member && taken.PlayerId == member.PlayerId;
        });
        members.push_back({.PlayerId = member.PlayerId,
                           .Name = isMe ? GuestAccount::DisplayName()
                                        : OnlineServices::DisplayName(member.Get("name", "?"), member.PlayerId),
                           .Style = look.Style,
                           .Color = look.Color,
                           .Level = look.Level,
                           .Outfit = look.Outfit,
                           .Ready = isHost || member.Get(KeyReady) == "1",
                           .IsHost = isHost,
                           .IsMe = isMe,
                           .Seat = seat == current->Seats.end() ? -1 : seat->Index});
    }
    const auto host = std::ranges::find_if(members, &RoomMember::IsHost);
    // Moves the host to the front and keeps the order of the others: A, B, host, C becomes host,
    // A, B, C.
    if (host != members.end()) std::rotate(members.begin(), host, std::next(host));
    return members;
}

int RoomSession::ReadyCount() { return static_cast<int>(std::ranges::count_if(Members(), &RoomMember::Ready)); }

// A host alone can start only against bots: one member with 3 bot seats is enough, one without any
// isn't. Without a room the list is empty, all_of is true for it, and the size check makes the
// result false.
bool RoomSession::AllReady() {
    const std::vector<RoomMember> members = Members();
    return std::ranges::all_of(members, &RoomMember::Ready)
           && (members.size() > 1 || (members.size() == 1 && BotSeats() > 0));
}

bool RoomSession::MyReady() {
    const LobbyMember* me = current ? current->Find(OnlineServices::PlayerId()) : nullptr;
    return me && (me->IsHost || me->Get(KeyReady) == "1");
}

// Also true for a player who is already in the room. An empty id is turned away first, since it
// would match a seat whose invitee is empty.
bool RoomSession::IsInvited(std::string_view playerId) {
    if (!current || playerId.empty()) return false;
    const auto isHis = [&](const LobbySeat& seat) { return seat.InviteePlayerId == playerId; };
    return current->Find(playerId) || std::ranges::any_of(current->Seats, isHis);
}

// A match with the value "local" doesn't count, nor does one without an address.
bool RoomSession::StartedOnNetwork() {
    if (!current || current->Get(KeyAddr).empty()) return false;
    const std::string net = current->Get(KeyNet);
    return net == NetServer || net == NetDirect;
}

bool RoomSession::MissedStart() { return current && starts.IsMissed(*current); }

RoomCreateOptions RoomSession::DefaultOptions() {
    return {.Seats = std::vector<std::string>(SeatCount, std::string(LobbySeat::Open))};
}

Task<bool> RoomSession::CreateAsync(RoomCreateOptions options) {
    if (!OnlineServices::IsReady() || isBusy) co_return false;
    const ModeDef& selected = ModeCatalog::Selected();
    // A selected mode that quick play doesn't support can't be played in a room either, so the
    // room opens with the usual mode. RoomModeIds offers modes by the same rule.
    const TextMap data{{std::string(KeyMode), selected.SupportsQuickPlay() ? selected.Id : std::string(UsualMode)},
                       {std::string(KeyState), std::string(StateWaiting)}};
    const bool isMade = co_await Enter([options, data] {
        return Backend::Lobbies().CreateAsync(PlayerSafety::SafeOwnName(), GameConfig::RoomMaxPlayers(),
                                              !options.IsPublic, data, MyMemberData(true), options);
    });
    if (isMade) Progression::Count(Stat::RoomsCreated);
    co_return isMade;
}

Task<bool> RoomSession::JoinAsync(std::string code) {
    if (!OnlineServices::IsReady() || isBusy) co_return false;
    co_return co_await Enter([code] { return Backend::Lobbies().JoinByCodeAsync(code, MyMemberData(false)); });
}

Task<bool> RoomSession::AcceptInviteAsync(RoomInvite invite) {
    if (!OnlineServices::IsReady() || isBusy) co_return false;
    // This lambda is a coroutine, and its captured id lives in the lambda itself. Enter holds it
    // as a parameter until the request is done, so the id is still there after LeaveAsync.
    co_return co_await Enter([id = invite.Id]() -> Task<LobbyInfo> {
        co_await LeaveAsync(); // leave the old room first; no other room can be entered meanwhile
        co_return co_await Backend::Lobbies().AcceptInviteAsync(id, MyMemberData(false));
    });
}

// Leaves the room at once, without waiting for the server.
Task<> RoomSession::LeaveAsync() {
    if (!current) co_return;
    // The room is cleared before the request, so a second call returns at once and listeners of
    // Changed already see no room. Left follows when the request has ended, even if it failed.
    current.reset();
    starts = {};
    StopSession();
    Changed();
    try {
        co_await Backend::Lobbies().LeaveAsync();
    } catch (...) {
        OnlineServices::LogTrouble("Odadan ayrılma");
    }
    Left("left");
}

Task<bool> RoomSession::SetReadyAsync(bool ready) {
    if (!current || isBusy) co_return false;
    co_return co_await Attempt(Backend::Lobbies().UpdateMemberDataAsync(MyMemberData(ready)));
}

Task<bool> RoomSession::SetModeAsync(std::string modeId) {
    // Unlike the seat and settings changes below, this one doesn't wait for a request in progress
    // but is refused.
    if (!CanManage()) co_return false;
    co_return co_await Attempt(Backend::Lobbies().UpdateLobbyDataAsync({{std::string(KeyMode), modeId}}));
}

Task<bool> RoomSession::SetSeatAsync(int index, std::string state) {
    // IsStarting is checked after the wait, because the request before this one may have started
    // the match.
    if (!co_await HostsTurn() || IsStarting()) co_return false;
    co_return co_await Attempt(Backend::Lobbies().SetSeatAsync(index, state));
}

Task<bool> RoomSession::SetSettingsAsync(bool isPublic, int levelMin, int levelMax) {
    if (!co_await HostsTurn()) co_return false;
    co_return co_await Attempt(Backend::Lobbies().SetSettingsAsync(isPublic, levelMin, levelMax));
}

// Doesn't set isBusy, so several players can be invited in quick succession while the room stays
// usable.
Task<bool> RoomSession::InviteAsync(std::string playerId, int seat) {
    if (!IsHost() || IsStarting() || playerId.empty()) co_return false;
    bool isInvited = false;
    try {
        co_await Backend::Lobbies().InviteAsync(playerId, seat);
        isInvited = true;
    } catch (...) {
        OnlineServices::ToastError(std::current_exception());
    }
    Changed();
    co_return isInvited;
}

Task<bool> RoomSession::KickAsync(std::string playerId) {
    if (!co_await HostsTurn()) co_return false;
    co_return co_await Attempt(Backend::Lobbies().KickAsync(playerId));
}

void RoomSession::KeepBlockedOut() {
    if (!CanManage()) return; // only the host can remove blocked players; a busy one does it later
    const auto isBlocked = [](const LobbyMember& member) { return PlayerSafety::IsBlocked(member.PlayerId); };
    const auto pest = std::ranges::find_if(current->Members, isBlocked);
    // Removes one player per call, as the kick makes the session busy. OnUpdated calls this again
    // with each new state of the room, which takes care of the next one.
    if (pest != current->Members.end()) KickAsync(pest->PlayerId).Detach();
}

Task<bool> RoomSession::StartAsync() {
    if (!CanManage() || !AllReady()) co_return false;
    SetBusy(true);
    // Opens a game server on this device only if there is somebody to connect to it and no session
    // is active yet. The catch block below uses the same flag, so it stops only a session that
    // this call has tried to open.
    const bool opens = OnlineServices::IsOnline() && current->Members.size() > 1 && !NetSession::IsActive();
    const std::string address = opens ? co_await OpenForFriends() : std::string();
    bool isStarted = false;
    try {
        const LobbyInfo room = co_await Backend::Lobbies().StartAsync(address);
        isStarted = true;
        // The lobby service decides where the match runs. If it isn't on this device, the session
        // opened above is no longer needed.
        if (room.Get(KeyNet) != NetDirect && NetSession::IsHost()) StopSession();
        // Handles the answer like an update from the service, so the host's match is offered at
        // once and not only when the event arrives.
        OnUpdated(room);
    } catch (...) {
        if (opens) StopSession();
        OnlineServices::ToastError(std::current_exception());
    }
    SetBusy(false);
    co_return isStarted;
}

void RoomSession::MarkMissed() {
    if (current) starts.MarkMissed(*current);
    Changed();
    // The host reopens the room after a match. This host plays none, so reopen it now.
    if (IsHost() && IsStarting()) ResetAfterMatchAsync().Detach();
}

Task<> RoomSession::ResetAfterMatchAsync() {
    constexpr float Pause = 2; // seconds between two attempts to reopen the room
    if (!current) co_return;
    starts.Withdraw();
    // Remembered because the room and its match can change during the pauses below; the loop
    // compares both before it tries again.
    const std::string room = Code(), match = current->Get(KeyMatch);
    // The host reopens the room if no match is starting, or if the starting one was taken and is
    // now over. In all other cases only the player's own data is sent, and the room's state stays
    // as it is.
    const bool opensRoom = IsHost() && (!IsStarting() || starts.WasTaken(*current));
    // The room stays in the started state until the host returns; don't join its match again.
    if (!opensRoom && starts.WasTaken(*current)) starts.MarkMissed(*current);
    for (bool isDone = false; !isDone;) {
        try {
            if (opensRoom)
                co_await Backend::Lobbies().UpdateLobbyDataAsync({{std::string(KeyState), std::string(StateWaiting)}});
            else
                co_await Backend::Lobbies().UpdateMemberDataAsync(MyMemberData(false));
            isDone = true;
        } catch (...) {
            OnlineServices::LogTrouble("Oda sıfırlanamadı");
        }
        Changed();
        // Members other than the host try only once, as a failure there doesn't keep the room
        // closed for everybody.
        if (isDone || !opensRoom) co_return;
        // The pause stands after the catch block because C++ allows no co_await inside one.
        co_await RealSeconds(Pause); // try again to reopen the room: nobody can use it before
        // The room may have opened although the answer was lost, and the next match may have started since.
        if (Code() != room || !IsHost() || !starts.WasTaken(*current) || current->Get(KeyMatch) != match) co_return;
    }
}

void RoomSession::Tick() {
    if (starts.IsDue()) OfferStart();
}

// A limit of 0 or less means none: 5 and 10 give the range, 5 and 0 only the minimum, 0 and 0 an
// empty text.
std::string RoomSession::LevelLabel(int levelMin, int levelMax) {
    if (levelMin > 0 && levelMax > 0) return Loc::Format("room.level_range", {levelMin, levelMax});
    if (levelMin > 0) return Loc::Format("room.level_min", {levelMin});
    if (levelMax > 0) return Loc::Format("room.level_max", {levelMax});
    return {};
}

std::string RoomSession::TeamSplit(const ModeDef& mode, int count) {
    if (mode.Kind != GameModeKind::Soccer || count < 2) return {};
    // The first team gets the odd player: 5 players give 3v2. Fewer than 2 can't form two teams.
    return fmt::format("{}v{}", count - count / 2, count / 2);
}

std::vector<std::string> RoomSession::RoomModeIds() {
    std::vector<std::string> ids;
    for (const ModeDef& mode : ModeCatalog::Modes())
        if (mode.SupportsQuickPlay()) ids.push_back(mode.Id);
    return ids;
}

// Forgets everything without raising an event or telling the server, and leaves NetSession as it
// is. To leave a room during play, use LeaveAsync.
void RoomSession::ResetStatics() {
    current.reset();
    roomChanges.End();
    isBusy = isEntering = PlayedOnServer = false;
    starts = {};
    lastNotice.reset();
    StartHandler = nullptr;
    Changed.Clear();
    Left.Clear();
    InviteAnswered.Clear();
}
