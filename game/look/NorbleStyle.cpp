#include "game/look/NorbleStyle.h"

#include "engine/render/Material.h"
#include "game/ui/text/Loc.h"

namespace {
struct ColorRow {
    Color NorbleStyle::* Field;
    Color OfKind[NorbleStyle::KindCount];
};
struct NumberRow {
    float NorbleStyle::* Field;
    float OfKind[NorbleStyle::KindCount];
};

// Values for each kind. Fields that are not listed here keep their default. Jelly is the only kind that can be tinted,
// so its colours are for white jelly.
// clang-format off
constexpr ColorRow Colors[] = {
//                                 Chrome                 Jelly                  Pearl                  Galaxy                 Lava                   Water                  Gold                   Ink
    {&NorbleStyle::BaseColor,     {{0.86f, 0.88f, 0.93f}, {1.00f, 1.00f, 1.00f}, {0.96f, 0.94f, 0.98f}, {0.42f, 0.16f, 0.88f}, {0.85f, 0.16f, 0.04f}, {0.18f, 0.55f, 1.00f}, {1.00f, 0.74f, 0.16f}, {0.12f, 0.12f, 0.18f}}},
    {&NorbleStyle::DeepColor,     {{0.55f, 0.58f, 0.66f}, {0.35f, 0.35f, 0.35f}, {0.78f, 0.76f, 0.86f}, {0.10f, 0.03f, 0.30f}, {0.28f, 0.03f, 0.01f}, {0.03f, 0.22f, 0.75f}, {0.75f, 0.40f, 0.02f}, {0.02f, 0.02f, 0.04f}}},
    {&NorbleStyle::RimColor,      {{1.00f, 1.00f, 1.00f}, {1.00f, 1.00f, 1.00f}, {1.00f, 0.98f, 1.00f}, {0.75f, 0.55f, 1.00f}, {1.00f, 0.55f, 0.20f}, {0.70f, 0.92f, 1.00f}, {1.00f, 0.92f, 0.55f}, {0.50f, 0.50f, 0.75f}}},
    {&NorbleStyle::PatternColorA, {{1.00f, 1.00f, 1.00f}, {1.00f, 1.00f, 1.00f}, {1.00f, 1.00f, 1.00f}, {1.00f, 0.45f, 0.85f}, {1.00f, 0.85f, 0.30f}, {0.75f, 0.95f, 1.00f}, {1.00f, 0.95f, 0.70f}, {1.00f, 1.00f, 1.00f}}},
    {&NorbleStyle::PatternColorB, {{1.00f, 1.00f, 1.00f}, {1.00f, 1.00f, 1.00f}, {1.00f, 1.00f, 1.00f}, {0.35f, 0.55f, 1.00f}, {1.00f, 0.35f, 0.05f}, {1.00f, 1.00f, 1.00f}, {1.00f, 0.85f, 0.35f}, {1.00f, 1.00f, 1.00f}}},
    {&NorbleStyle::AccentColor,   {{0.85f, 0.90f, 1.00f}, {1.00f, 1.00f, 1.00f}, {1.00f, 0.95f, 1.00f}, {0.72f, 0.45f, 1.00f}, {1.00f, 0.45f, 0.10f}, {0.35f, 0.75f, 1.00f}, {1.00f, 0.80f, 0.25f}, {0.25f, 0.25f, 0.40f}}},
};
constexpr NumberRow Numbers[] = {
//                                 Chrome Jelly  Pearl  Galaxy Lava   Water   Gold   Ink
    {&NorbleStyle::Opacity,       {1.00f, 0.38f, 0.92f, 0.86f, 0.95f, 0.280f, 0.72f, 1.00f}},
    {&NorbleStyle::Refraction,    {0.00f, 0.06f, 0.02f, 0.03f, 0.02f, 0.085f, 0.04f, 0.00f}},
    {&NorbleStyle::Reflect,       {0.92f, 0.06f, 0.18f, 0.08f, 0.06f, 0.080f, 0.35f, 0.12f}},
    {&NorbleStyle::Metal,         {0.15f, 0.00f, 0.00f, 0.00f, 0.00f, 0.000f, 0.85f, 0.00f}},
    {&NorbleStyle::Smoothness,    {0.93f, 0.90f, 0.80f, 0.90f, 0.85f, 0.950f, 0.88f, 0.90f}},
    {&NorbleStyle::EnvRim,        {0.00f, 0.55f, 0.40f, 0.45f, 0.35f, 0.600f, 0.50f, 0.50f}},
    {&NorbleStyle::SpecPower,     {260,   160,   90,    160,   120,   200,    140,   140}},
    {&NorbleStyle::SpecIntensity, {2.50f, 2.00f, 1.40f, 1.80f, 1.60f, 2.200f, 2.20f, 1.60f}},
    {&NorbleStyle::GlossSpot,     {1.20f, 1.10f, 1.00f, 1.00f, 0.90f, 1.200f, 1.10f, 1.00f}},
    {&NorbleStyle::RimPower,      {3.00f, 2.60f, 2.20f, 2.40f, 2.20f, 2.600f, 2.40f, 2.50f}},
    {&NorbleStyle::RimIntensity,  {0.15f, 0.55f, 0.35f, 0.60f, 0.55f, 0.500f, 0.50f, 0.45f}},
    {&NorbleStyle::Iridescence,   {0.00f, 0.00f, 0.85f, 0.00f, 0.00f, 0.000f, 0.00f, 0.00f}},
    {&NorbleStyle::InnerGlow,     {0.00f, 0.70f, 0.35f, 0.65f, 0.50f, 0.450f, 0.75f, 0.00f}},
    {&NorbleStyle::Pattern,       {0,     5,     0,     1,     2,     3,      4,     0}},
    {&NorbleStyle::PatternScale,  {1.00f, 1.00f, 1.00f, 1.40f, 1.30f, 1.200f, 1.00f, 1.00f}},
    {&NorbleStyle::EdgeNoise,     {0,     0,     0,     0,     0,     0,      0,     1}},
};
// clang-format on
constexpr const char* LabelKeys[] = {"material.chrome", "material.jelly", "material.pearl", "material.galaxy",
                                     "material.lava",   "material.water", "material.gold",  "material.ink"};

constexpr float LeastMirror = 0.3f; // bodies that reflect more than this also mirror the ground around them

// Unknown kinds, which newer versions may send, look like ink.
std::size_t ColumnOf(NorbleMaterialKind kind) {
    const auto column = static_cast<std::size_t>(kind);
    return column < NorbleStyle::KindCount ? column : static_cast<std::size_t>(NorbleMaterialKind::Ink);
}
} // namespace

NorbleStyle NorbleStyle::Defaults(NorbleMaterialKind kind) {
    return {.Kind = kind,
            .BaseColor = Color::Clear,
            .DeepColor = Color::Clear,
            .AccentColor = Color::Clear,
            .Opacity = 1,
            .Smoothness = 0.9f,
            .EnvRim = 0.45f,
            .SpecPower = 140,
            .SpecIntensity = 1.8f,
            .GlossSpot = 1,
            .RimPower = 2.5f,
            .RimIntensity = 0.45f,
            .PatternScale = 1,
            .PatternSpeed = 1};
}

NorbleStyle NorbleStyle::Create(NorbleMaterialKind kind, Color tint) {
    NorbleStyle style = Defaults(kind);
    const std::size_t column = ColumnOf(kind);
    for (const ColorRow& row : Colors) style.*row.Field = row.OfKind[column];
    for (const NumberRow& row : Numbers) style.*row.Field = row.OfKind[column];
    if (kind == NorbleMaterialKind::Jelly) {
        style.BaseColor = style.AccentColor = tint.WithAlpha(1);
        style.DeepColor = style.DeepColor * tint.WithAlpha(1);
        style.RimColor = Lerp(tint, Color::White, 0.6f);
        style.PatternColorA = Lerp(tint, Color::White, 0.7f);
    }
    return style;
}

NorbleStyle NorbleStyle::CrownGold() {
    NorbleStyle style = Create(NorbleMaterialKind::Gold, Color::White);
    style.Opacity = 1;
    style.Refraction = 0;
    style.Reflect = 0.75f;
    style.InnerGlow = 0.2f;
    style.Pattern = 0;
    return style;
}

NorbleStyle NorbleStyle::Ruby() {
    NorbleStyle style = Create(NorbleMaterialKind::Jelly, {1, 0.1f, 0.25f});
    style.Opacity = 0.8f;
    style.Reflect = 0.3f;
    style.Pattern = 0;
    return style;
}

std::string NorbleStyle::LabelKey(NorbleMaterialKind kind) { return LabelKeys[ColumnOf(kind)]; }
std::string NorbleStyle::Label(NorbleMaterialKind kind) { return Loc::Get(LabelKey(kind)); }

void NorbleStyle::ApplyTo(Material& material) const {
    static const struct {
        PropertyId Property;
        Color NorbleStyle::* Field;
    } colors[] = {
        {PropertyId("_BaseColor"), &NorbleStyle::BaseColor},
        {PropertyId("_DeepColor"), &NorbleStyle::DeepColor},
        {PropertyId("_RimColor"), &NorbleStyle::RimColor},
        {PropertyId("_GlossColor"), &NorbleStyle::GlossColor},
        {PropertyId("_PatternColorA"), &NorbleStyle::PatternColorA},
        {PropertyId("_PatternColorB"), &NorbleStyle::PatternColorB},
    };
    static const struct {
        PropertyId Property;
        float NorbleStyle::* Field;
    } numbers[] = {
        {PropertyId("_Opacity"), &NorbleStyle::Opacity},
        {PropertyId("_Refraction"), &NorbleStyle::Refraction},
        {PropertyId("_Reflect"), &NorbleStyle::Reflect},
        {PropertyId("_Metal"), &NorbleStyle::Metal},
        {PropertyId("_Smoothness"), &NorbleStyle::Smoothness},
        {PropertyId("_EnvRim"), &NorbleStyle::EnvRim},
        {PropertyId("_SpecPower"), &NorbleStyle::SpecPower},
        {PropertyId("_SpecIntensity"), &NorbleStyle::SpecIntensity},
        {PropertyId("_GlossSpot"), &NorbleStyle::GlossSpot},
        {PropertyId("_RimPower"), &NorbleStyle::RimPower},
        {PropertyId("_RimIntensity"), &NorbleStyle::RimIntensity},
        {PropertyId("_Iridescence"), &NorbleStyle::Iridescence},
        {PropertyId("_InnerGlow"), &NorbleStyle::InnerGlow},
        {PropertyId("_Pattern"), &NorbleStyle::Pattern},
        {PropertyId("_PatternScale"), &NorbleStyle::PatternScale},
        {PropertyId("_PatternSpeed"), &NorbleStyle::PatternSpeed},
    };

    if (material.Has(colors[0].Property)) {
        for (const auto& [property, field] : colors) material.Set(property, this->*field);
        for (const auto& [property, field] : numbers) material.Set(property, this->*field);
        material.SetKeyword("MIRROR", Reflect > LeastMirror);
        material.SetKeyword("POLISHED", Metal > 0.5f && Pattern == 0); // an extra gloss for jewellery
    } else if (material.Has(Material::ColorId)) {
        // On devices that can't run the jelly shader, use a plain surface that is slightly paler than the jelly.
        material.Set(Material::ColorId, Lerp(BaseColor, Color::White, 0.15f));
    }
}
