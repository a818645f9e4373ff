/*
 * Builds the complete item list in code from five constant tables, one for each slot. Create walks
 * the tables slot by slot and hands each row to ItemList, which copies the fields that the row
 * types share and numbers the rows within their slot. Create then sets the fields that belong to
 * that slot alone, such as the eye design or the pattern colours. Fields that no step sets keep
 * the defaults of CosmeticDef. A row's position in its table becomes its Order, so moving a row
 * also moves the item.
 */
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <fmt/format.h>

namespace {
using enum Rarity;

// How the player gets an item: from the start, at a level, or bought.
struct Origin {
    // The helpers below set a price or a level, not both; the other keeps its default. Source
    // tells which of the two counts.
    CosmeticSource Source = CosmeticSource::Starter;
    ::Price Price;
    int Level = 0;
};
// A default Origin is already a starter item, with no level and the default price.
constexpr Origin Starter;
// Level(6) gives {Level, {}, 6}; the empty braces keep the price at its default.
constexpr Origin Level(int level) { return {CosmeticSource::Level, {}, level}; }
// The level stays 0 for shop items. Buying does not look at it, so a price is the only condition.
constexpr Origin Damla(int amount) { return {CosmeticSource::Shop, Price::Damla(amount)}; }
constexpr Origin Kristal(int amount) { return {CosmeticSource::Shop, Price::Kristal(amount)}; }

constexpr Color Hex(unsigned rgb) {
    const auto channel = [rgb](int shift) { return static_cast<float>(rgb >> shift & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0)};
}

// ItemList::Add is a template that reads Id, Rarity and Origin by name, so every row type must
// keep these three members. Art is the shared ending of the mesh name and of both picture paths.
struct ModelRow {
    const char *Id, *Art;
    ::Rarity Rarity;
    ::Origin Origin;
    // AddModel copies this value for every model, so a row without a latitude gets this default
    // and not the one in CosmeticDef.
    float Latitude = 4.3f; // how high on the body an accessory sits, see JellyBody
};
struct EyesRow {
    const char* Id;
    ::Rarity Rarity;
    ::Origin Origin;
    EyeDesign Design;
};
struct MouthRow {
    const char* Id;
    ::Rarity Rarity;
    ::Origin Origin;
    MouthDesign Design;
};
struct SkinRow {
    const char* Id;
    SkinPattern Pattern;
    ::Rarity Rarity;
    ::Origin Origin;
    unsigned A, B, C;
    // The tables fill the members by position. A row may stop after Strength and so have no glow
    // or scrolling, but a row that scrolls must also give a glow.
    float Scale, Strength, Glow = 0;
    Vec2 Scroll{0.0f};
};

// clang-format off
constexpr ModelRow Hats[] = {
    {"hat.party",        "Hat_Party",       Common,    Level(2)},
    {"hat.cap",          "Hat_Cap",         Common,    Damla(180)},
    {"hat.beanie",       "Hat_Beanie",      Common,    Damla(220)},
    {"hat.cat_ears",     "Hat_CatEars",     Rare,      Level(6)},
    {"hat.chef",         "Hat_Chef",        Rare,      Damla(420)},
    {"hat.bunny",        "Hat_Bunny",       Rare,      Damla(480)},
    {"hat.propeller",    "Hat_Propeller",   Rare,      Damla(520)},
    {"hat.top_hat",      "Hat_TopHat",      Rare,      Damla(560)},
    {"hat.antenna",      "Hat_Antenna",     Rare,      Level(15)},
    {"hat.cowboy",       "Hat_Cowboy",      Epic,      Damla(1200)},
    {"hat.devil",        "Hat_Devil",       Epic,      Damla(1350)},
    {"hat.flower_crown", "Hat_FlowerCrown", Epic,      Level(10)},
    {"hat.viking",       "Hat_Viking",      Epic,      Kristal(60)},
    {"hat.wizard",       "Hat_Wizard",      Epic,      Kristal(70)},
    {"hat.halo",         "Hat_Halo",        Legendary, Kristal(160)},
    {"hat.crown",        "Hat_Crown",       Legendary, Kristal(200)},
};

constexpr ModelRow Accessories[] = {
    {"acc.clown_nose",    "Acc_ClownNose",    Common, Damla(150),  3.8f},
    {"acc.mustache",      "Acc_Mustache",     Common, Damla(240),  3.55f},
    {"acc.round_glasses", "Acc_RoundGlasses", Common, Level(8)},
    {"acc.eyepatch",      "Acc_EyePatch",     Rare,   Damla(380)},
    {"acc.sunglasses",    "Acc_Sunglasses",   Rare,   Damla(450)},
    {"acc.monocle",       "Acc_Monocle",      Rare,   Damla(520)},
    {"acc.heart_glasses", "Acc_HeartGlasses", Epic,   Kristal(55)},
    {"acc.star_glasses",  "Acc_StarGlasses",  Epic,   Level(25)},
};

// The starter row has the same id as CosmeticCatalog::ClassicEyes, so rename both together.
// Starters count as owned without an entry in the profile.
constexpr EyesRow Eyes[] = {
    {"eyes.classic", Common,    Starter,      EyeDesign::Classic},
    {"eyes.dot",     Common,    Level(5),     EyeDesign::Dot},
    {"eyes.sleepy",  Common,    Damla(200),   EyeDesign::Sleepy},
    {"eyes.lashes",  Rare,      Damla(400),   EyeDesign::Lashes},
    {"eyes.angry",   Rare,      Damla(420),   EyeDesign::Angry},
    {"eyes.cat",     Rare,      Damla(450),   EyeDesign::Cat},
    {"eyes.sparkle", Epic,      Level(12),    EyeDesign::Sparkle},
    {"eyes.button",  Epic,      Damla(1100),  EyeDesign::Button},
    {"eyes.heart",   Epic,      Damla(1250),  EyeDesign::Heart},
    {"eyes.googly",  Epic,      Kristal(50),  EyeDesign::Googly},
    {"eyes.monster", Epic,      Kristal(65),  EyeDesign::Monster},
    {"eyes.robot",   Legendary, Kristal(140), EyeDesign::Robot},
    {"eyes.hypno",   Legendary, Kristal(150), EyeDesign::Hypno},
};

// Here the starter row has the id of CosmeticCatalog::ClassicMouth.
constexpr MouthRow Mouths[] = {
    {"mouth.smile",  Common, Starter,     MouthDesign::Smile},
    {"mouth.big",    Common, Level(3),    MouthDesign::Big},
    {"mouth.cat",    Common, Damla(180),  MouthDesign::Cat},
    {"mouth.tongue", Common, Damla(200),  MouthDesign::Tongue},
    {"mouth.buck",   Rare,   Damla(360),  MouthDesign::Buck},
    {"mouth.grin",   Rare,   Damla(380),  MouthDesign::Grin},
    {"mouth.kiss",   Rare,   Damla(420),  MouthDesign::Kiss},
    {"mouth.fangs",  Epic,   Damla(1000), MouthDesign::Fangs},
    {"mouth.shark",  Epic,   Kristal(50), MouthDesign::Shark},
};

// No skin is a starter, and the same holds for hats and accessories. The column headed "dense"
// fills Strength.
constexpr SkinRow Skins[] = {
//   id                 pattern                  rarity     origin        color a   color b   color c   scale  dense   glow   scroll
    {"skin.dots",       SkinPattern::Dots,       Common,    Level(4),     0xffffff, 0xffffff, 0xffffff, 1.6f,  0.85f},
    {"skin.stripes",    SkinPattern::Stripes,    Common,    Damla(250),   0xffffff, 0xffffff, 0xffffff, 4,     0.8f},
    {"skin.checker",    SkinPattern::Checker,    Common,    Damla(260),   0xffffff, 0x2b2340, 0xffffff, 1.4f,  0.55f},
    {"skin.camo",       SkinPattern::Camo,       Rare,      Damla(480),   0x5f8f3a, 0x3d5c2a, 0xa5b86a, 1.1f,  0.92f},
    {"skin.hearts",     SkinPattern::Hearts,     Rare,      Damla(520),   0xff4f8f, 0xffd1e3, 0xff8fbf, 1.4f,  0.95f},
    {"skin.cow",        SkinPattern::Cow,        Rare,      Damla(550),   0xfbf8f2, 0x2a2326, 0xffb3c7, 1.05f, 0.94f},
    {"skin.stars",      SkinPattern::Stars,      Rare,      Level(20),    0xffe14a, 0xfff6c2, 0xffb13a, 1.4f,  0.95f,  0.35f},
    {"skin.flowers",    SkinPattern::Flowers,    Epic,      Damla(1300),  0xffffff, 0xffd23a, 0xff7eb6, 1.3f,  0.95f},
    {"skin.tiger",      SkinPattern::Tiger,      Epic,      Damla(1400),  0xff9a2e, 0x1d1420, 0xffd7a0, 1,     0.95f},
    {"skin.sprinkles",  SkinPattern::Sprinkles,  Epic,      Kristal(60),  0xff5fa2, 0xffd23a, 0x4fd2ff, 1.5f,  1},
    {"skin.watermelon", SkinPattern::Watermelon, Epic,      Kristal(65),  0x3fbf4a, 0x1f6e2a, 0xff4a6a, 7,     0.96f},
    {"skin.rainbow",    SkinPattern::Rainbow,    Legendary, Level(30),    0xffffff, 0xffffff, 0xffffff, 1,     0.82f,  0.35f, {0, 0.12f}},
    {"skin.disco",      SkinPattern::Disco,      Legendary, Kristal(180), 0xff5ad8, 0x5ad8ff, 0xfff15a, 2.2f,  0.9f,   0.8f,  {0.05f, 0.02f}},
};
// clang-format on

class ItemList {
public:
    // The returned reference is good only until the next Add, because the vector may move its
    // items when it grows.
    template <class Row> CosmeticDef& Add(CosmeticSlot slot, const Row& row) {
        // Numbering restarts when the slot changes, so all rows of a slot must be added in one
        // run. The 16 hats get 0 to 15; the first accessory then finds a hat at the back and gets
        // 0 again.
        if (!items.empty() && items.back().Slot != slot) order = 0;
        // Designated initializers must stand in the order in which CosmeticDef declares its
        // members.
        return items.emplace_back(CosmeticDef{.Id = row.Id,
                                              .Slot = slot,
                                              .Rarity = row.Rarity,
                                              .Order = order++,
                                              .Source = row.Origin.Source,
                                              .Price = row.Origin.Price,
                                              .UnlockLevel = row.Origin.Level});
    }
    // The art name "Hat_Party" becomes the mesh "Cos_Hat_Party" and the icon
    // "Quorbel/Cosmetics/Icons/Hat_Party", so resources must follow this naming.
    CosmeticDef& AddModel(CosmeticSlot slot, const ModelRow& row) {
        CosmeticDef& item = Add(slot, row);
        item.Model = fmt::format("Cos_{}", row.Art);
        item.Icon = fmt::format("Quorbel/Cosmetics/Icons/{}", row.Art);
        item.Worn = fmt::format("Quorbel/Cosmetics/Worn/{}", row.Art);
        item.Latitude = row.Latitude;
        return item;
    }
    // Moves the items out, so call it last.
    std::vector<CosmeticDef> Take() { return std::move(items); }

private:
    std::vector<CosmeticDef> items;
    int order = 0;
};

// Sets up the few hats that have moving parts or hover.
void AddMotion(CosmeticDef& hat) {
    // Hats are matched by id. One that is renamed in the table but not here keeps its defaults and
    // stays still.
    if (hat.Id == "hat.propeller") {
        hat.Part = "Cos_Hat_Propeller_Part";
        hat.Motion = PartMotion::Spin;
        hat.PartPivot = {0, 0.34f, 0};
    } else if (hat.Id == "hat.antenna") {
        hat.Part = "Cos_Hat_Antenna_Part";
        hat.Motion = PartMotion::Sway;
        hat.PartPivot = {0, 0.04f, 0};
        // The propeller keeps the default speed of 1.
        hat.MotionSpeed = 1.4f;
    } else if (hat.Id == "hat.halo") {
        // Hovering is separate from Motion: the halo has no moving part and its Motion stays None.
        hat.Hover = true;
        hat.Jiggle = 0.5f;
    }
}
} // namespace

// The loops follow the order of CosmeticSlot, which gives the sorting by slot and then by Order
// that the catalogue promises.
std::vector<CosmeticDef> CosmeticDefaults::Create() {
    ItemList items;
    for (const ModelRow& row : Hats) AddMotion(items.AddModel(CosmeticSlot::Hat, row));
    // Accessories get no jiggle at all, while hats keep the default of 1, or 0.5 for the halo.
    for (const ModelRow& row : Accessories) items.AddModel(CosmeticSlot::Accessory, row).Jiggle = 0;
    for (const EyesRow& row : Eyes) items.Add(CosmeticSlot::Eyes, row).Eyes = row.Design;
    for (const MouthRow& row : Mouths) items.Add(CosmeticSlot::Mouth, row).Mouth = row.Design;
    for (const SkinRow& row : Skins) {
        // The reference may be used throughout this body because nothing else is added before the
        // next round.
        CosmeticDef& item = items.Add(CosmeticSlot::Skin, row);
        item.Pattern = row.Pattern;
        item.ColorA = Hex(row.A);
        item.ColorB = Hex(row.B);
        item.ColorC = Hex(row.C);
        item.PatternScale = row.Scale;
        item.PatternStrength = row.Strength;
        item.PatternGlow = row.Glow;
        item.PatternScroll = row.Scroll;
    }
    return items.Take();
}
