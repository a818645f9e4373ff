#include "game/core/Seat.h"

#include "engine/base/Random.h"
#include "game/core/BotRoster.h"
#include "game/player/PlayerLook.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/player/norbles/NorbleCollection.h"

namespace {
constexpr float SkillSpread = 0.1f; // how much a bot's skill may differ from its character's
}

Seat Seat::OfPlayer(bool equal) {
    return {.NameKey = "name.you",
            .Class = PlayerLook::Class().Id,
            .Color = PlayerLook::ColorId(),
            .Level = equal ? 1 : PlayerLook::Level(),
            .LookLevel = NorbleCollection::LevelOf(PlayerLook::StyleId()),
            .Variant = PlayerLook::Variant(),
            .Outfit = PlayerLook::Outfit(),
            .Driver = SeatDriver::Player};
}

Seat Seat::OfBot(const BotProfile& profile, bool equal) {
    const NorbleCollectionConfig& config = NorbleClasses::Config();
    const int level = Random::Range(config.BotMinLevel, config.BotMaxLevel + 1);
    const bool variant = NorbleClasses::HasVariant(level) && Random::Value() < 0.5f;
    return {.NameKey = profile.NameKey,
            .Class = NorbleClasses::OrDefault(profile.Style).Id,
            .Color = profile.Color,
            .Level = equal ? 1 : level,
            .LookLevel = level,
            .Variant = variant,
            .Outfit = profile.Outfit,
            .Skill = profile.Skill};
}

Seat Seat::OfVaryingBot(const BotProfile& profile, bool equal) {
    Seat seat = OfBot(profile, equal);
    seat.Skill = Clamp01(seat.Skill + Random::Range(-SkillSpread, SkillSpread));
    return seat;
}
