/*
 * Checks how a norble's look is built from a material kind and a colour, and what that look writes
 * into a render material. Styles from Create are compared as values, then ApplyTo is run on two
 * shaders, one that takes the full set of properties and one that takes a single colour.
 */
#include "game/look/NorbleStyle.h"

#include "engine/render/Material.h"

#include <gtest/gtest.h>

namespace {
void ExpectNear(Color one, Color other) {
    EXPECT_NEAR(one.R, other.R, 1e-6);
    EXPECT_NEAR(one.G, other.G, 1e-6);
    EXPECT_NEAR(one.B, other.B, 1e-6);
    EXPECT_NEAR(one.A, other.A, 1e-6);
}
} // namespace

TEST(NorbleStyle, OnlyJellyTakesAColour) {
    // The alpha of 0.5 is dropped: the base colour comes out opaque, and the other colours derive
    // from the red alone, such as 0.35 of it for the deep colour.
    const NorbleStyle red = NorbleStyle::Create(NorbleMaterialKind::Jelly, {1, 0, 0, 0.5f});
    ExpectNear(red.BaseColor, {1, 0, 0});
    ExpectNear(red.DeepColor, {0.35f, 0, 0});
    ExpectNear(red.RimColor, {1, 0.6f, 0.6f, 0.8f});
    ExpectNear(red.PatternColorA, {1, 0.7f, 0.7f, 0.85f});
    ExpectNear(red.AccentColor, {1, 0, 0});
    EXPECT_EQ(red.Pattern, 5);
    EXPECT_EQ(NorbleStyle::Create(NorbleMaterialKind::Gold, {1, 0, 0}),
              NorbleStyle::Create(NorbleMaterialKind::Gold, {0, 1, 0}));

    // A kind outside the enum gets the values of ink. Its Kind is overwritten before the
    // comparison, so that the equality tests the remaining fields.
    NorbleStyle unknown = NorbleStyle::Create(static_cast<NorbleMaterialKind>(9), {1, 0, 0});
    EXPECT_EQ(NorbleStyle::LabelKey(unknown.Kind), "material.ink");
    unknown.Kind = NorbleMaterialKind::Ink;
    EXPECT_EQ(unknown, NorbleStyle::Create(NorbleMaterialKind::Ink, {1, 0, 0}));
}

TEST(NorbleStyle, PaintsJellyAndPlainSurfaces) {
    NorbleStyle style = NorbleStyle::Create(NorbleMaterialKind::Galaxy, Color::White);
    Material jelly("body", Shader::Load("Quorbel/NorbleBody"));
    style.ApplyTo(jelly);
    EXPECT_EQ(jelly.ColorOf(PropertyId("_BaseColor")), style.BaseColor);
    EXPECT_EQ(jelly.ColorOf(PropertyId("_PatternColorB")), style.PatternColorB);
    EXPECT_EQ(jelly.Number(PropertyId("_PatternScale")), 1.4f);
    EXPECT_EQ(jelly.Values().size(), 22u);
    for (const MaterialValues::Value& value : jelly.Values())
        EXPECT_TRUE(jelly.Has(value.Property)) << value.Property.Name();

    style.BaseColor = {0.2f, 0.4f, 0.6f};
    Material plain("body", Shader::Load("Quorbel/Unlit"));
    style.ApplyTo(plain);
    // Each channel moves 15 percent towards white: 0.2 * 0.85 + 0.15 = 0.32.
    ExpectNear(plain.ColorOf(Material::ColorId), {0.32f, 0.49f, 0.66f});
    EXPECT_EQ(plain.Values().size(), 1u);
}
