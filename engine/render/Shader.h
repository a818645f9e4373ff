#pragma once

#include "engine/base/Ref.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

struct ShaderFile;

// The name of a shader property, turned into a number once:
//     static const PropertyId Flash("_Flash");
struct PropertyId {
    explicit PropertyId(std::string_view name);
    std::string_view Name() const;
    bool operator==(const PropertyId&) const = default;

    int Value;
};

// A shader file from the resources. It is compiled when it is first drawn.
class Shader final : public Referable {
public:
    ~Shader();

    // Loads a shader by resource path, such as "Quorbel/Water". Null if it is missing or damaged. Shaders are loaded
    // once and stay in memory.
    static Shader* Load(std::string_view resourcePath);
    // Finds a shader by the name in its first lines, among the loaded ones and the engine's own, such as "Engine/Ui".
    static Shader* Find(std::string_view name);

    const std::string& Name() const;
    const std::string& Path() const { return path; }
    // Whether this device can run the shader. Always true without a graphics card.
    bool IsSupported() const;
    // Whether the shader declares this property.
    bool Has(PropertyId property) const;
    // The parsed file: how the shader draws, its properties and its program text.
    const ShaderFile& File() const { return *file; }

    // For tests: decides which shaders count as supported. An empty function asks the renderer again.
    static void JudgeSupport(std::function<bool(const Shader&)> judge);
    static void ResetStatics();

private:
    Shader(std::string path, ShaderFile file);

    std::string path;
    std::unique_ptr<const ShaderFile> file;
};
