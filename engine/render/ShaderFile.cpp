/*
 * Turns the text of a shader file into a ShaderFile, line by line. Parse takes a line as a section
 * header, as section text, or as a setting or property, in that order, so settings are read only
 * before the first section. A line that makes no sense is logged and parsing goes on, so that one
 * run reports them all; the result is dropped at the end. Texture indices and the default for
 * depth writing are worked out last, because they depend on the queue, which any settings line may
 * set.
 */
#include "engine/render/ShaderFile.h"

#include "engine/base/Log.h"

#include <array>
#include <charconv>
#include <fmt/format.h>

namespace {
// Cuts words off the front of a line. Rest is a view, so the text behind it must outlive this
// object and the words it returns.
struct Words {
    std::string_view Rest;

    std::string_view Next() {
        // At the end of the line the search finds nothing; capping its result at the size gives an
        // empty word, which callers take as the end. Counting \r as a space lets files with
        // Windows line ends parse the same.
        const std::size_t begin = std::min(Rest.find_first_not_of(" \t\r"), Rest.size());
        Rest.remove_prefix(begin);
        const std::string_view word = Rest.substr(0, Rest.find_first_of(" \t\r"));
        Rest.remove_prefix(word.size());
        return word;
    }
    std::optional<float> Number() {
        const std::string_view word = Next();
        float number = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        // The number must fill the whole word: "1.5x" stops at the x and is refused, and so is an
        // empty word.
        return error == std::errc() && end == word.data() + word.size() ? std::optional(number) : std::nullopt;
    }
};

// Looks a word up by its exact spelling, including case. Without a match, the target keeps its old
// value.
template <class Value, std::size_t Count>
bool Choose(std::string_view word, const std::array<std::pair<std::string_view, Value>, Count>& choices, Value& into) {
    for (const auto& [name, value] : choices) {
        if (name != word) continue;
        into = value;
        return true;
    }
    return false;
}

template <class Value> using Choice = std::pair<std::string_view, Value>;
constexpr std::array Queues{
    Choice<DrawQueue>{"Solid", DrawQueue::Solid},     Choice<DrawQueue>{"Ground", DrawQueue::Ground},
    Choice<DrawQueue>{"Far", DrawQueue::Far},         Choice<DrawQueue>{"Sky", DrawQueue::Sky},
    Choice<DrawQueue>{"Blended", DrawQueue::Blended}, Choice<DrawQueue>{"Canvas", DrawQueue::Canvas},
    Choice<DrawQueue>{"Screen", DrawQueue::Screen}};
constexpr std::array Blendings{Choice<Blending>{"None", Blending::None}, Choice<Blending>{"Alpha", Blending::Alpha},
                               Choice<Blending>{"Add", Blending::Add},
                               Choice<Blending>{"Multiply", Blending::Multiply}};
constexpr std::array Depths{Choice<bool>{"Write", true}, Choice<bool>{"Keep", false}};
constexpr std::array Faces{Choice<bool>{"Both", true}, Choice<bool>{"Front", false}};
constexpr std::array Kinds{Choice<ShaderProperty::Kind>{"Number", ShaderProperty::Kind::Number},
                           Choice<ShaderProperty::Kind>{"Vector", ShaderProperty::Kind::Vector},
                           Choice<ShaderProperty::Kind>{"Color", ShaderProperty::Kind::Color},
                           Choice<ShaderProperty::Kind>{"Texture", ShaderProperty::Kind::Texture},
                           Choice<ShaderProperty::Kind>{"Choice", ShaderProperty::Kind::Choice}};
// Flat is the direction (0, 0, 1) of a normal map, straight out of the surface, as such maps store
// an axis as half its value plus 0.5.
const std::array Colors{Choice<Vec4>{"White", Vec4(1)}, Choice<Vec4>{"Black", Vec4(0, 0, 0, 1)},
                        Choice<Vec4>{"Gray", Vec4(0.5f, 0.5f, 0.5f, 1)}, Choice<Vec4>{"Clear", Vec4(0)},
                        Choice<Vec4>{"Flat", Vec4(0.5f, 0.5f, 1, 1)}};

// Reads the rest of a property line, whose type is already taken off. The list grows only if the
// property is complete; surplus words are left for Parse to reject.
bool ReadProperty(std::string_view type, Words& words, std::vector<ShaderProperty>& into) {
    ShaderProperty::Kind is;
    if (!Choose(type, Kinds, is)) return false;
    const std::string_view name = words.Next();
    if (name.empty()) return false;
    Vec4 value(0.0f);
    std::string picture;
    bool isData = false;
    if (is == ShaderProperty::Kind::Texture) {
        const std::string_view what = words.Next();
        if (!Choose(what, Colors, value)) {
            // The slash tells a resource path from a misspelt colour: "Whte" is refused here
            // instead of being taken for a picture.
            if (what.find('/') == std::string_view::npos) return false;
            picture = what;
            const std::string_view kind = words.Next();
            isData = kind == "Data";
            if (!isData && !kind.empty()) return false;
        }
    } else {
        // "Number _Speed 2" gives (2, 0, 0, 0), while a Vector or Color with fewer than four
        // numbers is refused.
        const bool single = is == ShaderProperty::Kind::Number || is == ShaderProperty::Kind::Choice;
        for (int channel = 0; channel < (single ? 1 : 4); ++channel) {
            const std::optional<float> number = words.Number();
            if (!number) return false;
            value[channel] = *number;
        }
    }
    into.push_back({PropertyId(name), is, value, std::move(picture), isData});
    return true;
}

// Gives each texture its index in the program. Returns false if there are too many.
bool NumberTextures(ShaderFile& file) {
    constexpr int Most = 8;
    // The first two textures of a canvas shader are the picture and its mask.
    int next = file.Queue == DrawQueue::Canvas ? 2 : 0;
    for (ShaderProperty& property : file.Properties) {
        if (property.Is != ShaderProperty::Kind::Texture) continue;
        // Indices run from 0 to 7. A canvas shader starts at 2, so its seventh texture is one too
        // many.
        if (next == Most) return false;
        property.TextureIndex = next++;
    }
    return true;
}
} // namespace

std::optional<ShaderFile> ShaderFile::Parse(std::string_view path, std::string_view text) {
    ShaderFile file;
    // Stays empty without a Depth line, so that the default can be told from an explicit "Keep".
    std::optional<bool> writesDepth;
    Section* section = nullptr;
    int number = 0;
    bool sound = true;
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        // Skips the line break too; the last line may not have one, and the prefix must not exceed
        // the text.
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        ++number;
        Words words{line.substr(0, line.find("//"))};
        const std::string_view first = words.Next();

        Section* const next = first == "Vertex"     ? &file.Vertex
                              : first == "Fragment" ? &file.Fragment
                              : first == "Shadow"   ? &file.Shadow
                                                    : nullptr;
        // A header stands alone on its line, apart from a comment. This is tested inside sections
        // too, so GLSL code can't have a line with just one of these three words.
        if (next && words.Next().empty()) {
            section = next;
            section->Line = number + 1;
            continue;
        }
        if (section) {
            // Keeps the whole line, with comments and even when blank, so that line numbers
            // counted from the section's Line match the file.
            section->Text.append(line).append("\n");
            continue;
        }
        bool understood = true;
        if (first.empty())
            continue;
        else if (first == "Shader")
            file.Name = words.Next();
        else if (first == "Queue")
            understood = Choose(words.Next(), Queues, file.Queue);
        else if (first == "Blend")
            understood = Choose(words.Next(), Blendings, file.Blend);
        else if (first == "Depth")
            understood = Choose(words.Next(), Depths, writesDepth.emplace());
        else if (first == "Faces")
            understood = Choose(words.Next(), Faces, file.BothSides);
        else if (first == "Reads")
            understood = file.ReadsPicture = words.Next() == "Picture";
        else
            understood = ReadProperty(first, words, file.Properties);
        // Words left over make a line invalid as well: "Queue Sky Far" is reported although Sky is
        // known.
        if (understood && words.Next().empty()) continue;
        Log::Error(fmt::format("[Shader] {}:{}: not understood: {}", path, number, line));
        sound = false;
    }
    if (file.Name.empty() || file.Fragment.Text.empty()) {
        Log::Error(fmt::format("[Shader] {}: it needs a name and a fragment section", path));
        sound = false;
    }
    if (!NumberTextures(file)) {
        Log::Error(fmt::format("[Shader] {}: too many textures", path));
        sound = false;
    }
    // Relies on the order of DrawQueue: Solid, Ground and Far write depth by default, Sky and
    // later queues don't.
    file.WritesDepth = writesDepth.value_or(file.Queue <= DrawQueue::Far);
    return sound ? std::optional(std::move(file)) : std::nullopt;
}
