/*
 * Builds shader programs from text and sets their uniforms. Get looks for a variant with the same
 * keywords, choices and use. If there is none, it has Compile put both stages together, link them
 * and look up the uniform locations. Use then binds the program and uploads numbers and colours,
 * but only after a version number has changed. The field current holds the name of the program
 * bound last by Use, and a program bound without updating it could make Use skip a needed switch.
 */
#include "engine/render/gl/GlPrograms.h"

#include "engine/base/Log.h"
#include "engine/render/Light.h"
#include "engine/store/Resources.h"

#include <algorithm>
#include <charconv>
#include <fmt/format.h>

namespace {
// The first list that holds the property wins: overrides, then values, then the globals. Both
// pointers may be null, and a null result leaves the default to the caller.
const MaterialValues::Value* ValueOf(PropertyId id, const MaterialValues* values, const MaterialValues* overrides) {
    const MaterialValues& globals = ShaderGlobals();
    for (const MaterialValues* from : {overrides, values, &globals})
        if (const MaterialValues::Value* value = from ? from->Find(id) : nullptr) return value;
    return nullptr;
}

// Shader source put together from several files. It can translate the compiler's messages back to file names.
class ProgramText {
public:
    // Compilers report some errors in file 0 wherever they are, so file 0 is the shader's own file.
    ProgramText(std::string begin, std::string own) : text(std::move(begin)), files{std::move(own)} {}

    // Keeps compiler messages in step with the rows of each file. If row 12 is an include, line is
    // already 13 when the included text ends, so the second #line directive continues at 13 in
    // this file.
    void Add(std::string_view path, int firstLine, std::string_view part) {
        const std::size_t file = FileNumber(path);
        text += fmt::format("#line {} {}\n", firstLine, file);
        int line = firstLine;
        while (!part.empty()) {
            const std::string_view row = part.substr(0, part.find('\n'));
            part.remove_prefix(std::min(row.size() + 1, part.size()));
            ++line;
            if (!row.starts_with("#include")) {
                text.append(row).append("\n");
                continue;
            }
            const std::size_t begin = row.find('"') + 1, end = row.rfind('"');
            const std::string included(begin < end ? row.substr(begin, end - begin) : "");
            AddFile(included);
            text += fmt::format("#line {} {}\n", line, file);
        }
    }
    // Add registers the path before it reads the rows, so files that include each other don't
    // recurse forever. A missing file is only noted here, and CompileStage gives up once the text
    // is complete.
    void AddFile(const std::string& path) {
        if (std::find(files.begin(), files.end(), path) != files.end()) return; // each file is included only once
        if (const std::optional<std::string> part = Resources::Text(path))
            Add(path, 1, *part);
        else
            missing = path;
    }
    void AddLine(std::string_view line) { text.append(line).append("\n"); }
    const std::string& Text() const { return text; }
    const std::string& Missing() const { return missing; } // path of an included file that doesn't exist

    // Replaces the file number in a compiler message by the file's name. Messages look like "0:12(5): error: ..." or
    // "ERROR: 0:12: ...".
    std::string Readable(std::string_view message) const {
        // Only the first number counts. In "ERROR: 0:12: bad" the 0 is followed by a colon and
        // becomes the shader's path, which gives "ERROR: path:12: bad". If no colon follows the
        // number, or no file has it, the message stays as it is.
        for (std::size_t at = 0; at + 2 < message.size(); ++at) {
            std::size_t file = 0;
            const auto [end, error] = std::from_chars(message.data() + at, message.data() + message.size(), file);
            if (error != std::errc()) continue;
            if (*end != ':' || file >= files.size()) break;
            return fmt::format("{}{}{}", message.substr(0, at), files[file],
                               std::string_view(end, static_cast<std::size_t>(message.data() + message.size() - end)));
        }
        return std::string(message);
    }

private:
    std::size_t FileNumber(std::string_view path) {
        const auto known = std::find(files.begin(), files.end(), path);
        const auto number = static_cast<std::size_t>(known - files.begin());
        if (known == files.end()) files.emplace_back(path);
        return number;
    }

    std::string text, missing;
    std::vector<std::string> files;
};
} // namespace

GLuint GlPrograms::CompileStage(const Shader& shader, const Variant& variant, GLenum stage) const {
    const ShaderFile& file = shader.File();
    const bool canvas = file.Queue == DrawQueue::Canvas, screen = file.Queue == DrawQueue::Screen;
    // The version directive has to be the first line, and the defines have to come before the
    // engine's file so that its conditions can see them.
    ProgramText program("#version 300 es\n", shader.Path());
    program.AddLine(stage == GL_VERTEX_SHADER ? "#define VERTEX" : "#define FRAGMENT");
    if (!usesHalves) program.AddLine("#define EIGHT_BITS");
    if (file.Queue == DrawQueue::Sky) program.AddLine("#define SKY");
    for (const auto& [use, keyword] : {std::pair(ReceivesShadows, "SHADOWS"),
                                       {IntoShadows, "SHADOW_PICTURE"},
                                       {Clipped, "CLIPPED"},
                                       {Masked, "MASKED"},
                                       {SeesPicture, "PICTURE_BEHIND"},
                                       {LargeFields, "LARGE_FIELDS"}})
        if (variant.Use & use) program.AddLine(fmt::format("#define {}", keyword));
    for (const std::string& keyword : variant.Keywords) program.AddLine(fmt::format("#define {}", keyword));

    program.AddFile(canvas ? "Engine/Canvas" : screen ? "Engine/Screen" : "Engine/Scene");
    // Get collected the choices by walking the same properties in the same order, so each Choice
    // property takes the next value. It becomes a define and not a uniform, which is why every
    // combination needs its own variant.
    auto choice = variant.Choices.begin();
    for (const ShaderProperty& property : file.Properties) {
        using enum ShaderProperty::Kind;
        const std::string_view name = property.Id.Name();
        if (property.Is == Choice)
            program.AddLine(fmt::format("#define {} {}", name, *choice++));
        else
            program.AddLine(fmt::format("uniform {} {};",
                                        property.Is == Texture  ? "sampler2D"
                                        : property.Is == Number ? "float"
                                                                : "vec4",
                                        name));
    }
    const bool intoShadows = variant.Use & IntoShadows;
    const ShaderFile::Section& own = stage == GL_VERTEX_SHADER ? file.Vertex
                                     : intoShadows             ? file.Shadow
                                                               : file.Fragment;
    // Used when the shader has no section of its own for the stage, so that Place or LetThrough is
    // defined anyway.
    const std::string_view standard = stage == GL_VERTEX_SHADER ? "void Place() {}"
                                      : intoShadows             ? "vec3 LetThrough() { return vec3(0.0); }"
                                                                : "";
    if (own.Text.empty())
        program.AddLine(standard);
    else
        program.Add(shader.Path(), own.Line, own.Text);
    program.AddLine("void main() { Run(); }");
    if (!program.Missing().empty()) {
        Log::Error(fmt::format("[Shader] {}: no file {} to include", shader.Path(), program.Missing()));
        return 0;
    }

    const GLuint name = gl->CreateShader(stage);
    const char* text = program.Text().c_str();
    gl->ShaderSource(name, 1, &text, nullptr);
    gl->CompileShader(name);
    GLint compiled = 0, length = 0;
    gl->GetShaderiv(name, GL_COMPILE_STATUS, &compiled);
    if (compiled) return name;
    gl->GetShaderiv(name, GL_INFO_LOG_LENGTH, &length);
    std::string messages(static_cast<std::size_t>(std::max(length, 1)), '\0');
    gl->GetShaderInfoLog(name, length, nullptr, messages.data());
    for (std::size_t begin = 0; begin < messages.size();) {
        const std::size_t end = std::min(messages.find('\n', begin), messages.size());
        const std::string_view line = std::string_view(messages).substr(begin, end - begin);
        // A row of one character or none is a blank line, or the closing zero that the length
        // includes.
        if (line.size() > 1) Log::Error(fmt::format("[Shader] {}", program.Readable(line)));
        begin = end + 1;
    }
    gl->DeleteShader(name);
    return 0;
}

void GlPrograms::Compile(const Shader& shader, Variant& variant) const {
    GlProgram& program = variant.Program;
    const GLuint vertex = CompileStage(shader, variant, GL_VERTEX_SHADER);
    const GLuint fragment = vertex ? CompileStage(shader, variant, GL_FRAGMENT_SHADER) : 0;
    if (!fragment) return;
    const GLuint name = gl->CreateProgram();
    gl->AttachShader(name, vertex);
    gl->AttachShader(name, fragment);
    gl->LinkProgram(name);
    // The program keeps its attached shaders alive, so these are only marked here and go when the
    // program is deleted.
    gl->DeleteShader(vertex);
    gl->DeleteShader(fragment);
    GLint linked = 0;
    gl->GetProgramiv(name, GL_LINK_STATUS, &linked);
    if (!linked) {
        char message[1024] = "";
        gl->GetProgramInfoLog(name, sizeof message, nullptr, message);
        Log::Error(fmt::format("[Shader] {}: {}", shader.Path(), message));
        gl->DeleteProgram(name);
        return;
    }
    program.Name = name;
    const auto find = [&](const char* uniform) { return gl->GetUniformLocation(name, uniform); };
    const GLuint block = gl->GetUniformBlockIndex(name, "Frame");
    if (block != GL_INVALID_INDEX) gl->UniformBlockBinding(name, block, 0);
    // Uniform1i writes to the bound program, so the new one must be bound before the samplers get
    // their units. Get sets current to 0 afterwards for this reason.
    gl->UseProgram(name);
    const ShaderFile& file = shader.File();
    // The position in the list is the texture unit: on a canvas Picture gets 0, Mask 1 and the
    // first texture property 2. A sampler that the linker removed keeps its place with location
    // -1, which the library ignores.
    const auto addSampler = [&](const char* uniform) {
        const auto unit = static_cast<GLint>(program.Samplers.size());
        program.Samplers.push_back({find(uniform), unit});
        gl->Uniform1i(program.Samplers.back().Location, unit);
    };
    if (file.Queue == DrawQueue::Canvas) {
        addSampler("Picture");
        addSampler("Mask");
    }
    // A Choice was written as a define and has no uniform, so its location is -1 and it stays out
    // of Numbers. Numbers points into the shader's property list, which must therefore stay in
    // place while the program is used.
    for (const ShaderProperty& property : file.Properties) {
        const std::string uniform(property.Id.Name());
        if (property.Is == ShaderProperty::Kind::Texture)
            addSampler(uniform.c_str());
        else if (const GLint location = find(uniform.c_str()); location >= 0)
            program.Numbers.push_back({location, &property});
    }
    gl->Uniform1i(find("ShadowPicture"), ShadowUnit);
    gl->Uniform1i(find("SolidPicture"), SolidUnit);
    program.CanvasSize = find("CanvasSize");
    program.ClipArea = find("ClipArea");
    program.ClipSoftness = find("ClipSoftness");
    program.ToMask = find("ToMask");
    program.Cuts = find("Cuts");
    program.Texels = find("Texels");
}

// The returned reference holds until Release, because variants sit behind pointers and don't move
// when the list grows.
GlProgram& GlPrograms::Get(const Shader& shader, const Material* look, const MaterialValues* overrides, unsigned use) {
    choices.clear();
    for (const ShaderProperty& property : shader.File().Properties) {
        if (property.Is != ShaderProperty::Kind::Choice) continue;
        const MaterialValues::Value* value = ValueOf(property.Id, look, overrides);
        choices.push_back(RoundToInt(value ? value->Numbers.x : property.Default.x));
    }
    auto entry =
        std::find_if(entries.begin(), entries.end(), [&](const Entry& known) { return known.Source == &shader; });
    if (entry == entries.end()) entry = entries.insert(entry, {&shader, {}});
    static const std::vector<std::string> none;
    const std::vector<std::string>& keywords = look ? look->Keywords() : none;
    for (const auto& variant : entry->Variants)
        if (variant->Use == use && variant->Choices == choices && variant->Keywords == keywords)
            return variant->Program;
    // The variant is stored before compiling and stays even if that fails, so a broken one logs
    // its errors once and not on every call.
    entry->Variants.push_back(std::make_unique<Variant>(Variant{keywords, choices, use, {}}));
    Compile(shader, *entry->Variants.back());
    current = 0;
    return entry->Variants.back()->Program;
}

void GlPrograms::Use(GlProgram& program, const MaterialValues* values, const MaterialValues* overrides, bool asLight) {
    if (current != program.Name) gl->UseProgram(program.Name);
    current = program.Name;
    const std::uint32_t look = values ? values->Version() : 0, over = overrides ? overrides->Version() : 0,
                        global = ShaderGlobals().Version();
    // Uniform values belong to the program and survive a switch to another, so with equal versions
    // nothing needs uploading. IsFresh forces the first upload, since the versions stored in a new
    // program could match by chance.
    if (!program.IsFresh && look == program.LookVersion && over == program.OverrideVersion
        && global == program.GlobalVersion)
        return;
    program.LookVersion = look;
    program.OverrideVersion = over;
    program.GlobalVersion = global;
    program.IsFresh = false;
    for (const GlProgram::Number& number : program.Numbers) {
        const MaterialValues::Value* value = ValueOf(number.Property->Id, values, overrides);
        Vec4 given = value ? value->Numbers : number.Property->Default;
        // The kind of the value found decides, and the declared kind only if there is none. So
        // plain numbers set for a colour property are uploaded unconverted, even with asLight.
        const bool isColor =
            value ? value->Is == MaterialValues::Kind::Color : number.Property->Is == ShaderProperty::Kind::Color;
        if (isColor && asLight) given = ToLight(Color(given.x, given.y, given.z, given.w));
        if (number.Property->Is == ShaderProperty::Kind::Number)
            gl->Uniform1f(number.Location, given.x);
        else
            gl->Uniform4fv(number.Location, 1, &given.x);
    }
}

void GlPrograms::Release() {
    for (const Entry& entry : entries)
        for (const auto& variant : entry.Variants) gl->DeleteProgram(variant->Program.Name);
    entries.clear();
    // A later program may get a deleted one's name, and an old value here would keep Use from
    // binding it.
    current = 0;
}
