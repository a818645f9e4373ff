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

// Values of shader properties. What was never set has the shader's default.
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
    // Changes with every Set.
    std::uint32_t Version() const { return version; }

private:
    Value& Put(PropertyId property, Kind kind, Vec4 numbers);

    std::vector<Value> values;
    std::uint32_t version = 0;
};

// A shader with its values: how a surface, an image or a text looks.
class Material final : public Referable, public MaterialValues {
public:
    Material(std::string name, Shader* shader) : name(std::move(name)), shader(shader) {}
    // A copy under another name.
    Material(std::string name, const Material& other);

    static const PropertyId ColorId;   // "_Color"
    static const PropertyId TextureId; // "_MainTex"

    const std::string& Name() const { return name; }
    Shader* Program() const { return shader.Get(); }
    bool Has(PropertyId property) const { return shader && shader->Has(property); }

    // Switches that the shader tests with #ifdef.
    void SetKeyword(const std::string& keyword, bool on);
    const std::vector<std::string>& Keywords() const { return keywords; }

    // Whether what it draws hides what is drawn later and lies behind. The shader decides unless this is set.
    std::optional<bool> WritesDepth;

private:
    std::string name;
    Ref<Shader> shader;
    std::vector<std::string> keywords; // sorted
};

// Values that every shader sees: "_QZ_Island".
MaterialValues& ShaderGlobals();
