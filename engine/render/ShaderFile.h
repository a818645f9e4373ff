#pragma once

#include "engine/base/Math.h"
#include "engine/render/Shader.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What a shader file says. It begins with a few lines about how things are drawn and which values there are,
// then come up to three sections of GLSL ES 3.00:
//
//     Shader Quorbel/Unlit
//     Queue Blended              // Solid, Ground, Far, Sky, Blended, Canvas, or Screen for the passes over
//                                // the whole picture; in this order, so that nobody shades what Solid hides
//     Blend Alpha                // None, Alpha, Add or Multiply
//     Depth Write                // or Keep: tested only; what blends keeps it unless told otherwise
//     Faces Both                 // or Front
//     Reads Picture              // may call BehindPicture(): the solid things behind it
//     Color _Color 1 1 1 1       // also Number and Vector
//     Texture _MainTex White     // what it is when nobody set it: White, Black, Gray, Clear or Flat (a normal),
//     Texture _Clouds Quorbel/Clouds      // or a picture that ships; it repeats
//     Texture _Cells Quorbel/Cells Data   // whose numbers are no colours
//     Choice _Pattern 0          // a whole number; the shader is compiled for each on its own: #if _Pattern == 3
//
//     Vertex                     // optional: void Place(), which may move Position and hand things on
//     Fragment                   // vec4 Shade(): light, and how much of it covers what is behind
//     Shadow                     // optional: vec3 LetThrough(): the sunlight that its shadow still has
//
// #include "Quorbel/Noise" takes in another file; #ifdef tests the keywords of the material.
// What the sections may call stands in Engine/Scene and Engine/Canvas.
enum class DrawQueue { Solid, Ground, Far, Sky, Blended, Canvas, Screen };
enum class Blending { None, Alpha, Add, Multiply };

struct ShaderProperty {
    enum class Kind { Number, Vector, Color, Texture, Choice };
    PropertyId Id;
    Kind Is;
    Vec4 Default{0.0f}; // of a texture: its one colour, unless it is
    std::string Picture{};
    bool IsData = false;
    int Number = -1; // of a texture: its place among those that the program reads
};

struct ShaderFile {
    struct Section {
        std::string Text; // empty: the section is not there
        int Line = 0;     // of the file, where it begins
    };

    std::string Name;
    DrawQueue Queue = DrawQueue::Solid;
    Blending Blend = Blending::None;
    bool WritesDepth = true, BothSides = false, ReadsPicture = false;
    std::vector<ShaderProperty> Properties;
    Section Vertex, Fragment, Shadow;

    // Lines that make no sense are logged with the path and their number, and none is returned.
    static std::optional<ShaderFile> Parse(std::string_view path, std::string_view text);
};
