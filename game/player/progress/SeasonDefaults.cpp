/*
 * Builds the built-in definition of a season from its number. The number selects only the name and
 * the theme color; the tiers, with their costs and their free and premium rewards, are the same
 * for each season. Track lists the rewards by position, and CreateTiers adds the cost that belongs
 * to each position.
 */
#include "game/player/progress/SeasonPass.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// Tier 1 costs 80, tier 2 costs 88 and tier 30 costs 80 + 8 * 29 = 312.
constexpr int FirstCost = 80, CostStep = 8; // season points for tier 1, and how many more each further tier costs

struct Rewards {
    RewardDef Free, Premium;
};

// The season pass's rewards for each tier, from tier 1 up.
std::array<Rewards, SeasonDefaults::TierCount> Track() {
    constexpr auto Damla = &RewardDef::Damla;
    constexpr auto Kristal = &RewardDef::Kristal;
    constexpr auto Egg = &RewardDef::Egg;
    constexpr auto Cosmetic = &RewardDef::Cosmetic;
    // A row's position is its tier, so inserting one moves all later rewards up a tier. More rows
    // than TierCount don't compile; missing rows would become empty rewards at the end.
    return {{
        {Damla(100), Kristal(20)},
        {Damla(120), Damla(300)},
        {Egg("common"), Kristal(15)},
        {Damla(150), Egg("rare")},
        {Kristal(10), Cosmetic("hat.wizard")},
        {Damla(160), Damla(400)},
        {Egg("common"), Kristal(20)},
        {Damla(180), Cosmetic("eyes.googly")},
        {Damla(200), Egg("rare")},
        {Cosmetic("acc.monocle"), Kristal(30)},
        {Damla(220), Damla(500)},
        {Egg("rare"), Cosmetic("skin.sprinkles")},
        {Damla(240), Kristal(25)},
        {Damla(260), Egg("rare")},
        {Kristal(15), Cosmetic("acc.heart_glasses")},
        {Damla(280), Damla(600)},
        {Egg("common"), Kristal(30)},
        {Damla(300), Cosmetic("mouth.shark")},
        {Damla(320), Egg("legend")},
        {Cosmetic("hat.bunny"), Kristal(40)},
        {Damla(340), Damla(700)},
        {Egg("rare"), Cosmetic("eyes.monster")},
        {Damla(360), Kristal(35)},
        {Damla(380), Egg("rare")},
        {Kristal(20), Cosmetic("hat.halo")},
        {Damla(400), Damla(800)},
        {Egg("rare"), Kristal(40)},
        {Damla(450), Cosmetic("skin.disco")},
        {Damla(500), Egg("legend")},
        {Egg("legend"), Cosmetic("hat.crown")},
    }};
}
} // namespace

std::vector<SeasonTier> SeasonDefaults::CreateTiers() {
    std::vector<SeasonTier> tiers;
    // Track returns a fresh array, so its rewards can be moved out. The size before each insertion
    // serves as the zero-based tier index, which makes the first tier cost exactly FirstCost.
    for (Rewards& rewards : Track())
        tiers.push_back({FirstCost + CostStep * static_cast<int>(tiers.size()), std::move(rewards.Free),
                         std::move(rewards.Premium)});
    return tiers;
}

SeasonDef SeasonDefaults::Create(int number) {
    static constexpr Color Themes[]{{1.0f, 0.46f, 0.12f}, {0.62f, 0.32f, 1.0f}, {0.10f, 0.60f, 0.78f}};
    SeasonDef season;
    season.Number = number;
    // Seasons after the third keep the third name, while the colors go on rotating: season 5 uses
    // "season.3.name" with the color at index 2.
    season.NameKey = fmt::format("season.{}.name", std::clamp(number, 1, 3));
    season.Theme = Themes[std::max(number, 0) % 3];
    season.Tiers = CreateTiers();
    return season;
}
