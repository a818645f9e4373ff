/*
 * Loads the catalogue of creature classes, eggs and tuning values once, on first use, and answers
 * questions about it: lookups, statistics by level, looks and hatching chances. Each accessor goes
 * through Loaded, which fills the shared `loaded` on demand from data files or, for a kind with no
 * files, from NorbleClassDefaults. Lookups by class id mostly go through OrDefault, so an unknown
 * id still gives a usable class. References and pointers into the catalogue stay valid only until
 * ResetStatics drops it.
 */
#include "game/player/norbles/NorbleClasses.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "game/player/DataFiles.h"
#include "game/player/Lists.h"
#include "game/player/cosmetics/SkinCatalog.h"

namespace {
struct Catalogue {
    std::vector<NorbleClassDef> Classes;
    std::vector<EggDef> Eggs;
    // Kept apart from Eggs so that the shop and its daily deal can't offer the chest. Empty when
    // no egg is marked as DailyChest.
    std::optional<EggDef> Chest;
    NorbleCollectionConfig Config;
};
// Empty until the first access and again after ResetStatics, which makes the next access load
// anew.
std::optional<Catalogue> loaded;

// std::sort isn't stable, so rows with the same Order may end up in either order. Give them
// different values where the sequence matters.
template <class T> void SortByOrder(std::vector<T>& rows) {
    std::sort(rows.begin(), rows.end(), [](const T& one, const T& other) { return one.Order < other.Order; });
}

// Must not call All, Eggs, Config or anything else that goes through Loaded: `loaded` is still
// empty at this point, so the call would start Load again without end.
Catalogue Load() {
    Catalogue catalogue;
    catalogue.Classes = DataFiles::Load<NorbleClassDef>(NorbleClasses::Folder, "Class_");
    if (catalogue.Classes.empty()) {
        Log::Warning("[Quorbel] Norble sınıf asset'leri yok (Resources/Quorbel/Norbles); varsayılanlar kullanılıyor.");
        // The defaults replace the whole list only when no class was loaded; they don't fill gaps
        // in a partial set. This also keeps All from being empty, which OrDefault relies on.
        catalogue.Classes = NorbleClassDefaults::CreateClasses();
    }
    SortByOrder(catalogue.Classes);

    std::vector<EggDef> eggs = DataFiles::Load<EggDef>(NorbleClasses::Folder, "Egg_");
    if (eggs.empty()) eggs = NorbleClassDefaults::CreateEggs();
    SortByOrder(eggs);
    // If several eggs are marked as daily chest, the last one by Order wins. The others keep their
    // sorted order.
    for (EggDef& egg : eggs)
        if (egg.DailyChest)
            catalogue.Chest = std::move(egg);
        else
            catalogue.Eggs.push_back(std::move(egg));

    const auto configs = DataFiles::Load<NorbleCollectionConfig>(NorbleClasses::Folder, "NorbleCollection");
    catalogue.Config = configs.empty() ? NorbleClassDefaults::CreateConfig() : configs.front();
    return catalogue;
}

const Catalogue& Loaded() {
    if (!loaded) loaded = Load();
    return *loaded;
}

const Statics::Entry reset{&NorbleClasses::ResetStatics};
} // namespace

void NorbleClasses::ResetStatics() { loaded.reset(); }

const std::vector<NorbleClassDef>& NorbleClasses::All() { return Loaded().Classes; }
const std::vector<EggDef>& NorbleClasses::Eggs() { return Loaded().Eggs; }
const EggDef* NorbleClasses::DailyChest() { return Loaded().Chest ? &*Loaded().Chest : nullptr; }
const NorbleCollectionConfig& NorbleClasses::Config() { return Loaded().Config; }

const NorbleClassDef* NorbleClasses::Find(std::string_view id) { return FindById(All(), id); }

// Tries the wanted class, then the starter class, then the first class by Order. The last step
// can't fail, since Load leaves at least one class.
const NorbleClassDef& NorbleClasses::OrDefault(std::string_view id) {
    if (const NorbleClassDef* wanted = Find(id)) return *wanted;
    if (const NorbleClassDef* starter = Find(Config().StarterClass)) return *starter;
    return All().front();
}

// The chest isn't part of Eggs, so it has to be compared separately.
const EggDef* NorbleClasses::FindEgg(std::string_view id) {
    const EggDef* chest = DailyChest();
    return chest && chest->Id == id ? chest : FindById(Eggs(), id);
}

// The bonus raises movement values and shortens both cooldowns, but leaves the ability's duration,
// radius, power and extra as they are. With a bonus of 0.06, a MaxSpeed of 4.95 becomes 5.247 and
// an AbilityCooldown of 9 becomes 8.46.
NorbleStats NorbleClasses::StatsFor(const NorbleClassDef& def, int level) {
    const float bonus = Config().BonusAt(level);
    return {.MaxSpeed = def.MaxSpeed * (1 + bonus),
            .Acceleration = def.Acceleration * (1 + bonus),
            .Mass = def.Mass * (1 + bonus),
            .DashSpeed = def.DashSpeed * (1 + bonus),
            .DashCooldown = def.DashCooldown * (1 - bonus),
            .AbilityCooldown = def.AbilityCooldown * (1 - bonus),
            .AbilityDuration = def.AbilityDuration,
            .AbilityRadius = def.AbilityRadius,
            .AbilityPower = def.AbilityPower,
            .AbilityExtra = def.AbilityExtra,
            .Bonus = bonus};
}

float NorbleClasses::SpeedRating(float maxSpeed) { return Rate(maxSpeed, 4.3f, 6.7f); }
float NorbleClasses::MassRating(float mass) { return Rate(mass, 0.65f, 1.6f); }
float NorbleClasses::DashRating(float dashSpeed) { return Rate(dashSpeed, 11.2f, 16); }
float NorbleClasses::AbilityRating(float cooldown) { return Rate(-cooldown, -11.5f, -3.5f); }
// Values outside the range give an empty or full bar. `min` and `max` must differ, as their
// difference is the divisor.
float NorbleClasses::Rate(float value, float min, float max) { return Clamp01((value - min) / (max - min)); }

bool NorbleClasses::HasVariant(int level) { return level >= Config().VariantLevel; }
bool NorbleClasses::HasGlow(int level) { return level >= Config().GlowLevel; }
bool NorbleClasses::HasAura(int level) { return level >= Config().AuraLevel; }
bool NorbleClasses::HasStarEyes(int level) { return level >= Config().StarEyesLevel; }

// A wish for the variant is ignored while the level is too low for it. The variant must be applied
// before the glow: the glow brightens whichever rim colour is set, and ApplyVariant would
// overwrite that.
NorbleStyle NorbleClasses::BuildStyle(std::string_view classId, std::string_view colorId, int level, bool variant) {
    const NorbleClassDef& def = OrDefault(classId);
    NorbleStyle style = SkinCatalog::BuildStyle(def.Id, colorId);
    if (variant && HasVariant(level)) ApplyVariant(style, def);
    if (HasGlow(level)) {
        style.RimColor = Lerp(style.RimColor, Color::White, 0.25f);
        style.RimIntensity += 0.3f;
        // Raised to 0.45 first, so even a material without inner glow ends up with at least 0.75.
        style.InnerGlow = std::max(style.InnerGlow, 0.45f) + 0.3f;
    }
    return style;
}

// Replaces only colours; the rest of the material's style stays. Base and accent are made opaque
// whatever alpha the data has.
void NorbleClasses::ApplyVariant(NorbleStyle& style, const NorbleClassDef& def) {
    style.BaseColor = def.VariantBase.WithAlpha(1);
    style.DeepColor = def.VariantDeep;
    style.RimColor = def.VariantRim;
    style.PatternColorA = def.VariantPatternA;
    style.PatternColorB = def.VariantPatternB;
    style.AccentColor = def.VariantAccent.WithAlpha(1);
}

// Has no level to check, unlike BuildStyle, so the caller decides whether the variant applies.
Color NorbleClasses::Accent(std::string_view classId, std::string_view colorId, bool variant) {
    const NorbleClassDef& def = OrDefault(classId);
    return variant ? def.VariantAccent : SkinCatalog::Accent(def.Id, colorId);
}

// A variant without a picture of its own falls back to the class's normal portrait.
Sprite* NorbleClasses::Portrait(std::string_view classId, std::string_view colorId, bool variant) {
    const NorbleClassDef& def = OrDefault(classId);
    Sprite* picture = variant ? SkinCatalog::LoadPortraitOrNull(def.VariantPortrait) : nullptr;
    return picture ? picture : SkinCatalog::Portrait(def.Id, colorId);
}

// The egg's percentage for the rarity is shared among its classes by weight. At 70% and weights 3
// and 1, the chances are 0.525 and 0.175. Negative weights count as 0.
float NorbleClasses::HatchChance(const EggDef& egg, const NorbleClassDef& def) {
    int sum = 0;
    for (const NorbleClassDef& other : All())
        if (other.Rarity == def.Rarity) sum += std::max(other.EggWeight, 0);
    if (sum == 0) return 0;
    return static_cast<float>(egg.OddsOf(def.Rarity)) / 100 * static_cast<float>(std::max(def.EggWeight, 0))
           / static_cast<float>(sum);
}

// Adds up the chances in catalogue order and takes the first class whose running sum exceeds the
// drawn number. With the default "common" egg the sums run 0.35 for jelly, 0.70 for chrome and
// 0.82 for pearl, so a draw of 0.75 gives pearl.
const NorbleClassDef& NorbleClasses::Roll(const EggDef& egg, SeededRandom& random) {
    const auto drawn = static_cast<float>(random.NextDouble());
    const NorbleClassDef* last = nullptr; // the result, even if rounding leaves the sum of all chances below `drawn`
    float sum = 0;
    for (const NorbleClassDef& def : All()) {
        const float chance = HatchChance(egg, def);
        // Keeps `last` from ending on a class this egg can't give, such as a Legendary one when
        // the chest's odds for that are 0.
        if (chance <= 0) continue;
        sum += chance;
        last = &def;
        if (drawn < sum) break;
    }
    // `last` is null only if no class had a chance above 0.
    return last ? *last : OrDefault({});
}

// The value of the rarity is the index into Odds. A list that is too short, or a negative entry,
// counts as 0%.
int EggDef::OddsOf(::Rarity rarity) const {
    const auto place = static_cast<std::size_t>(rarity);
    return place < Odds.size() ? std::max(Odds[place], 0) : 0;
}

// A new member of NorbleClassDef needs a call here too, or code that works through Describe won't
// see it.
void NorbleClassDef::Describe(RecordFields& field) {
    field("Id", Id);
    field("Material", Material, NorbleMaterialKind::Ink);
    field("Rarity", Rarity, ::Rarity::Legendary);
    field("Role", Role, NorbleRole::Control);
    field("Order", Order);
    field("MaxSpeed", MaxSpeed);
    field("Acceleration", Acceleration);
    field("Mass", Mass);
    field("DashSpeed", DashSpeed);
    field("DashCooldown", DashCooldown);
    field("Ability", Ability, AbilityKind::InkPool);
    field("AbilityCooldown", AbilityCooldown);
    field("AbilityDuration", AbilityDuration);
    field("AbilityRadius", AbilityRadius);
    field("AbilityPower", AbilityPower);
    field("AbilityExtra", AbilityExtra);
    field("Portrait", Portrait);
    field("VariantPortrait", VariantPortrait);
    DataFiles::Describe(field, "VariantBase", VariantBase);
    DataFiles::Describe(field, "VariantDeep", VariantDeep);
    DataFiles::Describe(field, "VariantRim", VariantRim);
    DataFiles::Describe(field, "VariantPatternA", VariantPatternA);
    DataFiles::Describe(field, "VariantPatternB", VariantPatternB);
    DataFiles::Describe(field, "VariantAccent", VariantAccent);
    field("EggWeight", EggWeight);
}

void EggDef::Describe(RecordFields& field) {
    field("Id", Id);
    field("NameKey", NameKey);
    field("Order", Order);
    field("Rarity", Rarity, ::Rarity::Legendary);
    field("PriceCurrency", PriceCurrency, Currency::Kristal);
    field("PriceAmount", PriceAmount);
    field("Odds", Odds);
    field("Art", Art);
    field("ShellTop", ShellTop);
    field("ShellBottom", ShellBottom);
    DataFiles::Describe(field, "Glow", Glow);
    field("DailyChest", DailyChest);
    field("DamlaMin", DamlaMin);
    field("DamlaMax", DamlaMax);
}
