#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Values of shader properties. Properties that were never set have the shader's default.
class MaterialValues {
public:
    void Set(PropertyId property, float value) { Put(property, Kind::Number, Vec4(value, 0, 0, 0)); }
    void Set(PropertyId property, Vec4 value) { Put(property, Kind::Vector, value); }
    void Set(PropertyId property, Color value) { Put(property, Kind::Color, {value.R, value.G, value.B, value.A}); }
    void Set(PropertyId property, Ref<Texture> texture);

    float Number(PropertyId property, float otherwise = 0.0f) const;
    Vec4 Vector(PropertyId property, Vec4 otherwise = Vec4(0.0f)) const;
    Color ColorOf(PropertyId property, Color otherwise = Color::White) const;
    Texture* TextureOf(PropertyId property) const;
    void ClearValues();

    enum class Kind : std::uint8_t { Number, Vector, Color, Texture };
    struct Value {
        PropertyId Property;
        Kind Is;
        Vec4 Numbers;
        Ref<Texture> Picture;
    };
    const std::vector<Value>& Values() const { return values; }
    const Value* Find(PropertyId property) const;
    // Changes whenever a value does.
    std::uint32_t Version() const { return version; }

private:
    Value& Put(PropertyId property, Kind kind, Vec4 numbers);

    std::vector<Value> values;
    std::uint32_t version = 0;
};

// A shader with values for its properties: the look of a surface, an image or a text.
class Material final : public Referable, public MaterialValues {
public:
    Material(std::string name, Shader* shader) : name(std::move(name)), shader(shader) {}
    // A copy under another name.
    Material(std::string name, const Material& other);

    static const PropertyId ColorId;   // the shader property "_Color"
    static const PropertyId TextureId; // the shader property "_MainTex"

    const std::string& Name() const { return name; }
    Shader* Program() const { return shader.Get(); }
    bool Has(PropertyId property) const { return shader && shader->Has(property); }

    // Turns a keyword on or off, which the shader tests with #ifdef.
    void SetKeyword(const std::string& keyword, bool on);
    const std::vector<std::string>& Keywords() const { return keywords; }

    // Whether it writes to the depth buffer, and so hides things behind it that are drawn later. The shader decides
    // unless this is set.
    std::optional<bool> WritesDepth;

private:
    std::string name;
    Ref<Shader> shader;
    std::vector<std::string> keywords; // shader keywords in alphabetical order
};

// Values that are shared by all shaders, such as "_QZ_Island".
MaterialValues& ShaderGlobals();
