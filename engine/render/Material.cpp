#include "engine/render/Material.h"

#include "engine/base/Statics.h"

const PropertyId Material::ColorId("_Color");
const PropertyId Material::TextureId("_MainTex");

MaterialValues::Value& MaterialValues::Put(PropertyId property, Kind kind, Vec4 numbers) {
    ++version;
    for (Value& value : values)
        if (value.Property == property) return value = {property, kind, numbers, {}};
    return values.emplace_back(Value{property, kind, numbers, {}});
}

void MaterialValues::Set(PropertyId property, Ref<Texture> texture) {
    Put(property, Kind::Texture, Vec4(0.0f)).Picture = std::move(texture);
}

const MaterialValues::Value* MaterialValues::Find(PropertyId property) const {
    for (const Value& value : values)
        if (value.Property == property) return &value;
    return nullptr;
}

float MaterialValues::Number(PropertyId property, float otherwise) const {
    const Value* value = Find(property);
    return value ? value->Numbers.x : otherwise;
}

Vec4 MaterialValues::Vector(PropertyId property, Vec4 otherwise) const {
    const Value* value = Find(property);
    return value ? value->Numbers : otherwise;
}

Color MaterialValues::ColorOf(PropertyId property, Color otherwise) const {
    const Value* value = Find(property);
    return value ? Color(value->Numbers.x, value->Numbers.y, value->Numbers.z, value->Numbers.w) : otherwise;
}

Texture* MaterialValues::TextureOf(PropertyId property) const {
    const Value* value = Find(property);
    return value ? value->Picture.Get() : nullptr;
}

void MaterialValues::ClearValues() {
    values.clear();
    ++version;
}

Material::Material(std::string name, const Material& other)
    : MaterialValues(other), name(std::move(name)), shader(other.shader), keywords(other.keywords) {}

void Material::SetKeyword(const std::string& keyword, bool on) {
    const auto place = std::lower_bound(keywords.begin(), keywords.end(), keyword);
    const bool known = place != keywords.end() && *place == keyword;
    if (on && !known) keywords.insert(place, keyword);
    if (!on && known) keywords.erase(place);
}

MaterialValues& ShaderGlobals() {
    static MaterialValues globals;
    static const Statics::Entry reset{[] { ShaderGlobals().ClearValues(); }};
    return globals;
}
