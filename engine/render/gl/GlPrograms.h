#pragma once

#include "engine/render/Material.h"
#include "engine/render/ShaderFile.h"
#include "engine/render/gl/GlFunctions.h"

#include <memory>
#include <vector>

// Texture units: passes over the whole picture have the first two, materials twelve, and two are the renderer's own.
constexpr GLint MaterialUnits = 2, ShadowUnit = 14, SolidUnit = 15;

// What a shader is compiled for, beside the material's own keywords and choices.
enum ProgramUse : unsigned {
    ReceivesShadows = 1, // SHADOWS
    IntoShadows = 2,     // SHADOW_PICTURE: draws its shadow, not itself
    Clipped = 4,         // CLIPPED: a canvas batch with a clip
    Masked = 8,          // MASKED: whose clip has a mask
    SeesPicture = 16,    // PICTURE_BEHIND: the solid things behind it are there to be read
    LargeFields = 32,    // LARGE_FIELDS: a canvas batch with much enlarged distance fields
};

struct GlProgram {
    struct Number {
        GLint Location;
        const ShaderProperty* Property;
    };
    struct Sampler {
        GLint Location, Unit;
    };
    GLuint Name = 0; // 0: it does not compile
    std::vector<Number> Numbers;
    std::vector<Sampler> Samplers;
    // Of canvases.
    GLint CanvasSize = -1, ClipArea = -1, ClipSoftness = -1, ToMask = -1, Cuts = -1, Texels = -1;
    // The values that it holds now.
    std::uint32_t LookVersion = 0, OverrideVersion = 0, GlobalVersion = 0;
    bool IsFresh = true;
};

// Compiles shaders when they are first drawn, one program for each way in which they are used.
class GlPrograms {
public:
    GlPrograms(const GlFunctions& gl, bool usesHalves) : gl(&gl), usesHalves(usesHalves) {}

    // The values decide its choices; the look its keywords, when there is one.
    GlProgram& Get(const Shader& shader, const Material* look, const MaterialValues* overrides, unsigned use);
    // Makes it the current one and hands it the values.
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
