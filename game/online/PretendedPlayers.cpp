/*
 * Makes looks, scores and names for players who do not exist, either drawn from a SeededRandom or
 * taken from the bot roster. A random look and a bot's look both become a PublicLook, which ToJson
 * writes as flat JSON; a bot is first found by its id. The functions keep no state, so a random
 * result depends on the arguments, the catalogues and the order and number of the draws.
 */
#include "game/online/PretendedPlayers.h"

#include "engine/base/Random.h"
#include "game/backend/FlatJson.h"
#include "game/core/BotRoster.h"
#include "game/online/PublicLook.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <cmath>

namespace {
// Cumulative probability of each material, jelly first.
constexpr double StyleShares[] = {0.45, 0.62, 0.74, 0.84, 0.90, 0.95, 0.98};
constexpr int HighestLevel = 13, BotLevel = 3;
constexpr double DressedShare = 0.35;

// Simulated leaderboard scores: the first rank has Top points, and each further rank has less by the factor Decline.
struct Slope {
    double Top;
    float Decline;
};
constexpr Slope Weekly{46, 0.052f}, AllTime{1480, 0.034f};

// Finds the first cumulative share above the draw: 0.5 lies between 0.45 and 0.62 and gives style
// 1. A draw of 0.98 or more passes the last share and gives 7; the limit keeps the index inside a
// catalogue with fewer styles.
int PickStyle(SeededRandom& random) {
    const auto step = std::ranges::upper_bound(StyleShares, random.NextDouble());
    return std::min(static_cast<int>(step - StyleShares), static_cast<int>(SkinCatalog::Styles().size()) - 1);
}

template <class Items> const auto& Pick(const Items& items, SeededRandom& random) {
    return items[static_cast<std::size_t>(random.Next(static_cast<int>(items.size())))];
}

std::string ToJson(const PublicLook& look) {
    TextMap texts;
    look.Write(texts);
    return FlatJson::Write(texts);
}

const BotProfile* FindBot(std::string_view playerId) {
    if (!playerId.starts_with(PretendedPlayers::BotIdPrefix)) return nullptr;
    playerId.remove_prefix(PretendedPlayers::BotIdPrefix.size());
    const auto& bots = BotRoster::All();
    const auto found = std::ranges::find(bots, playerId, &BotProfile::NameKey);
    return found == bots.end() ? nullptr : &*found;
}
} // namespace

std::string PretendedPlayers::Look(SeededRandom& random) {
    PublicLook look;
    look.Style = SkinCatalog::Styles()[static_cast<std::size_t>(PickStyle(random))].Id;
    look.Color = Pick(SkinCatalog::Colors(), random).Id;
    look.Level = random.Next(1, HighestLevel + 1);
    if (random.NextDouble() < DressedShare) look.Outfit = Pick(BotRoster::All(), random).Outfit;
    look.Outfit.Skin.clear(); // simulated players wear no skins; only bots do
    return ToJson(look);
}

double PretendedPlayers::Score(std::string_view boardId, int index, SeededRandom& random) {
    const Slope& slope = boardId.find("weekly") == std::string_view::npos ? AllTime : Weekly;
    // The weekly score at index 10 is 46 * exp(-0.52), about 27.35; the random part of up to 0.8
    // makes it 27 or 28 after rounding.
    const double score = slope.Top * std::exp(-slope.Decline * static_cast<float>(index));
    return std::max(std::nearbyint(score + random.NextDouble() * 0.8), 0.0);
}

std::string PretendedPlayers::BotName(std::string_view playerId) {
    if (!playerId.starts_with(BotIdPrefix)) return {};
    return "=" + Loc::Get(playerId.substr(BotIdPrefix.size())); // "=" marks a literal name instead of a text key
}

std::string PretendedPlayers::BotLook(std::string_view playerId) {
    const BotProfile* bot = FindBot(playerId);
    return bot ? ToJson({bot->Style, bot->Color, BotLevel, bot->Outfit}) : std::string();
}
