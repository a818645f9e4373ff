/*
 * Takes a second account through a friendship with the player: request, acceptance, presence,
 * block and unblock. The friend acts through raw requests with its own token, the player through
 * the game's services, and FriendsHub is refreshed before its rows are examined. CheckFriends
 * fills the friendly field, which CheckBlocks and later groups depend on, and CheckBlocks ends
 * with the two as friends again.
 */
#include "game/backend/Backend.h"
#include "game/backend/FriendCodes.h"
#include "game/devtools/selftests/BackendSelfTest.h"
#include "game/menu/MainMenu.h"
#include "game/online/FriendRow.h"
#include "game/online/FriendsHub.h"
#include "game/online/PlayerSafety.h"
#include "game/social/friends/FriendsPage.h"
#include "game/ui/UiToasts.h"

#include <fmt/format.h>

namespace {
constexpr float BlockTravels = 2.5f; // seconds until a block has reached the server

// Looks at the hub's current rows, so refresh the hub first. An unknown player matches no state.
bool IsKnownAs(const std::string& playerId, FriendState state) {
    const FriendRow* row = FriendsHub::Find(playerId);
    return row && row->State == state;
}
} // namespace

Task<> BackendSelfTest::CheckFriends() {
    // A fresh random device secret makes the server see a new device, and so a new guest account.
    friendly = PlayerIn(co_await Ask("POST", "/api/auth/guest", JsonValue::Object{{"deviceSecret", RandomHex(24)}}));
    Check(!friendly.Access.empty(), fmt::format("friends: second account {}", friendly.Id));

    co_await Ask("PUT", "/api/me/name", JsonValue::Object{{"name", "Bubbles"}}, friendly.Access);
    const ApiResult request = co_await Ask(
        "POST", "/api/friends", JsonValue::Object{{"code", FriendCodes::Pretty(Me().FriendCode)}}, friendly.Access);
    Check(request.Ok, fmt::format("friends: request by friend code ({})", request.Status));
    co_await FriendsHub::RefreshAsync();
    Check(IsKnownAs(friendly.Id, FriendState::IncomingRequest), "friends: the request shows up as incoming");

    co_await Backend::Friends().AcceptAsync(friendly.Id);
    co_await FriendsHub::RefreshAsync();
    Check(IsKnownAs(friendly.Id, FriendState::Friend), "friends: accepted");

    co_await Ask("POST", "/api/presence", JsonValue::Object{{"status", "online"}, {"activity", "menu"}},
                 friendly.Access);
    co_await FriendsHub::RefreshAsync();
    // Looked up again after the refresh instead of keeping a row from before it.
    const FriendRow* row = FriendsHub::Find(friendly.Id);
    Check(row && row->Presence != Presence::Offline, "friends: presence (the friend is online)");

    MainMenu::Instance()->OpenPage<FriendsPage>();
    co_await RealSeconds(1.5f);
    // Removes toasts that could cover the page in the picture.
    UiToasts::Clear();
    co_await Picture("friends");
    MainMenu::Instance()->ClosePage();
    co_await RealSeconds(0.5f);
}

Task<> BackendSelfTest::CheckBlocks() {
    const JsonValue me = JsonValue::Object{{"id", deviceAccount}};
    PlayerSafety::Block(friendly.Id, "Bubbles");
    // Block returns nothing to await, so a fixed pause has to cover its way to the server.
    co_await RealSeconds(BlockTravels);
    const ApiResult blocked = co_await Ask("POST", "/api/friends", me, friendly.Access);
    const ApiResult list = co_await Ask("GET", "/api/friends", {}, friendly.Access);
    // The server answers 404, as if the player didn't exist, so the reply doesn't reveal the
    // block.
    Check(blocked.Status == 404 && list.Text.find(deviceAccount) == std::string::npos,
          fmt::format("blocks: the blocked player cannot request or see this player ({})", blocked.Status));

    PlayerSafety::Unblock(friendly.Id);
    co_await RealSeconds(BlockTravels);
    // Unblocking alone isn't expected to restore the friendship: the friend asks again and the
    // player accepts again.
    const ApiResult again = co_await Ask("POST", "/api/friends", me, friendly.Access);
    co_await Backend::Friends().AcceptAsync(friendly.Id);
    co_await FriendsHub::RefreshAsync();
    Check(again.Ok && IsKnownAs(friendly.Id, FriendState::Friend), "blocks: unblocked, friends again");
}
