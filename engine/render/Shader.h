#pragma once

#include "engine/base/Ref.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

struct ShaderFile;

// A named shader property, resolved to a number once:
//     static const PropertyId Flash("_Flash");
struct PropertyId {
    explicit PropertyId(std::string_view name);
    std::string_view Name() const;
    bool operator==(const PropertyId&) const = default;

    int Value;
};

// A shader program, a file under resources/. The graphics card sees it when it is first drawn.
class Shader final : public Referable {
public:
    ~Shader();

    // By resource path ("Quorbel/Water"); none when there is no such file. Loaded once, kept for the process.
    static Shader* Load(std::string_view resourcePath);
    // By the name that the file gives itself, among the loaded and the built-in ones ("Engine/Sprite", "Engine/Ui").
    static Shader* Find(std::string_view name);

    const std::string& Name() const;
    const std::string& Path() const { return path; }
    // Whether this device can run it. Without a graphics card every shader counts as supported.
    bool IsSupported() const;
    // Whether its source declares the property.
    bool Has(PropertyId property) const;
    // How it draws, its properties and its program text.
    const ShaderFile& File() const { return *file; }

    // Tests: decides what counts as supported; none asks the renderer again.
    static void JudgeSupport(std::function<bool(const Shader&)> judge);
    static void ResetStatics();

private:
    Shader(std::string path, ShaderFile file);

    std::string path;
    std::unique_ptr<const ShaderFile> file;
};
