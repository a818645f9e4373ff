#pragma once

#include "engine/base/Math.h"
#include "engine/render/Shader.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A parsed shader file. The file begins with settings and properties, followed by up to three sections of GLSL ES 3.00:
//
//     Shader Quorbel/Unlit
//     Queue Blended              // Solid, Ground, Far, Sky, Blended or Canvas: drawn in this order, so that
//                                // no time is spent on surfaces that Solid hides; or Screen for passes over
//                                // the whole picture
//     Blend Alpha                // None, Alpha, Add or Multiply
//     Depth Write                // or Keep: tests depth but doesn't write it, the default from Sky onward
//     Faces Both                 // or Front
//     Reads Picture              // may call BehindPicture() for the solid objects behind the surface
//     Color _Color 1 1 1 1       // a property and its default; other types are Number and Vector
//     Texture _MainTex White     // default colour: White, Black, Gray, Clear or Flat (for normal maps)
//     Texture _Clouds Quorbel/Clouds      // or a picture from the resources, which repeats
//     Texture _Cells Quorbel/Cells Data   // Data: it holds numbers, not colours
//     Choice _Pattern 0          // an integer for #if _Pattern == 3; each value is compiled separately
//
//     Vertex                     // optional: void Place(), which may move the vertex and pass on values
//     Fragment                   // vec4 Shade(), which returns light and opacity
//     Shadow                     // optional: vec3 LetThrough(), the sunlight that passes through the surface
//
// #include "Quorbel/Noise" inserts another file. #ifdef tests the material's keywords.
// Engine/Scene and Engine/Canvas define what the sections can use.
enum class DrawQueue { Solid, Ground, Far, Sky, Blended, Canvas, Screen };
enum class Blending { None, Alpha, Add, Multiply };

struct ShaderProperty {
    enum class Kind { Number, Vector, Color, Texture, Choice };
    PropertyId Id;
    Kind Is;
    Vec4 Default{0.0f}; // the property's default; for a texture, its colour if Picture is empty
    std::string Picture{};
    bool IsData = false;
    int TextureIndex = -1; // a texture's index in the program
};

struct ShaderFile {
    struct Section {
        std::string Text; // the section's GLSL code; empty if the file lacks this section
        int Line = 0;     // line of the shader file where the section's text begins
    };

    std::string Name;
    DrawQueue Queue = DrawQueue::Solid;
    Blending Blend = Blending::None;
    bool WritesDepth = true, BothSides = false, ReadsPicture = false;
    std::vector<ShaderProperty> Properties;
    Section Vertex, Fragment, Shadow;

    // Parses a shader file. Logs every line that it doesn't understand, and returns none if there are any.
    static std::optional<ShaderFile> Parse(std::string_view path, std::string_view text);
};
