#pragma once

#include "engine/base/Color.h"

#include <string>

class Material;

enum class NorbleMaterialKind { Chrome, Jelly, Pearl, Galaxy, Lava, Water, Gold, Ink };

// Colours and surface properties of a jelly body. A plain value that is copied everywhere.
struct NorbleStyle {
    static constexpr int KindCount = 8;

    NorbleMaterialKind Kind{};
    Color BaseColor, DeepColor, RimColor, GlossColor, PatternColorA, PatternColorB;
    Color AccentColor; // for trails, splashes and drops; not used by the body material
    float Opacity = 0, Refraction = 0, Reflect = 0, Metal = 0, Smoothness = 0, EnvRim = 0;
    float SpecPower = 0, SpecIntensity = 0, GlossSpot = 0;
    float RimPower = 0, RimIntensity = 0, Iridescence = 0, InnerGlow = 0;
    float Pattern = 0, PatternScale = 0, PatternSpeed = 0;
    float EdgeNoise = 0; // makes the outline ripple; not used by the body material

    bool operator==(const NorbleStyle&) const = default;

    static NorbleStyle Defaults(NorbleMaterialKind kind);
    static NorbleStyle Create(NorbleMaterialKind kind, Color tint);
    static NorbleStyle CrownGold();
    static NorbleStyle Ruby();
    static std::string LabelKey(NorbleMaterialKind kind);
    static std::string Label(NorbleMaterialKind kind);

    void ApplyTo(Material& material) const;
};
