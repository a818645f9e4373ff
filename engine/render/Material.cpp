/*
 * Stores shader values in a short list that is searched from the start, and gives the list a new
 * version number when it changes. The setters go through Put, which finds or adds the entry, while
 * the getters fall back to the caller's default if the entry is missing or of the wrong kind.
 * Materials add a shader and sorted keywords to this.
 */
#include "engine/render/Material.h"

#include "engine/base/Statics.h"

#include <algorithm>

namespace {
MaterialValues globals;
std::uint32_t lastVersion = 0; // shared by all materials, so that different values never have the same version

// lastVersion goes on counting, so that a number from before the reset doesn't come back with
// other values.
const Statics::Entry reset{[] { globals.ClearValues(); }};
} // namespace

const PropertyId Material::ColorId("_Color");
const PropertyId Material::TextureId("_MainTex");

MaterialValues& ShaderGlobals() { return globals; }

const MaterialValues::Value* MaterialValues::Find(PropertyId property) const {
    for (const Value& value : values)
        if (value.Property == property) return &value;
    return nullptr;
}

MaterialValues::Value& MaterialValues::Put(PropertyId property, Kind kind, Vec4 numbers) {
    Value* value = const_cast<Value*>(Find(property));
    // Setting an equal value again keeps the version.
    if (value && value->Is == kind && value->Numbers == numbers) return *value;
    version = ++lastVersion;
    if (!value) return values.emplace_back(Value{property, kind, numbers, {}});
    value->Is = kind;
    value->Numbers = numbers;
    // Lets go of the texture if the property held one before.
    value->Picture = {};
    return *value;
}

void MaterialValues::Set(PropertyId property, Ref<Texture> texture) {
    Put(property, Kind::Texture, Vec4(0.0f)).Picture = std::move(texture);
    // Put sees only zeros for a texture and can't notice a different picture, so the version is
    // raised here.
    version = ++lastVersion;
}

float MaterialValues::Number(PropertyId property, float otherwise) const {
    const Value* value = Find(property);
    return value && value->Is != Kind::Texture ? value->Numbers.x : otherwise;
}

Vec4 MaterialValues::Vector(PropertyId property, Vec4 otherwise) const {
    const Value* value = Find(property);
    return value && value->Is != Kind::Texture ? value->Numbers : otherwise;
}

Color MaterialValues::ColorOf(PropertyId property, Color otherwise) const {
    const Value* value = Find(property);
    if (!value || value->Is == Kind::Texture) return otherwise;
    return {value->Numbers.x, value->Numbers.y, value->Numbers.z, value->Numbers.w};
}

Texture* MaterialValues::TextureOf(PropertyId property) const {
    const Value* value = Find(property);
    // Entries of other kinds have no picture and give null.
    return value ? value->Picture.Get() : nullptr;
}

void MaterialValues::ClearValues() {
    values.clear();
    version = ++lastVersion;
}

Material::Material(std::string given, const Material& other)
    : MaterialValues(other),
      WritesDepth(other.WritesDepth),
      name(std::move(given)),
      shader(other.shader),
      keywords(other.keywords) {}

void Material::SetKeyword(const std::string& keyword, bool on) {
    // Inserting at the sorted place makes the list independent of the order in which keywords were
    // turned on.
    const auto place = std::lower_bound(keywords.begin(), keywords.end(), keyword);
    const bool is = place != keywords.end() && *place == keyword;
    if (on && !is) keywords.insert(place, keyword);
    if (!on && is) keywords.erase(place);
}
