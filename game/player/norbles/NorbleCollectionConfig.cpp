/*
 * Turns the tunable collection settings into a level bonus, a role matchup factor and a copy
 * price, and passes them by name to a field visitor.
 */
#include "engine/store/Record.h"
#include "game/player/norbles/NorbleClasses.h"

// Level 1 earns nothing and each level above it adds BonusPerLevel, so level 4 counts 3 steps.
// Levels past MaxLevel count as MaxLevel, and levels below 1 count 0 steps.
float NorbleCollectionConfig::BonusAt(int level) const {
    const int steps = std::max(std::min(level, MaxLevel) - 1, 0);
    return std::min(MaxBonus, BonusPerLevel * static_cast<float>(steps));
}

float NorbleCollectionConfig::CounterFactor(NorbleRole attacker, NorbleRole victim) const {
    // Unrelated roles, and a role facing itself, get the neutral factor 1.
    if (victim == NorbleRoles::Beats(attacker)) return CounterAdvantage;
    return victim == NorbleRoles::LosesTo(attacker) ? CounterPenalty : 1;
}

Price NorbleCollectionConfig::CopyPriceOf(Rarity rarity) const {
    // A list too short for the rarity falls back to Damla or 200, separately for currency and
    // price.
    const auto place = static_cast<std::size_t>(std::clamp(static_cast<int>(rarity), 0, 3));
    return {place < CopyCurrency.size() ? CopyCurrency[place] : Currency::Damla,
            place < CopyPrice.size() ? CopyPrice[place] : 200};
}

void NorbleCollectionConfig::Describe(RecordFields& field) {
    field("StarterClass", StarterClass);
    field("MaxLevel", MaxLevel);
    field("MergeCount", MergeCount);
    field("BonusPerLevel", BonusPerLevel);
    field("MaxBonus", MaxBonus);
    field("VariantLevel", VariantLevel);
    field("GlowLevel", GlowLevel);
    field("AuraLevel", AuraLevel);
    field("StarEyesLevel", StarEyesLevel);
    // Currencies pass through the visitor as plain numbers. The list is then rebuilt, and a number
    // other than Kristal's becomes Damla.
    std::vector<int> currencies;
    for (const Currency currency : CopyCurrency) currencies.push_back(static_cast<int>(currency));
    field("CopyCurrency", currencies);
    CopyCurrency.clear();
    for (const int currency : currencies)
        CopyCurrency.push_back(currency == static_cast<int>(Currency::Kristal) ? Currency::Kristal : Currency::Damla);
    field("CopyPrice", CopyPrice);
    field("DealDiscount", DealDiscount);
    field("AbilityStartCooldown", AbilityStartCooldown);
    field("CounterAdvantage", CounterAdvantage);
    field("CounterPenalty", CounterPenalty);
    field("BotMinLevel", BotMinLevel);
    field("BotMaxLevel", BotMaxLevel);
}
