/*
 * Holds the fixed measurements and colour lists of the jelly textures and answers lookups in them.
 * A shape's enum value is the index of its name and its measurements. A colour can be matched to
 * the closest named one, checked against the colours a shape ships in, and then joined with shape
 * and state into a texture name. The returned views and references point to constant tables, so
 * they stay valid for the whole run.
 */
#include "game/ui/art/KitPieces.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// Must follow the order of KitShape, as must the measurements below, since both are read by the
// enum's value.
constexpr std::string_view ShapeNames[] = {"Pill",     "Bean",  "Hero",  "Badge", "WellPill",
                                           "WellBean", "Plate", "Field", "Fill"};

// clang-format off
constexpr KitSpec Specs[] = {
    // left, bottom, right, top  height  lip  face                edge  band
    {{185, 197, 185, 197},       204,    26,  {14, 42, 14, 16},   12,   32}, // measurements of KitShape::Pill
    {{201, 231, 201, 201},       296,    30,  {14, 42, 14, 16},   12,   34}, // measurements of KitShape::Bean
    {{209, 230, 209, 230},       270,    44,  {18, 60, 18, 18},   14,   48}, // measurements of KitShape::Hero
    {{165, 164, 165, 164},       138,    0,   {},                 0,    0},  // measurements of KitShape::Badge
    {{158, 155, 158, 155},       120,    0,   {},                 0,    0},  // measurements of KitShape::WellPill
    {{172, 172, 172, 172},       200,    0,   {},                 0,    0},  // measurements of KitShape::WellBean
    {{306, 328, 306, 306},       478,    22,  {48, 38, 48, 38},   30,   30}, // measurements of KitShape::Plate
    {{176, 182, 176, 182},       174,    14,  {32, 46, 32, 32},   6,    20}, // measurements of KitShape::Field
    {{151, 151, 151, 151},       106,    0,   {},                 0,    0},  // measurements of KitShape::Fill
};

constexpr KitPieces::NamedColor KitColors[] = {
    {"Green",  {0.18f, 0.85f, 0.29f}}, {"Gold",   {1.00f, 0.72f, 0.04f}}, {"Orange", {1.00f, 0.48f, 0.07f}},
    {"Pink",   {1.00f, 0.27f, 0.66f}}, {"Red",    {1.00f, 0.18f, 0.27f}}, {"Blue",   {0.12f, 0.56f, 1.00f}},
    {"Cyan",   {0.07f, 0.78f, 0.96f}}, {"Purple", {0.55f, 0.24f, 1.00f}}, {"Grey",   {0.56f, 0.59f, 0.71f}},
    {"Navy",   {0.14f, 0.34f, 0.85f}}, {"Ink",    {0.09f, 0.20f, 0.51f}}, {"Jade",   {0.21f, 0.58f, 0.40f}},
    {"White",  {0.97f, 0.97f, 1.00f}},
};
// Holds the same thirteen names as the table above, but starts with Navy, because the first entry
// serves as the replacement.
constexpr std::string_view AllColors[] = {"Navy", "Blue", "Purple", "Gold", "Orange", "Red",  "Green",
                                          "Jade", "Pink", "Cyan",   "Grey", "White",  "Ink"};
// Has no Navy, Grey, White or Ink, so a name found among all kit colours may not exist for a fill.
constexpr std::string_view FillColors[] = {"Green", "Jade", "Gold", "Blue", "Pink", "Cyan", "Purple", "Orange", "Red"};
constexpr std::string_view FieldColors[] = {"Navy"}, WellColors[] = {"Light", "Dark"};

// Names shared with the kit have their own reference values here, and Teal, Mint and Glass exist
// just in this table.
constexpr KitPieces::NamedColor JellyColors[] = {
    {"Green",  {0.20f, 0.78f, 0.30f}}, {"Gold",   {1.00f, 0.68f, 0.12f}}, {"Blue",  {0.20f, 0.50f, 0.98f}},
    {"Pink",   {0.96f, 0.34f, 0.68f}}, {"Red",    {0.92f, 0.16f, 0.32f}}, {"Purple", {0.50f, 0.24f, 0.96f}},
    {"Teal",   {0.12f, 0.66f, 0.84f}}, {"Orange", {1.00f, 0.48f, 0.14f}}, {"Mint",  {0.16f, 0.76f, 0.58f}},
    {"Grey",   {0.62f, 0.61f, 0.70f}}, {"White",  {0.96f, 0.96f, 1.00f}}, {"Glass", {0.16f, 0.10f, 0.34f}},
};
// clang-format on
} // namespace

std::string_view KitPieces::NameOf(KitShape shape) { return ShapeNames[static_cast<std::size_t>(shape)]; }
const KitSpec& KitPieces::SpecOf(KitShape shape) { return Specs[static_cast<std::size_t>(shape)]; }
std::span<const KitPieces::NamedColor> KitPieces::Colors() { return KitColors; }

// Compares squared distances in red, green and blue, which rank like true distances; alpha is
// ignored. For (0.9, 0.7, 0.1) Gold scores about 0.014 and Orange about 0.059, so Gold wins. On a
// tie the earlier entry wins. The span must not be empty, since the result is read without a
// check.
std::string_view KitPieces::Nearest(std::span<const NamedColor> colors, Color wanted) {
    const auto distance = [&](const NamedColor& color) {
        const Vec3 off(color.Reference.R - wanted.R, color.Reference.G - wanted.G, color.Reference.B - wanted.B);
        return glm::dot(off, off);
    };
    return std::min_element(colors.begin(), colors.end(), [&](auto& a, auto& b) { return distance(a) < distance(b); })
        ->Name;
}
std::span<const KitPieces::NamedColor> JellyPieces::Colors() { return JellyColors; }

std::span<const std::string_view> KitPieces::ColorsOf(KitShape shape) {
    switch (shape) {
    case KitShape::WellPill:
    case KitShape::WellBean:
        return WellColors;
    case KitShape::Field:
        return FieldColors;
    case KitShape::Fill:
        return FillColors;
    default:
        return AllColors;
    }
}

std::string KitPieces::TextureName(KitShape shape, std::string_view color, bool pressed) {
    // A shape that can't sink gets the normal texture even when pressed: a pressed Navy plate is
    // "Kit_Plate_Navy_N".
    return fmt::format("Kit_{}_{}_{}", NameOf(shape), color, pressed && CanSink(shape) ? 'P' : 'N');
}
