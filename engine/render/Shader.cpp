/*
 * Loads shaders once and hands out pointers to them, and gives every property name a number. Load
 * looks a shader up by resource path, whereas Find goes by the name declared in the file and falls
 * back to Load for engine shaders. Loaded shaders are kept even by ResetStatics, so pointers to
 * them stay valid.
 */
#include "engine/render/Shader.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderFile.h"
#include "engine/store/Resources.h"

#include <algorithm>
#include <deque>
#include <fmt/format.h>

namespace {
// A deque does not move its strings when it grows at the end, so the views returned by
// PropertyId::Name stay valid. Being local to a function, the list exists as soon as the first id
// is made, even during static initialization.
std::deque<std::string>& PropertyNames() {
    static std::deque<std::string> names;
    return names;
}

struct {
    std::vector<std::unique_ptr<Shader>> Loaded;
    std::vector<std::string> Missing; // engine shaders that failed to load, so they are not tried every frame
    std::function<bool(const Shader&)> Judge;
} shaders;

const Statics::Entry reset{&Shader::ResetStatics};
} // namespace

PropertyId::PropertyId(std::string_view name) {
    auto& names = PropertyNames();
    const auto known = std::find(names.begin(), names.end(), name);
    // For an unknown name this is the length of the list, which is the index the name gets when it
    // is appended: with three names known, the new one becomes 3.
    Value = static_cast<int>(known - names.begin());
    if (known == names.end()) names.emplace_back(name);
}

std::string_view PropertyId::Name() const { return PropertyNames()[static_cast<std::size_t>(Value)]; }

Shader::Shader(std::string from, ShaderFile read)
    : path(std::move(from)), file(std::make_unique<const ShaderFile>(std::move(read))) {}
Shader::~Shader() = default;

const std::string& Shader::Name() const { return file->Name; }

Shader* Shader::Load(std::string_view resourcePath) {
    for (const auto& shader : shaders.Loaded)
        if (shader->path == resourcePath) return shader.get();
    const std::optional<std::string> text = Resources::Text(resourcePath);
    // Failures are not remembered here, so each further call reads the resource again. Find keeps
    // its own list of them.
    if (!text) return nullptr;
    std::optional<ShaderFile> file = ShaderFile::Parse(resourcePath, *text);
    if (!file) return nullptr;
    shaders.Loaded.push_back(std::unique_ptr<Shader>(new Shader(std::string(resourcePath), std::move(*file))));
    return shaders.Loaded.back().get();
}

Shader* Shader::Find(std::string_view name) {
    for (const auto& shader : shaders.Loaded)
        if (shader->Name() == name) return shader.get();
    auto& missing = shaders.Missing;
    // Other names are found only if Load has already read their shader. An engine shader that
    // failed once returns null at once, so its error is logged a single time.
    if (!name.starts_with("Engine/") || std::find(missing.begin(), missing.end(), name) != missing.end())
        return nullptr;
    Shader* own = Load(name);
    if (!own) {
        Log::Error(fmt::format("[Shader] {} is missing or damaged, and with it a part of every picture", name));
        missing.emplace_back(name);
    }
    return own;
}

bool Shader::IsSupported() const {
    // The judge, if set, decides alone. Without a judge or a renderer, every shader counts as
    // supported.
    if (shaders.Judge) return shaders.Judge(*this);
    Renderer* renderer = Renderer::Current();
    return !renderer || renderer->Supports(*this);
}

bool Shader::Has(PropertyId property) const {
    return std::any_of(file->Properties.begin(), file->Properties.end(),
                       [property](const ShaderProperty& declared) { return declared.Id == property; });
}

void Shader::JudgeSupport(std::function<bool(const Shader&)> judge) { shaders.Judge = std::move(judge); }
void Shader::ResetStatics() {
    shaders.Judge = nullptr;
    // Engine shaders that failed to load get another try after a reset.
    shaders.Missing.clear();
}
