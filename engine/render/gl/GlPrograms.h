#pragma once

#include "engine/render/Material.h"
#include "engine/render/ShaderFile.h"
#include "engine/render/gl/GlFunctions.h"

#include <memory>
#include <vector>

// Texture units. Passes over the whole picture use units 0 and 1, and materials the twelve from MaterialUnits on.
// ShadowUnit holds the shadow map, SolidUnit the copy of the solid objects.
constexpr GLint MaterialUnits = 2, ShadowUnit = 14, SolidUnit = 15;

// Variants of a shader and the keywords that they define, in addition to the material's own keywords and choices.
enum ProgramUse : unsigned {
    ReceivesShadows = 1, // SHADOWS: shadows fall on the surface
    IntoShadows = 2,     // SHADOW_PICTURE: draws the object's shadow into the shadow map
    Clipped = 4,         // CLIPPED: for a canvas batch with a clip
    Masked = 8,          // MASKED: for a canvas batch whose clip has a mask
    SeesPicture = 16,    // PICTURE_BEHIND: can read the solid objects behind the surface
    LargeFields = 32,    // LARGE_FIELDS: for a canvas batch with much enlarged distance fields
};

struct GlProgram {
    struct Number {
        GLint Location;
        const ShaderProperty* Property;
    };
    struct Sampler {
        GLint Location, Unit;
    };
    GLuint Name = 0; // name of the OpenGL program; 0 if it doesn't compile
    std::vector<Number> Numbers;
    std::vector<Sampler> Samplers;
    // Uniform locations that only canvas shaders have.
    GLint CanvasSize = -1, ClipArea = -1, ClipSoftness = -1, ToMask = -1, Cuts = -1, Texels = -1;
    // Versions of the values that the program was last given.
    std::uint32_t LookVersion = 0, OverrideVersion = 0, GlobalVersion = 0;
    bool IsFresh = true;
};

// Compiles shaders when they are first drawn, with a separate program for each variant.
class GlPrograms {
public:
    GlPrograms(const GlFunctions& gl, bool usesHalves) : gl(&gl), usesHalves(usesHalves) {}

    // Returns the program for this variant. Overrides and material decide the shader's choices; the material, which may
    // be null, adds its keywords.
    GlProgram& Get(const Shader& shader, const Material* look, const MaterialValues* overrides, unsigned use);
    // Activates a program and sets its values. With asLight, colours are converted to light.
    void Use(GlProgram& program, const MaterialValues* values, const MaterialValues* overrides, bool asLight);
    void Release();

private:
    struct Variant {
        std::vector<std::string> Keywords;
        std::vector<int> Choices;
        unsigned Use;
        GlProgram Program;
    };
    struct Entry {
        const Shader* Source;
        std::vector<std::unique_ptr<Variant>> Variants;
    };
    void Compile(const Shader& shader, Variant& variant) const;
    GLuint CompileStage(const Shader& shader, const Variant& variant, GLenum stage) const;

    const GlFunctions* gl;
    bool usesHalves;
    std::vector<Entry> entries;
    std::vector<int> choices;
    GLuint current = 0;
};
