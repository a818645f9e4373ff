/*
 * Checks what a player can do in a room as its host, as a guest and as somebody invited. The tests
 * are parameterized and leave the actions of other players to the realm, so they state only what
 * has to hold whichever realm runs them. Most start with Create or with a room that the realm
 * opens, then compare the answer of a call with the room that the service holds as its current
 * one. Refused calls are checked by their error code.
 */
#include "game/backend/FlatJson.h"
#include "tests/game/backend/suite/BackendSuite.h"

#include <algorithm>

namespace {
const TextMap Me{{"name", "Deniz"}, {"level", std::to_string(Realm::PlayerLevel)}, {"ready", "1"}};

// The position of a letter is the number of its seat, so "mob" means the host on seat 0, an open
// seat 1 and a bot on seat 2.
std::string States(const LobbyInfo& room) {
    std::string states;
    // First letter of member, open, bot, locked or invited.
    for (const LobbySeat& seat : room.Seats) states += seat.State[0];
    return states;
}
} // namespace

class RoomSuite : public BackendSuite {
protected:
    // The five default seats are fewer than the eight places, so the tests also see what becomes
    // of places that nobody described.
    LobbyInfo Create(std::vector<std::string> seats = {"open", "open", "bot", "open", "locked"}) {
        return Get(Rooms().CreateAsync("Deniz", 8, true, {{"mode", "sumo"}, {"state", "waiting"}}, Me,
                                       RoomCreateOptions{.IsPublic = false, .Seats = std::move(seats)}));
    }
    // Throws when the player is in no room, which ends the test instead of reading a room that is
    // not there.
    LobbyInfo Room() { return Rooms().Current().value(); }
    std::string MyId() { return Auth().Account()->PlayerId; }
};
RUN_SUITE(RoomSuite);

TEST_P(RoomSuite, ItsCreatorIsTheHost) {
    EXPECT_FALSE(Rooms().InLobby());
    // Outside a room, a refresh has nothing to return, but it is no error.
    EXPECT_FALSE(Get(Rooms().RefreshAsync()));
    std::vector<LobbyInfo> updates;
    Rooms().Updated.Add([&](const LobbyInfo& room) { updates.push_back(room); });

    const LobbyInfo room = Create();
    // Creating a room sends one update, not one for each part of it.
    EXPECT_EQ(updates, std::vector{room});
    EXPECT_EQ(Room(), room);
    EXPECT_EQ(room.Code.size(), 6u);
    EXPECT_TRUE(room.IsHostedBy(MyId()));
    EXPECT_TRUE(room.IsPrivate);
    EXPECT_EQ(room.Fill, "slots");
    EXPECT_EQ(room.Get("mode"), "sumo");
    // The host takes the first seat, although it was given as open. Then come the four other given
    // seats as "obol", and the three places without a description are open.
    EXPECT_EQ(States(room), "mobolooo");
    EXPECT_EQ(room.Seats[0].PlayerId, MyId());
    ASSERT_EQ(room.Members.size(), 1u);
    EXPECT_TRUE(room.Members[0].IsHost);
    EXPECT_EQ(room.Members[0].Data, Me);
}

TEST_P(RoomSuite, IsPrivateAndFilledByItsModeByDefault) {
    const LobbyInfo room = Get(Rooms().CreateAsync("Deniz", 4, false, {}, Me, std::nullopt));
    EXPECT_TRUE(room.IsPrivate);
    // Without options, no seats are given and the fill is "mode"; the rooms from Create give seats
    // and have "slots".
    EXPECT_EQ(room.Fill, "mode");
    EXPECT_EQ(room.MaxPlayers, 4);
    EXPECT_EQ(States(room), "mooo");
}

TEST_P(RoomSuite, TheHostCanChangeSettingsAndSeats) {
    Create();
    // An update changes the keys it names and keeps the others, such as the state. The quotes and
    // the letter outside ASCII must survive the way to the service and back.
    Get(Rooms().UpdateLobbyDataAsync({{"mode", "race"}, {"note", "\"ş\""}}));
    EXPECT_EQ(Room().Get("mode"), "race");
    EXPECT_EQ(Room().Get("note"), "\"ş\"");
    EXPECT_EQ(Room().Get("state"), "waiting");
    // Member data is merged in the same way: the name stays.
    Get(Rooms().UpdateMemberDataAsync({{"ready", "0"}}));
    EXPECT_EQ(Room().Find(MyId())->Get("ready"), "0");
    EXPECT_EQ(Room().Find(MyId())->Get("name"), "Deniz");
    Get(Rooms().SetSeatAsync(7, "bot"));
    Get(Rooms().SetSeatAsync(2, "locked"));
    // An unknown state opens the seat. From "mobolooo", seat 7 becomes a bot, seat 2 is locked and
    // seat 4 is opened, which gives "moloooob".
    Get(Rooms().SetSeatAsync(4, "anything"));
    EXPECT_EQ(States(Room()), "moloooob");
    // Levels out of range are moved to the nearest limit, not refused: -5 becomes 0 and 99 becomes
    // 60.
    Get(Rooms().SetSettingsAsync(true, -5, 99));
    EXPECT_FALSE(Room().IsPrivate);
    EXPECT_EQ(Room().LevelMin, 0);
    EXPECT_EQ(Room().LevelMax, 60);
}

TEST_P(RoomSuite, AGuestHasASeatUntilKicked) {
    Create();
    std::vector<LobbyInfo> updates;
    Rooms().Updated.Add([&](const LobbyInfo& room) { updates.push_back(room); });
    realm->FillRoom();
    // One guest is enough for this test, so a realm may bring more of them.
    ASSERT_GE(Room().Members.size(), 2u);
    EXPECT_EQ(updates.back(), Room());
    const LobbyMember guest = Room().Members[1];
    EXPECT_FALSE(guest.IsHost);
    EXPECT_EQ(guest.Get("ready"), "1");
    // The guest gets the first open seat after the host's.
    EXPECT_EQ(Room().Seat(1)->PlayerId, guest.PlayerId);
    // A seat with a person on it cannot be given to a bot. The host has to kick the guest first,
    // which opens the seat again.
    EXPECT_EQ(Code(Rooms().SetSeatAsync(1, "bot")), BackendErrorCode::Conflict);

    Get(Rooms().KickAsync(guest.PlayerId));
    EXPECT_FALSE(Room().Find(guest.PlayerId));
    EXPECT_EQ(Room().Seat(1)->State, "open");
    Get(Rooms().KickAsync(guest.PlayerId)); // kicking a guest twice does no harm
}

TEST_P(RoomSuite, AnInviteKeepsASeatUntilItIsAnswered) {
    // Just two seats are free, 3 and 4, so two invites fill the room.
    Create({"open", "locked", "locked", "open", "open", "locked", "locked", "locked"});
    const std::string eager = realm->Invitee(3, true), busy = realm->Invitee(4, false);
    Get(Rooms().InviteAsync(eager, 3));
    Get(Rooms().InviteAsync(busy, 0));  // seat 0 means the next free seat
    Get(Rooms().InviteAsync(eager, 0)); // has no effect, because this player is already invited
    // The first invite holds seat 3, the second takes the next free one, 4, and the repeated one
    // takes none.
    EXPECT_EQ(States(Room()), "mlliilll");
    EXPECT_EQ(Room().Seat(3)->InviteePlayerId, eager);
    EXPECT_FALSE(Room().Seat(3)->InviteeName.empty());
    // A seat that is kept for an invite counts as taken, even before the answer.
    EXPECT_EQ(Code(Rooms().InviteAsync(realm->Invitee(5, true), 0)), BackendErrorCode::Full);

    realm->AnswerInvites();
    EXPECT_EQ(Room().Seat(3)->PlayerId, eager);
    EXPECT_FALSE(Room().Find(busy));
    // Inviting a member is an error, unlike repeating an invite that is still waiting.
    EXPECT_EQ(Code(Rooms().InviteAsync(eager, 0)), BackendErrorCode::Conflict);
    ASSERT_EQ(Room().Notices.size(), 2u);
    std::vector<std::string> outcomes{Room().Notices[0].Outcome, Room().Notices[1].Outcome};
    // The notices may come in either order, so they are sorted before the comparison.
    std::ranges::sort(outcomes);
    EXPECT_EQ(outcomes, (std::vector<std::string>{"accepted", "declined"}));
}

TEST_P(RoomSuite, StartsWithAllDataForTheMatch) {
    Create();
    const LobbyInfo started = Get(Rooms().StartAsync(""));
    EXPECT_EQ(started, Room());
    EXPECT_EQ(started.Get("state"), "starting");
    EXPECT_EQ(started.Get("net"), "local");
    EXPECT_EQ(started.Get("addr"), "");
    EXPECT_EQ(started.Get("fill"), "slots");
    // The one bot among the default seats of Create.
    EXPECT_EQ(started.Get("bots"), "1");
    // The seed travels as text, like all room data, and must be a whole number from 1 to 999,998.
    EXPECT_GE(std::stoi(started.Get("seed")), 1);
    EXPECT_LE(std::stoi(started.Get("seed")), 999'998);
    // The host can take a started room back to waiting.
    Get(Rooms().UpdateLobbyDataAsync({{"state", "waiting"}}));
    EXPECT_EQ(Room().Get("state"), "waiting");
}

TEST_P(RoomSuite, IsFoundByItsCode) {
    Get(Friends().SetPresenceAsync(Presence::Online, FlatJson::Write(Me))); // tells the server the player's level
    const std::string code = realm->OpenRoom(true);
    const PublicRoomList list = Get(Rooms().ListPublicAsync());
    EXPECT_EQ(list.Level, Realm::PlayerLevel);
    const auto listed = std::ranges::find(list.Rooms, code, &PublicRoomInfo::Code);
    ASSERT_NE(listed, list.Rooms.end());
    EXPECT_TRUE(listed->CanJoin);
    EXPECT_LT(listed->Players, listed->Capacity);

    // Players may type a code in groups: "ABC234" is entered as " ABC-234 " here and must still
    // find the room.
    const LobbyInfo room = Get(Rooms().JoinByCodeAsync(" " + code.substr(0, 3) + "-" + code.substr(3) + " ", Me));
    EXPECT_EQ(room, Room());
    EXPECT_EQ(room.Code, code);
    EXPECT_FALSE(room.IsPrivate);
    EXPECT_EQ(room.HostId, listed->HostId);
    // The list was read before joining, so the player comes on top of its count.
    EXPECT_EQ(room.Members.size(), static_cast<std::size_t>(listed->Players) + 1);
    ASSERT_TRUE(room.Find(MyId()));
    EXPECT_EQ(room.Find(MyId())->Data, Me);
    EXPECT_FALSE(room.IsHostedBy(MyId()));

    using enum BackendErrorCode;
    // From here on, the guest tries what is reserved for the host. Each call must be refused by
    // its own check.
    EXPECT_EQ(Code(Rooms().UpdateLobbyDataAsync({{"mode", "race"}})), Forbidden);
    EXPECT_EQ(Code(Rooms().KickAsync(room.HostId)), Forbidden);
    EXPECT_EQ(Code(Rooms().StartAsync("")), Forbidden);
    EXPECT_EQ(Code(Rooms().SetSeatAsync(5, "bot")), Forbidden);
    EXPECT_EQ(Code(Rooms().SetSettingsAsync(true, 0, 0)), Forbidden);
    EXPECT_EQ(Code(Rooms().InviteAsync("somebody", 0)), Forbidden);
}

TEST_P(RoomSuite, RefusesWrongCodesAndLevels) {
    using enum BackendErrorCode;
    // One code is too short and the next has a character that is not allowed. The third has the
    // right form, but no room has it.
    EXPECT_EQ(Code(Rooms().JoinByCodeAsync("ABCDE", Me)), InvalidInput);
    EXPECT_EQ(Code(Rooms().JoinByCodeAsync("ABC_12", Me)), InvalidInput);
    EXPECT_EQ(Code(Rooms().JoinByCodeAsync("ZZ1234", Me)), NotFound);
    const BackendException refusal = Refusal(Rooms().JoinByCodeAsync(realm->OpenRoom(false), Me));
    EXPECT_EQ(refusal.Code, Forbidden);
    EXPECT_EQ(refusal.Reason, "level_too_low");
    // The refusal carries the player's level and the level the room asks for, so the game can tell
    // both.
    EXPECT_EQ(refusal.Details.Get("level"), std::to_string(Realm::PlayerLevel));
    EXPECT_GT(std::stoi(refusal.Details.Get("levelMin")), Realm::PlayerLevel);
    EXPECT_FALSE(Rooms().InLobby());
}

TEST_P(RoomSuite, IsGoneAfterLeaving) {
    Create();
    int left = 0;
    Rooms().Left.Add([&](std::string_view) { ++left; });
    Get(Rooms().LeaveAsync());
    Get(Rooms().LeaveAsync()); // leaving twice does no harm
    EXPECT_FALSE(Rooms().InLobby());
    EXPECT_FALSE(Rooms().Current());
    EXPECT_EQ(left, 0); // this event is not sent when players leave by themselves

    using enum BackendErrorCode;
    // Without a room, the answer is NotFound, even for calls that would change nothing.
    EXPECT_EQ(Code(Rooms().UpdateLobbyDataAsync({})), NotFound);
    EXPECT_EQ(Code(Rooms().UpdateMemberDataAsync({})), NotFound);
    EXPECT_EQ(Code(Rooms().StartAsync("")), NotFound);
    EXPECT_EQ(Code(Rooms().SetSeatAsync(1, "bot")), NotFound);
    EXPECT_EQ(Code(Rooms().InviteAsync("somebody", 0)), NotFound);
}

TEST_P(RoomSuite, TheHostsSeatAndMissingSeatsCannotBeSet) {
    Create();
    // In a room for eight, seats 1 to 7 can be set. Seat 0 is the host's, and 8 is one past the
    // last.
    for (const int seat : {-1, 0, 8})
        EXPECT_EQ(Code(Rooms().SetSeatAsync(seat, "bot")), BackendErrorCode::InvalidInput);
}

TEST_P(RoomSuite, AnInviteLetsThePlayerJoin) {
    // Two invites, because one will be declined and the other accepted.
    realm->InvitePlayer();
    realm->InvitePlayer();
    std::vector<RoomInvite> invites = Get(Rooms().GetInvitesAsync());
    ASSERT_EQ(invites.size(), 2u);
    Get(Rooms().DeclineInviteAsync(invites[0].Id));
    Get(Rooms().DeclineInviteAsync(invites[0].Id)); // declining twice does no harm
    EXPECT_EQ(Code(Rooms().AcceptInviteAsync(invites[0].Id, Me)), BackendErrorCode::NotFound);

    EXPECT_FALSE(invites[1].HostName.empty());
    const LobbyInfo room = Get(Rooms().AcceptInviteAsync(invites[1].Id, Me));
    EXPECT_EQ(room.Code, invites[1].Code);
    EXPECT_EQ(room.HostId, invites[1].HostId);
    EXPECT_TRUE(room.IsPrivate);
    EXPECT_TRUE(room.Find(MyId()));
    // Neither the declined invite nor the accepted one is listed any more.
    EXPECT_TRUE(Get(Rooms().GetInvitesAsync()).empty());

    Get(Rooms().LeaveAsync());
    realm->InvitePlayer();
    // An invite that nobody answers runs out: after 121 seconds it must be gone.
    realm->Pass(121);
    EXPECT_TRUE(Get(Rooms().GetInvitesAsync()).empty());
}
