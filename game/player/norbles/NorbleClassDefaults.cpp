/*
 * Holds the built-in creature classes, their variant colours and the eggs as constant tables, and
 * turns them into the definitions the catalogue uses when it has loaded none of that kind.
 * CreateClasses joins the class and variant tables by row number, while CreateEggs builds the eggs
 * and then finishes the last one as the daily chest. Both number their results by position, so the
 * order of the rows becomes the Order of the definitions. No state is kept: each call builds a new
 * vector.
 */
#include "game/player/norbles/NorbleClasses.h"

#include <array>
#include <fmt/format.h>

namespace {
using enum NorbleMaterialKind;
using enum Rarity;
using enum NorbleRole;
using enum AbilityKind;

// Rows are filled by position, so a new member needs a value at the same place in each row of
// Classes. The type is written ::Rarity because the member of that name hides it inside the
// struct.
struct ClassRow {
    const char *Id, *Picture;
    NorbleMaterialKind Material;
    ::Rarity Rarity;
    NorbleRole Role;
    float MaxSpeed, Acceleration, Mass, DashSpeed, DashCooldown;
    AbilityKind Ability;
    float AbilityCooldown, AbilityDuration, AbilityRadius, AbilityPower, AbilityExtra;
};
// There is no id here, so a row's place in Variants is its only link to a class.
struct VariantRow {
    Color Base, Deep, Rim, PatternA, PatternB, Accent;
};
// Price holds currency and amount together; CreateEggs splits them into the two fields of EggDef.
struct EggRow {
    const char *Id, *Art;
    ::Rarity Rarity;
    ::Price Price;
    // Indexed by the value of Rarity, Common first. Each row adds up to 100, as 70 + 24 + 5 + 1
    // does, so the chances cover a whole roll.
    std::array<int, 4> Odds;
    Color Glow;
};

// clang-format off
constexpr ClassRow Classes[] = {
//   id        picture   kind    rarity     role     speed  accel mass   dash   every  ability      every lasts  radius power  extra
    {"jelly",  "Jelly",  Jelly,  Common,    Control, 5.35f, 31,   1.16f, 13.0f, 1.00f, BounceWave,  5.5f, 0,     3.4f,  17,    0.5f},
    {"chrome", "Chrome", Chrome, Common,    Heavy,   4.95f, 26,   1.30f, 12.4f, 1.20f, IronBody,    9.0f, 2,     0,     2.2f,  0.75f},
    {"pearl",  "Pearl",  Pearl,  Rare,      Heavy,   5.05f, 27,   1.24f, 12.6f, 1.15f, PearlShield, 8.0f, 2.8f,  0,     1.1f,  0.8f},
    {"water",  "Water",  Water,  Rare,      Agile,   5.80f, 36,   0.85f, 12.8f, 1.00f, WaterJet,    7.5f, 0.3f,  0,     13.5f, 0},
    {"ink",    "Ink",    Ink,    Epic,      Agile,   6.00f, 35,   0.87f, 13.0f, 1.00f, InkPool,     7.0f, 4.5f,  2,     0.65f, 1.2f},
    {"lava",   "Lava",   Lava,   Epic,      Striker, 5.40f, 30,   1.16f, 13.8f, 1.20f, Meteor,      8.0f, 0.26f, 0,     1.25f, 1.1f},
    {"galaxy", "Galaxy", Galaxy, Legendary, Control, 5.40f, 30,   1.14f, 13.2f, 1.10f, BlackHole,   6.5f, 1.5f,  3.7f,  35,    3},
    {"gold",   "Gold",   Gold,   Legendary, Striker, 5.30f, 28,   1.18f, 13.5f, 1.20f, GoldRush,    9.0f, 1,     0,     1.35f, 1.5f},
};

// Keep these rows in the order of Classes. The check below compares only the number of rows, so
// swapping two classes without their colours would still compile and give both the wrong look.
constexpr VariantRow Variants[] = {
//                base                   deep                   rim                    pattern a              pattern b              accent
    /* jelly  */ {{1.00f, 0.55f, 0.85f}, {0.22f, 0.50f, 1.00f}, {1.00f, 0.90f, 1.00f}, {1.00f, 1.00f, 1.00f}, {0.80f, 0.95f, 1.00f}, {1.00f, 0.55f, 0.85f}},
    /* chrome */ {{1.00f, 0.80f, 0.78f}, {0.72f, 0.42f, 0.42f}, {1.00f, 0.92f, 0.90f}, {1.00f, 1.00f, 1.00f}, {1.00f, 1.00f, 1.00f}, {1.00f, 0.70f, 0.72f}},
    /* pearl  */ {{0.30f, 0.29f, 0.40f}, {0.08f, 0.07f, 0.13f}, {0.85f, 0.75f, 1.00f}, {1.00f, 1.00f, 1.00f}, {1.00f, 1.00f, 1.00f}, {0.62f, 0.52f, 0.92f}},
    /* water  */ {{0.40f, 1.00f, 0.35f}, {0.05f, 0.45f, 0.12f}, {0.85f, 1.00f, 0.70f}, {0.85f, 1.00f, 0.70f}, {1.00f, 1.00f, 1.00f}, {0.45f, 1.00f, 0.40f}},
    /* ink    */ {{0.28f, 0.09f, 0.42f}, {0.06f, 0.01f, 0.10f}, {0.85f, 0.50f, 1.00f}, {1.00f, 1.00f, 1.00f}, {1.00f, 1.00f, 1.00f}, {0.65f, 0.30f, 0.95f}},
    /* lava   */ {{0.10f, 0.32f, 0.95f}, {0.02f, 0.04f, 0.22f}, {0.50f, 0.80f, 1.00f}, {0.65f, 0.95f, 1.00f}, {0.20f, 0.55f, 1.00f}, {0.30f, 0.65f, 1.00f}},
    /* galaxy */ {{0.90f, 0.25f, 0.60f}, {0.22f, 0.03f, 0.20f}, {1.00f, 0.65f, 0.85f}, {0.35f, 1.00f, 0.90f}, {1.00f, 0.85f, 0.35f}, {1.00f, 0.45f, 0.75f}},
    /* gold   */ {{1.00f, 0.50f, 0.30f}, {0.62f, 0.14f, 0.06f}, {1.00f, 0.80f, 0.60f}, {1.00f, 0.85f, 0.70f}, {1.00f, 0.60f, 0.40f}, {1.00f, 0.55f, 0.30f}},
};
// With fewer colour rows than classes, Variants[order] in CreateClasses would read past the end of
// the table.
static_assert(std::size(Variants) == std::size(Classes));

// The chest has to stay the last row, since CreateEggs turns eggs.back() into the daily chest.
constexpr EggRow Eggs[] = {
//   id        art           rarity     price                percent by rarity glow
    {"common", "Egg_Common", Common,    Price::Damla(300),   {70, 24, 5, 1},   {0.55f, 1.00f, 0.80f}},
    {"rare",   "Egg_Rare",   Epic,      Price::Damla(1000),  {30, 45, 19, 6},  {0.80f, 0.55f, 1.00f}},
    {"legend", "Egg_Legend", Legendary, Price::Kristal(120), {0, 40, 42, 18},  {1.00f, 0.85f, 0.35f}},
    {"chest",  "Gift",       Rare,      Price::Damla(0),     {78, 18, 4, 0},   {1.00f, 0.75f, 0.90f}},
};
// clang-format on
} // namespace

// EggWeight isn't set, so it stays 1 for each class. With two classes of each rarity, both get
// half of its percentage: jelly hatches from the "common" egg with a chance of 70% / 2 = 35%.
std::vector<NorbleClassDef> NorbleClassDefaults::CreateClasses() {
    std::vector<NorbleClassDef> classes;
    for (const ClassRow& row : Classes) {
        // Read before push_back, so it is the index of the current row: 0 for jelly, 7 for gold.
        const std::size_t order = classes.size();
        const VariantRow& variant = Variants[order];
        const std::string portrait = fmt::format("Quorbel/Skins/Skin_{}", row.Picture);
        // Designated initializers must follow the order in which NorbleClassDef declares its
        // members.
        classes.push_back({
            .Id = row.Id,
            .Material = row.Material,
            .Rarity = row.Rarity,
            .Role = row.Role,
            .Order = static_cast<int>(order),
            .MaxSpeed = row.MaxSpeed,
            .Acceleration = row.Acceleration,
            .Mass = row.Mass,
            .DashSpeed = row.DashSpeed,
            .DashCooldown = row.DashCooldown,
            .Ability = row.Ability,
            .AbilityCooldown = row.AbilityCooldown,
            .AbilityDuration = row.AbilityDuration,
            .AbilityRadius = row.AbilityRadius,
            .AbilityPower = row.AbilityPower,
            .AbilityExtra = row.AbilityExtra,
            // Jelly creatures have a portrait for each colour instead.
            .Portrait = row.Material == Jelly ? std::string() : portrait,
            .VariantPortrait = portrait + "_Alt",
            .VariantBase = variant.Base,
            .VariantDeep = variant.Deep,
            .VariantRim = variant.Rim,
            .VariantPatternA = variant.PatternA,
            .VariantPatternB = variant.PatternB,
            .VariantAccent = variant.Accent,
        });
    }
    return classes;
}

// Order is taken from eggs.size() before the new egg is added, which numbers the eggs 0 to 3.
std::vector<EggDef> NorbleClassDefaults::CreateEggs() {
    std::vector<EggDef> eggs;
    for (const EggRow& row : Eggs)
        eggs.push_back({.Id = row.Id,
                        .NameKey = fmt::format("egg.{}", row.Id),
                        .Order = static_cast<int>(eggs.size()),
                        .Rarity = row.Rarity,
                        .PriceCurrency = row.Price.Currency,
                        .PriceAmount = row.Price.Amount,
                        .Odds = {row.Odds.begin(), row.Odds.end()},
                        .Art = fmt::format("Quorbel/Shop/{}", row.Art),
                        .ShellTop = fmt::format("Quorbel/Eggs/{}_Top", row.Art),
                        .ShellBottom = fmt::format("Quorbel/Eggs/{}_Bottom", row.Art),
                        .Glow = row.Glow});
    // The loop gave the chest shell paths made from its art name, "Gift_Top" and "Gift_Bottom";
    // these are replaced here.
    EggDef& chest = eggs.back();
    chest.ShellTop = "Quorbel/Eggs/Chest_Lid";
    chest.ShellBottom = "Quorbel/Eggs/Chest_Box";
    // NorbleClasses sorts the egg out of the shop list by this flag, and IsFree reports it as
    // free.
    chest.DailyChest = true;
    chest.DamlaMin = 30;
    chest.DamlaMax = 80;
    return eggs;
}

// The empty braces leave each value at the default written in NorbleCollectionConfig.
NorbleCollectionConfig NorbleClassDefaults::CreateConfig() { return {}; }
