/*
 * Reads settings by key from the server's configuration, with a built-in value for when no
 * provider is ready. The getters go through Text, Trimmed, Flag or Number, which take the default
 * from Defaults and also hand it to the service as the fallback. Nothing is cached here, so a
 * getter may return another value after a fetch. FetchAsync then raises Updated, and listeners
 * should read their settings again.
 */
#include "game/online/GameConfig.h"

#include "engine/base/Parse.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "game/backend/Backend.h"
#include "game/backend/IRemoteConfigService.h"
#include "game/backend/TextMap.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <limits>

namespace {
constexpr int NoLimit = std::numeric_limits<int>::max();
constexpr int LongestMotd = 400; // longest message of the day, in UTF-16 units

const Statics::Entry reset{&GameConfig::ResetStatics};

std::string Text(std::string_view key) {
    const IRemoteConfigService* config = GameConfig::Config();
    const std::string usual = GameConfig::Defaults().Get(key);
    return config ? config->GetString(key, usual) : usual;
}
std::string Trimmed(std::string_view key) { return std::string(Unicode::Trim(Text(key))); }

bool Flag(std::string_view key) {
    const IRemoteConfigService* config = GameConfig::Config();
    const bool usual = GameConfig::Defaults().Get(key) == "true";
    return config ? config->GetBool(key, usual) : usual;
}

// The limits apply to the default and the server's value alike: for friends_max with 5 to 200, a
// server value of 500 gives 200 and 2 gives 5. The lowest value must not exceed the highest, as
// std::clamp requires.
int Number(std::string_view key, int lowest, int highest = NoLimit) {
    const IRemoteConfigService* config = GameConfig::Config();
    const int usual = Parse::Int(GameConfig::Defaults().Get(key)).value_or(lowest);
    return std::clamp(config ? config->GetInt(key, usual) : usual, lowest, highest);
}
} // namespace

Event<> GameConfig::Updated;

const TextMap& GameConfig::Defaults() {
    // The values are text, also for numbers and flags; Number and Flag convert them on each read.
    // A default number that can't be parsed becomes the setting's lowest value, and a default flag
    // is on only if its text is exactly "true".
    static const TextMap defaults{{"double_xp", "false"},
                                  {"double_xp_weekend", "true"},
                                  {"motd_tr", ""},
                                  {"motd_en", ""},
                                  {"maintenance", "false"},
                                  {"leaderboard_weekly", "wins_weekly"},
                                  {"leaderboard_total", "wins_total"},
                                  {"leaderboard_solo_weekly", "solo_weekly"},
                                  {"leaderboard_solo_total", "solo_total"},
                                  {"room_max_players", "8"},
                                  {"friends_max", "50"},
                                  {"season_premium_price", "380"},
                                  {"game_server", ""},
                                  {"tournament_prize_kristal", "60"},
                                  {"tournament_prize_damla", "1800"},
                                  {"ads_enabled", "true"},
                                  {"ads_app_key_android", ""},
                                  {"ads_app_key_ios", ""},
                                  {"ads_rewarded_unit", ""},
                                  {"ads_free_kristal", "5"},
                                  {"ads_free_kristal_daily", "3"},
                                  {"ads_double_daily", "5"}};
    return defaults;
}

IRemoteConfigService* GameConfig::Config() { return Backend::IsReady() ? &Backend::Config() : nullptr; }

Task<> GameConfig::FetchAsync() {
    IRemoteConfigService* config = Config();
    if (!config) co_return;
    // If the fetch throws, the exception goes to the caller and Updated isn't raised.
    co_await config->FetchAsync();
    Updated();
}

std::string GameConfig::Motd() {
    // The language code becomes part of the key: pt-BR gives motd_pt_br. Without a text in that
    // language the English one is used, and if that is empty too, so is the result.
    std::string key = "motd_" + Unicode::ToLower(Loc::CurrentCode());
    std::ranges::replace(key, '-', '_');
    const std::string text = Text(key), shown = text.empty() ? Text("motd_en") : text;
    // The limit counts UTF-16 units, so a typical emoji uses up two of the 400.
    return std::string(Unicode::FirstUnits(shown, LongestMotd));
}

bool GameConfig::DoubleXpForced() { return Flag("double_xp"); }
bool GameConfig::DoubleXpWeekend() { return Flag("double_xp_weekend"); }
bool GameConfig::Maintenance() { return Flag("maintenance"); }
std::string GameConfig::LeaderboardWeekly() { return Text("leaderboard_weekly"); }
std::string GameConfig::LeaderboardTotal() { return Text("leaderboard_total"); }
std::string GameConfig::LeaderboardSoloWeekly() { return Text("leaderboard_solo_weekly"); }
std::string GameConfig::LeaderboardSoloTotal() { return Text("leaderboard_solo_total"); }
// The default is also the upper limit, so the server can only lower it: 12 gives 8, and 1 gives 2.
int GameConfig::RoomMaxPlayers() { return Number("room_max_players", 2, 8); }
int GameConfig::FriendsMax() { return Number("friends_max", 5, 200); }
// At least 1, so a server value of 0 can't make the price zero.
int GameConfig::PremiumPrice() { return Number("season_premium_price", 1); }
std::string GameConfig::GameServer() { return Trimmed("game_server"); }
int GameConfig::TournamentPrizeKristal() { return Number("tournament_prize_kristal", 0); }
int GameConfig::TournamentPrizeDamla() { return Number("tournament_prize_damla", 0); }
bool GameConfig::AdsEnabled() { return Flag("ads_enabled"); }
std::string GameConfig::AdsAppKeyAndroid() { return Trimmed("ads_app_key_android"); }
std::string GameConfig::AdsAppKeyIos() { return Trimmed("ads_app_key_ios"); }
std::string GameConfig::AdsRewardedUnit() { return Trimmed("ads_rewarded_unit"); }
int GameConfig::AdsFreeKristal() { return Number("ads_free_kristal", 1, 100); }
int GameConfig::AdsFreeKristalDaily() { return Number("ads_free_kristal_daily", 0, 50); }
int GameConfig::AdsDoubleDaily() { return Number("ads_double_daily", 0, 50); }

void GameConfig::ResetStatics() { Updated.Clear(); }
