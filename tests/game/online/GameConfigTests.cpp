/*
 * Sets values on the test server, fetches them and checks what the game makes of them. Numbers are
 * kept within a range, and texts are trimmed or cut.
 */
#include "game/online/GameConfig.h"

#include "game/ui/text/Loc.h"
#include "tests/game/online/OnlineGame.h"

TEST(GameConfig, KeepsValuesWithinTheirLimits) {
    OnlineGame game(true);
    // Before the first fetch the built-in values apply, so the game can work without a server.
    EXPECT_EQ(GameConfig::RoomMaxPlayers(), 8);
    EXPECT_EQ(GameConfig::LeaderboardWeekly(), "wins_weekly");
    game.Start();
    struct Case {
        const char *Key, *Value;
        int (*Read)();
        int Expected;
    };
    // A number outside its range becomes the nearer limit, so 1 player turns into 2 and 20 into 8.
    // Text that is no number gives 8, the value from before the first fetch.
    const Case cases[] = {
        {"room_max_players", "1", &GameConfig::RoomMaxPlayers, 2},
        {"room_max_players", "20", &GameConfig::RoomMaxPlayers, 8},
        {"room_max_players", "many", &GameConfig::RoomMaxPlayers, 8},
        {"friends_max", "3", &GameConfig::FriendsMax, 5},
        {"friends_max", "500", &GameConfig::FriendsMax, 200},
        {"ads_free_kristal", "0", &GameConfig::AdsFreeKristal, 1},
        {"ads_free_kristal_daily", "-4", &GameConfig::AdsFreeKristalDaily, 0},
        {"tournament_prize_damla", "-1", &GameConfig::TournamentPrizeDamla, 0},
    };
    for (const Case& one : cases) {
        game.Server.Configure(one.Key, one.Value);
        // A change on the server has no effect on the game until it is fetched.
        game.Get(GameConfig::FetchAsync());
        EXPECT_EQ(one.Read(), one.Expected) << one.Key << " = " << one.Value;
    }
    game.Server.Configure("game_server", " 10.0.0.1:7777 ");
    game.Server.Configure("motd_en", "Hello!");
    game.Get(GameConfig::FetchAsync());
    EXPECT_EQ(GameConfig::GameServer(), "10.0.0.1:7777");
    EXPECT_EQ(GameConfig::Motd(), "Hello!");
    game.Server.Configure("motd_en", std::string(1'000'000, 'x'));
    game.Get(GameConfig::FetchAsync());
    EXPECT_EQ(GameConfig::Motd().size(), 400) << "more would hold the game up, and nobody sees it";
}
