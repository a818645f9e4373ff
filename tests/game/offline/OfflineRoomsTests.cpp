/*
 * Exercises rooms in which the guests, hosts and invited friends are simulated. The tests enter a
 * room through Create, Join or an invite, let time pass so that the others act, and then read the
 * current room or the updates it sends. Seats and members are separate lists that have to agree,
 * and a player can be a member without a seat. The last test presses random buttons through
 * Fidget, which checks those rules after updates and actions, while answers are still on their
 * way.
 */
#include "game/backend/IFriendsService.h"
#include "game/offline/MockLobby.h"
#include "tests/game/offline/OfflineDevice.h"

#include <fmt/format.h>
#include <set>

namespace {
using testing::ElementsAre;
using enum BackendErrorCode;

struct OfflineRooms : OfflineDevice {
    OfflineRooms() { Options.MockLobbyModes = {"sumo", "race", "koth"}; }

    // The tests need QueueInvite and PretendHostStarts, which they reach through the mock's own
    // type. The cast is unchecked, so the backend must really hold a MockLobby.
    MockLobby& Rooms() { return static_cast<MockLobby&>(backend->Lobbies()); }
    // The host is ready from the beginning. Without seats in the argument the room still gets
    // eight places.
    LobbyInfo Create(std::vector<std::string> seats = {}) {
        return Await(Rooms().CreateAsync("Deniz", 8, true, {{"mode", "sumo"}, {"state", "waiting"}}, {{"ready", "1"}},
                                         RoomCreateOptions{.Seats = std::move(seats)}));
    }
    // The player enters unready, so a simulated host does not start until GetReady("1") is called.
    LobbyInfo Join(const char* code) {
        return Await(Rooms().JoinByCodeAsync(code, {{"name", "Deniz"}, {"ready", "0"}}));
    }
    void GetReady(const char* ready) { Await(Rooms().UpdateMemberDataAsync({{"ready", ready}})); }
    std::string State() { return Rooms().Current()->Get("state"); }

    static std::vector<std::string> Seats(const LobbyInfo& room) {
        std::vector<std::string> states;
        for (const LobbySeat& seat : room.Seats) states.push_back(seat.State);
        return states;
    }
};
} // namespace

TEST_F(OfflineRooms, FillUpAndGetReady) {
    Start();
    // Four states are given for eight seats, and the rest become open. The host takes seat 0, and
    // the guests take 2, 4 and 5, passing over the bot and the locked seat.
    Create({"open", "bot", "open", "locked"});
    std::vector<double> joined, readied;
    Rooms().Updated.Add([&](const LobbyInfo& room) {
        // The host is subtracted, so the sizes compare guests with recorded times. An update
        // records at most one time, which works because guests arrive one by one.
        if (room.Members.size() - 1 > joined.size()) joined.push_back(Clock::UnscaledTime());
        const auto ready = std::ranges::count(room.Members, "1", [](const LobbyMember& m) { return m.Get("ready"); });
        // The host has been ready since the creation and is subtracted here too.
        if (ready - 1 > std::ssize(readied)) readied.push_back(Clock::UnscaledTime());
    });
    const double created = Clock::UnscaledTime();
    Wait(60);
    ASSERT_EQ(joined.size(), 3u);
    ASSERT_EQ(readied.size(), 3u);
    // The first guest needs 2.5 to 4.5 seconds after the creation, and later ones 3 to 7 after the
    // guest before. The last is therefore inside by 18.5 seconds, well before the wait of 60 ends.
    // The upper bound gets 0.1 extra because time moves in steps of 0.05.
    double before = created, shortest = 2.5, longest = 4.5;
    for (std::size_t guest = 0; guest < 3; ++guest) {
        EXPECT_GE(joined[guest], before + shortest - 0.01);
        EXPECT_LE(joined[guest], before + longest + 0.1);
        before = joined[guest];
        shortest = 3;
        longest = 7;
        // Guests may get ready in another order than they joined, so the times are compared with
        // the first arrival.
        EXPECT_GE(readied[guest], joined[0] + 2 - 0.01);
    }
    EXPECT_THAT(Seats(*Rooms().Current()),
                ElementsAre("member", "bot", "member", "locked", "member", "member", "open", "open"));
}

TEST_F(OfflineRooms, HaveTheSamePlayersForTheSameCode) {
    Options.RandomMetadata = [](SeededRandom& random) {
        return fmt::format(R"({{"level":"{}"}})", random.Next(1, 14));
    };
    Start();
    // Spaces, the dash and lower case are accepted: six characters remain, as the code needs.
    const LobbyInfo room = Join(" moc-hi2 ");
    EXPECT_EQ(room.Get("mode"), "koth");
    EXPECT_EQ(room.Name, "Bouncy Pudding13");
    // Name, level and ready state for each member before the player. The first is the host, whose
    // name is also the name of the room.
    const std::array<const char*, 3> people[] = {
        {"Bouncy Pudding13", "12", "1"}, {"Jelly Comet56", "4", "1"}, {"Glossy Pebble20", "10", "1"}};
    ASSERT_EQ(room.Members.size(), 4u);
    for (std::size_t place = 0; place < std::size(people); ++place)
        EXPECT_THAT(people[place], ElementsAre(room.Members[place].Get("name"), room.Members[place].Get("level"),
                                               room.Members[place].Get("ready")));
    EXPECT_EQ(room.Members[3].PlayerId, backend->PlayerId());
    EXPECT_THAT(Seats(room), ElementsAre("member", "member", "member", "member", "bot", "bot", "locked", "locked"));
}

TEST_F(OfflineRooms, AreListedForThePlayersLevel) {
    // The option captures this variable by reference, so the change to 25 below applies without a
    // restart.
    int level = 1;
    Options.LocalPlayerLevel = [&] { return level; };
    Start();
    const auto codes = [&] {
        std::vector<std::string> list;
        for (const PublicRoomInfo& room : Await(Rooms().ListPublicAsync()).Rooms)
            list.push_back(room.Code + " " + room.Reason);
        return list;
    };
    EXPECT_THAT(codes(), ElementsAre("PBAQ2M ", "PBDQ5M ", "PBBQ3M ", "PBFQ7M level_too_low", "PBCQ4M level_too_low",
                                     "PBEQ6M level_too_low"));
    level = 25;
    EXPECT_THAT(codes(), ElementsAre("PBFQ7M ", "PBCQ4M ", "PBAQ2M ", "PBBQ3M ", "PBEQ6M level_too_low",
                                     "PBDQ5M level_too_high"));
    // Refusal keeps just the code and the message, so the exception is caught here to look at its
    // reason and details.
    try {
        Join("PBEQ6M");
        ADD_FAILURE() << "nobody can join it";
    } catch (const BackendException& refused) {
        EXPECT_EQ(refused.Code, Forbidden);
        EXPECT_EQ(refused.Reason, "level_too_low");
        // Level 25 is below the minimum of 31. A maximum of 0 means no upper limit, otherwise the
        // reason would have been a level too high.
        EXPECT_EQ(refused.Details, (TextMap{{"level", "25"}, {"levelMin", "31"}, {"levelMax", "0"}}));
    }
    const LobbyInfo full = Join("PBFQ7M");
    EXPECT_EQ(full.Members.size(), 5u);
    EXPECT_FALSE(full.IsPrivate);
    // The player is in the room, but has no seat.
    EXPECT_EQ(std::ranges::count(full.Seats, backend->PlayerId(), &LobbySeat::PlayerId), 0);
}

TEST_F(OfflineRooms, StartOnlyWhileTheGuestIsReady) {
    Start();
    Join("MOCHI2");
    Wait(10);
    EXPECT_EQ(State(), "waiting");
    GetReady("1");
    // The host waits after the last player gets ready: nothing has happened after 2.5 seconds, and
    // the start has come after 5.5.
    Wait(2.5f);
    EXPECT_EQ(State(), "waiting");
    Wait(3);
    EXPECT_EQ(State(), "starting");
    EXPECT_EQ(Rooms().Current()->Get("net"), "local");
    EXPECT_EQ(Rooms().Current()->Get("bots"), "2");
    // Taking the ready state back cancels the start as soon as the answer arrives, and the room
    // then stays in waiting because the player is not ready.
    GetReady("0");
    EXPECT_EQ(State(), "waiting");
    Wait(10);
    EXPECT_EQ(State(), "waiting");
}

// Devices recognise a start by the id of its match, and ignore matches that they have already played.
TEST_F(OfflineRooms, AStartHasNoDataOfTheOneBefore) {
    Start();
    Join("MOCHI2");
    // This start carries a match id and runs on a server, unlike the one the simulated host makes
    // later.
    EXPECT_TRUE(Rooms().PretendHostStarts());
    EXPECT_EQ(Rooms().Current()->Get("net"), "server");
    EXPECT_NE(Rooms().Current()->Get("match"), "");
    // Going unready and ready again ends the first start and lets the host begin another. Its
    // match and address must be empty, or devices would take it for the old match.
    GetReady("0");
    GetReady("1");
    Wait(10);
    EXPECT_EQ(State(), "starting");
    EXPECT_EQ(Rooms().Current()->Get("match"), "");
    EXPECT_EQ(Rooms().Current()->Get("addr"), "");
}

TEST_F(OfflineRooms, InvitedPlayersAnswer) {
    // No uninvited guests arrive, so seats change through the invitations alone.
    Options.MockRoomJoiners = 0;
    Options.MockKnownPlayerName = [](std::string_view id) { return id == "m_bot_a" ? "=Ada" : ""; };
    Start();
    Create({"open", "bot"});
    Await(Rooms().InviteAsync("m_bot_a", 1));  // this player replaces the bot and accepts
    Await(Rooms().InviteAsync("m_friend", 2)); // this player will decline
    Await(Rooms().InviteAsync("m_x", 3));      // cancelled below, by locking the seat
    // A second invitation to the same player takes no further seat: seat 5 is still open in the
    // list below.
    Await(Rooms().InviteAsync("m_x", 5));
    Await(Rooms().SetSeatAsync(3, "locked"));
    const LobbyInfo invited = *Rooms().Current();
    EXPECT_THAT(Seats(invited), ElementsAre("member", "invited", "invited", "locked", "open", "open", "open", "open"));
    EXPECT_EQ(invited.Seats[1].InviteeName, "=Ada");
    // Nobody answers within 7 seconds, so the whole room must compare equal. Both answers have
    // come after 15.
    Wait(7);
    EXPECT_EQ(*Rooms().Current(), invited);
    Wait(8);
    const LobbyInfo answered = *Rooms().Current();
    // Accepting turns seat 1 into a member's seat, and declining opens seat 2 again.
    EXPECT_THAT(Seats(answered), ElementsAre("member", "member", "open", "locked", "open", "open", "open", "open"));
    ASSERT_EQ(answered.Members.size(), 2u);
    EXPECT_EQ(answered.Members[1].Get("name"), "=Ada");
    EXPECT_EQ(answered.Members[1].Get("ready"), "1");
    // The set removes repeated outcomes and sorts them. The cancelled invitation must not add a
    // third kind.
    std::set<std::string> outcomes;
    for (const LobbyNotice& notice : answered.Notices) outcomes.insert(notice.Outcome);
    EXPECT_THAT(outcomes, ElementsAre("accepted", "declined"));
}

TEST_F(OfflineRooms, AnInviteLeadsToTheFriendWhoSentIt) {
    Start();
    // Invites come from friends, so one is added first, and the wait gives Mavi time to accept.
    Await(backend->Friends().AddByNameAsync("Mavi"));
    Wait(10);
    const RoomInvite old = Rooms().QueueInvite();
    EXPECT_EQ(old.HostName, "Mavi");
    Wait(60);
    const RoomInvite invite = Rooms().QueueInvite();
    // The first invite is now 120 seconds old and gone, while the second is 60 seconds old and
    // still open.
    Wait(60);
    const std::vector<RoomInvite> open = Await(Rooms().GetInvitesAsync());
    ASSERT_EQ(open.size(), 1u);
    EXPECT_EQ(open[0].Id, invite.Id);

    const LobbyInfo room = Await(Rooms().AcceptInviteAsync(invite.Id, {}));
    EXPECT_EQ(room.Code, invite.Code);
    EXPECT_EQ(room.Name, "Mavi");
    EXPECT_EQ(room.Get("mode"), invite.Mode);
    EXPECT_EQ(room.Members.size(), 3u); // the friend, one guest and the player
    EXPECT_TRUE(room.IsPrivate);
    // Accepting uses the invite up, so the same id is not found a second time.
    EXPECT_EQ(Refusal(Rooms().AcceptInviteAsync(invite.Id, {})), Refused(NotFound, "invite not found"));
}

TEST_F(OfflineRooms, ReportWhyTheyRefuse) {
    Start();
    // The first code is too short, the second has six characters but one that is not allowed, and
    // the third is well formed but names no room.
    const std::pair<const char*, Refused> codes[] = {{"ABCDE", {InvalidInput, "code must be 6 characters"}},
                                                     {"ABC_12", {InvalidInput, "code characters"}},
                                                     {"zz1234", {NotFound, "no such room"}}};
    for (const auto& [code, refusal] : codes) EXPECT_EQ(Refusal(Rooms().JoinByCodeAsync(code, {})), refusal);
    EXPECT_EQ(Refusal(Rooms().StartAsync("")), Refused(NotFound, "not in a lobby"));

    Create();
    // Seat 0 is the host's and cannot be changed, and 8 is one past the last of the eight seats.
    EXPECT_EQ(Refusal(Rooms().SetSeatAsync(0, "bot")), Refused(InvalidInput, "bad seat"));
    EXPECT_EQ(Refusal(Rooms().SetSeatAsync(8, "bot")), Refused(InvalidInput, "bad seat"));
    EXPECT_EQ(Refusal(Rooms().InviteAsync(backend->PlayerId(), 1)), Refused(Conflict, "already a member"));
    // The first guest arrives within 4.5 seconds and takes seat 1.
    Wait(5);
    EXPECT_EQ(Refusal(Rooms().SetSeatAsync(1, "bot")), Refused(Conflict, "seat taken"));
    for (int seat = 2; seat < 8; ++seat) Await(Rooms().SetSeatAsync(seat, "locked"));
    EXPECT_EQ(Refusal(Rooms().InviteAsync("m_x", 0)), Refused(Full, "room full"));

    // Joining works from inside another room, without leaving it first. The player is now a guest
    // and may not kick.
    Join("MOCHI2");
    EXPECT_EQ(Refusal(Rooms().KickAsync("m_host_MOCHI2")), Refused(Forbidden, "only the host"));
    Options.SimulateWorld = false;
    Start();
    EXPECT_EQ(Refusal(Rooms().JoinByCodeAsync("MOCHI2", {})), Refused(Offline, "rooms needs a connection"));
}

TEST_F(OfflineRooms, LateChangesDoNotBringThePlayerBack) {
    Start();
    Join("MOCHI2");
    // Both calls are begun without waiting, so the change is still under way when the player
    // leaves.
    const Task<> readying = Rooms().UpdateMemberDataAsync({{"ready", "1"}});
    const Task<> leaving = Rooms().LeaveAsync();
    // Leaving takes effect locally at once, before its answer arrives.
    EXPECT_FALSE(Rooms().InLobby());
    int updates = 0;
    Rooms().Updated.Add([&](const LobbyInfo&) { ++updates; });
    EXPECT_EQ(Refusal(readying).Code, NotFound);
    Await(leaving);
    EXPECT_FALSE(Rooms().InLobby());
    EXPECT_EQ(updates, 0);
}

namespace {
// A player who presses every button of a room in any order, without waiting for answers.
class Fidget {
public:
    Fidget(OfflineDevice& used, MockLobby& entered, int seed) : device(used), rooms(entered), random(seed) {}

    void Act() {
        if (random.Next(12) == 0) return Leave();
        if (!rooms.InLobby() || random.Next(12) == 0) return Enter();
        // Both 7 and 8 lead to the default case, which makes invitations twice as likely as any
        // other choice here.
        switch (random.Next(9)) {
        case 0:
            return Begin(rooms.UpdateMemberDataAsync({{"ready", random.Next(2) ? "1" : "0"}}));
        case 1:
            return Begin(rooms.UpdateLobbyDataAsync({{"state", "waiting"}}));
        case 2:
            return Begin(rooms.KickAsync(Anybody()));
        case 3:
            return Begin(rooms.StartAsync(""));
        case 4:
            // The range goes past both ends of an eight-seat room, so refused seat numbers are
            // tried as well.
            return Begin(rooms.SetSeatAsync(random.Next(-1, 10), random.Next(2) ? "open" : "bot"));
        case 5:
            return Begin(rooms.SetSettingsAsync(true, 0, 0));
        case 6:
            rooms.PretendHostStarts();
            return;
        default:
            return Begin(rooms.InviteAsync(Anybody(), random.Next(-1, 10)));
        }
    }
    void Enter() {
        switch (random.Next(4)) {
        case 0:
            // Sizes from 0 to 19 include ones that make no sense for a room.
            return Enter(rooms.CreateAsync("", random.Next(20), true, {}, {}, std::nullopt));
        case 1:
            return Enter(rooms.CreateAsync("", 8, false, {}, {}, RoomCreateOptions{.Seats = {"", "bot", "x"}}));
        case 2:
            return Enter(rooms.JoinByCodeAsync(random.Next(2) ? "MOCHI2" : "PBAQ2M", {{"ready", "1"}}));
        default:
            return Enter(rooms.AcceptInviteAsync(rooms.QueueInvite().Id, {}));
        }
    }
    void Leave() {
        Begin(rooms.LeaveAsync());
        // Cleared at once and not when the answer arrives, since the room has to be gone
        // immediately.
        mayBeInside = false;
    }
    // Waits only briefly most of the time, and now and then until every simulated player has acted.
    void Rest() {
        if (random.Next(5) > 0)
            device.Wait(static_cast<float>(random.NextDouble()) / 2);
        else
            device.Wait(15, 250);
    }
    void Settle() {
        for (const Task<>& begun : answers)
            while (!begun.Done()) device.Step();
    }

    // Describes what is wrong with the room, or returns an empty text. Nobody may sit twice, everyone with a seat must
    // be a member, and players who left must stay outside until they join again.
    std::string WhatIsWrong() {
        const std::optional<LobbyInfo> room = rooms.Current();
        if (!room) return "";
        // While a join is under way the room may appear before Follow has noted the success, so
        // that case is allowed.
        if (!mayBeInside && entering == 0) return "back in a room after leaving";
        std::set<std::string> members, seated;
        for (const LobbyMember& member : room->Members)
            if (!members.insert(member.PlayerId).second) return member.PlayerId + " is there twice";
        for (const LobbySeat& seat : room->Seats) {
            // Says that a seat has a player exactly when its state is that of a member; the
            // negation turns the second part into a matching truth value.
            if ((seat.State == LobbySeat::Member) != !seat.PlayerId.empty()) return "a seat with a wrong state";
            if (seat.PlayerId.empty()) continue;
            if (!members.contains(seat.PlayerId)) return seat.PlayerId + " sits there and is gone";
            if (!seated.insert(seat.PlayerId).second) return seat.PlayerId + " sits twice";
        }
        return "";
    }

private:
    // Waits for one answer and keeps the counters right. The task is taken by value so that it
    // lives as long as the coroutine. Refusals are expected and ignored, and entering goes down
    // again after success as well as after a refusal.
    template <class T> Task<> Follow(Task<T> answer, bool enters) {
        entering += enters;
        try {
            co_await answer;
            mayBeInside |= enters;
        } catch (const BackendException&) {
        }
        entering -= enters;
    }
    template <class T> void Begin(Task<T> answer) { answers.push_back(Follow(std::move(answer), false)); }
    void Enter(Task<LobbyInfo> answer) { answers.push_back(Follow(std::move(answer), true)); }

    // Returns a random player who is or was in the room, or a stranger.
    std::string Anybody() {
        // Players who have left stay in the set, so later calls also aim at people who are gone.
        if (const std::optional<LobbyInfo> room = rooms.Current())
            for (const LobbyMember& member : room->Members) met.insert(member.PlayerId);
        return *std::next(met.begin(), random.Next(static_cast<int>(met.size())));
    }

    OfflineDevice& device;
    MockLobby& rooms;
    SeededRandom random;
    std::vector<Task<>> answers;
    // Starts with a stranger, so there is always somebody to pick.
    std::set<std::string> met{"m_x"};
    bool mayBeInside = false;
    int entering = 0;
};
} // namespace

TEST_F(OfflineRooms, StayConsistentWhateverThePlayerPresses) {
    Options.MockSimulationSpeed = 3;
    // The minimum stays at 0.1 from the fixture, so answers now take varying times and can
    // overlap.
    Options.MockLatencyMax = 0.6f;
    Start();
    std::string problem;
    for (int sequence = 0; sequence < 1000 && problem.empty(); ++sequence) {
        // The sequence number is the seed, so a failure message names the series of actions to
        // repeat.
        Fidget player(*this, Rooms(), sequence);
        // The handler refers to the player and must be removed before the player is destroyed at
        // the end of the round. It catches faults that exist briefly between two actions.
        const int watching = Rooms().Updated.Add([&](const LobbyInfo&) { problem += player.WhatIsWrong(); });
        for (int action = 0; action < 25 && problem.empty(); ++action) {
            player.Act();
            player.Rest();
            problem += player.WhatIsWrong();
        }
        player.Settle();
        player.Leave();
        // Leave has begun one more task after Settle. Two seconds outlast the longest latency of
        // 0.6, so it ends while the player still exists.
        Wait(2);
        EXPECT_FALSE(Rooms().InLobby()) << "sequence " << sequence;
        EXPECT_EQ(problem, "") << "sequence " << sequence;
        Rooms().Updated.Remove(watching);
    }
}
