/*
 * Holds the fixed cast of bot characters and picks random lineups from it. DrawLineup shuffles the
 * cast and remembers the result, and TakeLineup hands that result out once and forgets it. Code
 * that shows the bots early should therefore draw first and let the match take the lineup
 * afterwards.
 */
#include "game/core/BotRoster.h"

#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "game/player/cosmetics/SkinCatalog.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace {
// Empty until a lineup is drawn, and again once it is taken.
std::optional<std::vector<BotProfile>> drawn;
const Statics::Entry reset{&BotRoster::ResetStatics};
} // namespace

NorbleStyle BotProfile::Look() const { return SkinCatalog::BuildStyle(Style, Color); }

const std::array<BotProfile, 9>& BotRoster::All() {
    // Name, class, colour, skill, and the outfit: hat, accessory, eyes, mouth, skin.
    static const std::array<BotProfile, 9> all{{
        {"bot.fistik", "jelly", "green", 0.55f, {"hat.party", "", "eyes.classic", "mouth.grin", "skin.sprinkles"}},
        {"bot.zozu", "pearl", "", 0.7f, {"hat.flower_crown", "", "eyes.lashes", "mouth.kiss", ""}},
        {"bot.galaksi", "galaxy", "", 0.65f, {"hat.wizard", "", "eyes.sparkle", "mouth.smile", ""}},
        {"bot.lav", "lava", "", 0.8f, {"hat.devil", "", "eyes.angry", "mouth.fangs", ""}},
        {"bot.bal", "gold", "", 0.45f, {"hat.crown", "acc.heart_glasses", "eyes.classic", "mouth.big", ""}},
        {"bot.damla", "water", "", 0.6f, {"hat.propeller", "", "eyes.googly", "mouth.tongue", ""}},
        {"bot.buz", "jelly", "teal", 0.5f, {"hat.beanie", "", "eyes.sleepy", "mouth.cat", "skin.dots"}},
        {"bot.murekkep", "ink", "", 0.65f, {"hat.top_hat", "acc.monocle", "eyes.classic", "mouth.smile", ""}},
        {"bot.pembis", "jelly", "pink", 0.45f, {"hat.bunny", "", "eyes.heart", "mouth.buck", "skin.hearts"}},
    }};
    return all;
}

std::vector<BotProfile> BotRoster::DrawLineup(int count) {
    auto shuffled = All();
    // Shuffles a copy from the back: each place swaps with a random one at or before it, possibly
    // itself.
    for (int last = static_cast<int>(shuffled.size()) - 1; last > 0; --last)
        std::swap(shuffled[static_cast<std::size_t>(last)],
                  shuffled[static_cast<std::size_t>(Random::Range(0, last + 1))]);
    std::vector<BotProfile> lineup;
    for (int place = 0; place < count; ++place)
        lineup.push_back(shuffled[static_cast<std::size_t>(place) % shuffled.size()]);
    drawn = lineup;
    return lineup;
}

std::vector<BotProfile> BotRoster::TakeLineup(int count) {
    // A longer lineup is returned whole: if 8 were drawn and 5 are asked for, the caller gets 8.
    if (!drawn || static_cast<int>(drawn->size()) < count) DrawLineup(count);
    return *std::exchange(drawn, std::nullopt);
}

CosmeticLook BotRoster::OutfitOf(std::string_view nameKey) {
    const auto& all = All();
    const auto found = std::find_if(all.begin(), all.end(), [nameKey](auto& bot) { return bot.NameKey == nameKey; });
    // An unknown key, such as a human player's name, gets the empty look.
    return found != all.end() ? found->Outfit : CosmeticLook::None();
}

void BotRoster::ResetStatics() { drawn.reset(); }
