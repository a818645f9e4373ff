#pragma once

#include "engine/base/Color.h"
#include "game/core/AbilityKind.h"
#include "game/look/NorbleStyle.h"
#include "game/player/Price.h"
#include "game/player/Rarity.h"
#include "game/ui/art/PillStyle.h"

#include <string>
#include <string_view>
#include <vector>

class RecordFields;
class SeededRandom;
class Sprite;
enum class UiIcon;

// Creature roles. Each beats the next one, and the last beats the first.
enum class NorbleRole { Heavy, Striker, Agile, Control };

namespace NorbleRoles {
inline constexpr int Count = 4;
std::string Key(NorbleRole role);
UiIcon Icon(NorbleRole role);
const UiArt::PillStyle& Style(NorbleRole role);
NorbleRole Beats(NorbleRole role);
NorbleRole LosesTo(NorbleRole role);
} // namespace NorbleRoles

// A creature class: its material, how it moves, and its ability.
struct NorbleClassDef {
    std::string Id = "jelly";
    NorbleMaterialKind Material = NorbleMaterialKind::Jelly;
    ::Rarity Rarity = ::Rarity::Common;
    NorbleRole Role = NorbleRole::Control;
    int Order = 0;
    float MaxSpeed = 5.4f, Acceleration = 30, Mass = 1, DashSpeed = 13, DashCooldown = 1.1f;
    AbilityKind Ability = AbilityKind::BounceWave;
    float AbilityCooldown = 8, AbilityDuration = 0, AbilityRadius = 0, AbilityPower = 0, AbilityExtra = 0;
    std::string Portrait, VariantPortrait;
    Color VariantBase, VariantDeep{0.5f, 0.5f, 0.5f}, VariantRim, VariantPatternA, VariantPatternB, VariantAccent;
    int EggWeight = 1; // chance to hatch, relative to other classes of the same rarity

    std::string NameKey() const { return NorbleStyle::LabelKey(Material); }
    std::string AbilityNameKey() const { return "ability." + Id; }
    std::string AbilityDescKey() const { return "ability." + Id + ".desc"; }
    std::string VariantNameKey() const { return "variant." + Id; }
    std::string RoleKey() const { return NorbleRoles::Key(Role); }
    NorbleRole Beats() const { return NorbleRoles::Beats(Role); }
    NorbleRole LosesTo() const { return NorbleRoles::LosesTo(Role); }
    void Describe(RecordFields& field);
};

// A creature's statistics in play, with the bonus of its level applied.
struct NorbleStats {
    float MaxSpeed = 0, Acceleration = 0, Mass = 0, DashSpeed = 0, DashCooldown = 0;
    float AbilityCooldown = 0, AbilityDuration = 0, AbilityRadius = 0, AbilityPower = 0, AbilityExtra = 0;
    float Bonus = 0;
};

struct EggDef {
    std::string Id = "common", NameKey = "egg.common";
    int Order = 0;
    ::Rarity Rarity = ::Rarity::Common;
    Currency PriceCurrency = Currency::Damla;
    int PriceAmount = 300;
    std::vector<int> Odds{70, 24, 5, 1}; // chance of each rarity in percent, from Common to Legendary
    std::string Art = "Quorbel/Shop/Egg_Common", ShellTop = "Quorbel/Eggs/Egg_Common_Top",
                ShellBottom = "Quorbel/Eggs/Egg_Common_Bottom";
    Color Glow{0.6f, 1, 0.8f};
    bool DailyChest = false;
    int DamlaMin = 0, DamlaMax = 0; // bonus currency in the daily chest

    ::Price Price() const { return {PriceCurrency, PriceAmount}; }
    bool IsFree() const { return DailyChest || PriceAmount <= 0; }
    int OddsOf(::Rarity rarity) const;
    void Describe(RecordFields& field);
};

// Tuning values of the creature collection: levels, merging, prices, abilities.
struct NorbleCollectionConfig {
    std::string StarterClass = "jelly";
    int MaxLevel = 5, MergeCount = 3;
    float BonusPerLevel = 0.015f, MaxBonus = 0.06f;
    int VariantLevel = 2, GlowLevel = 3, AuraLevel = 4, StarEyesLevel = 5;
    std::vector<Currency> CopyCurrency{Currency::Damla, Currency::Damla, Currency::Damla, Currency::Kristal};
    std::vector<int> CopyPrice{120, 300, 700, 60}; // price of one copy for each rarity
    int DealDiscount = 25;                         // percent off for the daily deal
    float AbilityStartCooldown = 0.5f;             // an ability starts a round with this share of its cooldown left
    float CounterAdvantage = 1.15f, CounterPenalty = 0.87f;
    int BotMinLevel = 1, BotMaxLevel = 3;

    float BonusAt(int level) const;
    float CounterFactor(NorbleRole attacker, NorbleRole victim) const;
    Price CopyPriceOf(Rarity rarity) const;
    void Describe(RecordFields& field);
};

namespace NorbleClasses {
inline constexpr std::string_view Folder = "Quorbel/Norbles";

const std::vector<NorbleClassDef>& All(); // all creature classes, sorted by Order
const std::vector<EggDef>& Eggs();        // all eggs in the shop, without the daily chest
const EggDef* DailyChest();
const NorbleCollectionConfig& Config();
inline int MaxLevel() { return Config().MaxLevel; }
const NorbleClassDef* Find(std::string_view id);
const NorbleClassDef& OrDefault(std::string_view id);
const EggDef* FindEgg(std::string_view id);
NorbleStats StatsFor(const NorbleClassDef& def, int level);

// Fill of the bars on a collection card, 0..1.
float SpeedRating(float maxSpeed);
float MassRating(float mass);
float DashRating(float dashSpeed);
float AbilityRating(float cooldown);
float Rate(float value, float min, float max);

bool HasVariant(int level);
bool HasGlow(int level);
bool HasAura(int level);
bool HasStarEyes(int level);
NorbleStyle BuildStyle(std::string_view classId, std::string_view colorId, int level, bool variant);
void ApplyVariant(NorbleStyle& style, const NorbleClassDef& def);
Color Accent(std::string_view classId, std::string_view colorId, bool variant);
Sprite* Portrait(std::string_view classId, std::string_view colorId, bool variant);

float HatchChance(const EggDef& egg, const NorbleClassDef& def);
const NorbleClassDef& Roll(const EggDef& egg, SeededRandom& random);
void ResetStatics();
} // namespace NorbleClasses

namespace NorbleClassDefaults {
std::vector<NorbleClassDef> CreateClasses();
std::vector<EggDef> CreateEggs();
NorbleCollectionConfig CreateConfig();
} // namespace NorbleClassDefaults
