#include "engine/render/Shader.h"

#include "engine/store/Resources.h"

#include <deque>

namespace {
std::deque<std::string>& Names() {
    static std::deque<std::string> names;
    return names;
}
} // namespace

PropertyId::PropertyId(std::string_view name) {
    std::deque<std::string>& names = Names();
    const auto known = std::find(names.begin(), names.end(), name);
    Value = static_cast<int>(known - names.begin());
    if (known == names.end()) names.emplace_back(name);
}

std::string_view PropertyId::Name() const { return Names()[Value]; }

Shader* Shader::Load(std::string_view) { return nullptr; }
Shader* Shader::Find(std::string_view) { return nullptr; }
bool Shader::IsSupported() const { return true; }
bool Shader::Has(PropertyId property) const { return source.find(property.Name()) != std::string::npos; }
