// Times the frame in which a menu page opens for the first time, without drawing it.
#include "bench/support/BenchFolder.h"
#include "bench/support/BenchScreen.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Random.h"
#include "game/backend/Backend.h"
#include "game/backend/IFriendsService.h"
#include "game/backend/ILeaderboardService.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/events/EventsPage.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/shop/ShopPage.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/social/friends/FriendsPage.h"
#include "game/social/leaderboards/LeaderboardPage.h"

#include <chrono>
#include <thread>

namespace {
// Signs in among simulated players, fills the friends list and loads the first leaderboard.
Task<> MeetOthers() {
    constexpr int Friends = 50;
    // Waits for the player's own id as well as for the others, so that the requests below start
    // only after signing in.
    co_await Until([] { return OnlineServices::HasOtherPlayers() && !OnlineServices::PlayerId().empty(); });
    // Adds friend0 to friend49 one after another. FillRoom relies on friend1 being among them.
    for (int number = 0; number < Friends; ++number)
        co_await Backend::Friends().AddByNameAsync("friend" + std::to_string(number));
    co_await OnlineLeaderboards::FetchAsync(true, false, LeaderboardScope::Global, true);
}

// Creates a full room: bots on all seats except the last, which is reserved for an invited friend.
Task<> FillRoom() {
    co_await RoomSession::CreateAsync();
    // Seat 0 is left alone. With eight seats, for example, bots would take 1 to 6 and seat 7 would
    // stay free for the invitation.
    for (int seat = 1; seat < RoomSession::SeatCount - 1; ++seat) co_await RoomSession::SetSeatAsync(seat, "bot");
    co_await RoomSession::InviteAsync("friend1", -1);
}
// The default for pages that need nothing special. It finishes at once, so OpenFirst can await
// Prepare in any case.
Task<> StayOutside() { co_return; }

// Boots the game into the menu, prepares the data and lets everything settle, all untimed. Only
// opening the page and the frame after it are measured.
template <class Page, Task<> (*Prepare)() = StayOutside> void OpenFirst(benchmark::State& state) {
    BenchScreen screen(state, BenchScreen::Drawn::No);
    const BenchFolder folder;
    CommandLine::Set({"quorbel", "-quality", "low", "-frames", "-nosound", "-offline", "-mockworld", "-fastmock"});
    Random::Seed(1);
    GameBootstrap::AutoBoot();
    screen.Frame();
    GameBootstrap& director = *GameBootstrap::Instance();
    while (director.CurrentFlow() == GameBootstrap::Flow::Boot) screen.Frame();
    director.Matches().EnterLobby();
    director.Arrive(GameBootstrap::Flow::Menu);
    MainMenu::Instance()->Show(true);
    // The order matters, as FillRoom invites a friend whom MeetOthers has to add first.
    const auto prepare = []() -> Task<> {
        co_await MeetOthers();
        co_await Prepare();
    };
    const Task<> preparing = prepare();
    // Runs at least 300 frames, which with the pauses takes 2.4 seconds or more, and goes on until
    // the preparation is done. The tasks advance while these frames run.
    for (int count = 0; count < 300 || !preparing.Done(); ++count) { // gives other threads time to load pictures
        screen.Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(8));
    }
    for (auto _ : state) {
        if (!MainMenu::Instance()->OpenPage<Page>()) state.SkipWithError("the page did not open");
        screen.Frame();
    }
}
// A single iteration, because a second one would open a page that had already been opened once.
#define PAGE(name) BENCHMARK(OpenFirst<name>)->Unit(benchmark::kMillisecond)->Iterations(1)
PAGE(ModeSelectPage);
PAGE(NorblesPage);
PAGE(ProgressionPage);
PAGE(ShopPage);
PAGE(WardrobePage);
PAGE(EventsPage);
PAGE(FriendsPage);
PAGE(LeaderboardPage);
PAGE(CustomRoomPage);
// Written out because PAGE takes one argument and the comma between the template arguments would
// split it. Compared with the line above, it shows what a filled room adds.
BENCHMARK(OpenFirst<CustomRoomPage, FillRoom>)->Unit(benchmark::kMillisecond)->Iterations(1);
} // namespace
