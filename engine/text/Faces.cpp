#include "engine/text/Faces.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/store/Resources.h"

#include <hb-ot.h>
#include <hb.h>

#include <filesystem>
#include <fmt/format.h>
#include <sstream>

namespace {
const Statics::Entry reset{&Font::ResetStatics};

std::unique_ptr<FontLibrary>& Held() {
    static std::unique_ptr<FontLibrary> library;
    return library;
}
constexpr std::string_view RoleNames[] = {"Display", "Body"};

// Whether the font file contains all tables that its own directory lists.
bool IsWhole(hb_blob_t* blob) {
    unsigned length = 0;
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(hb_blob_get_data(blob, &length));
    const auto number = [bytes](unsigned at, unsigned size) {
        std::uint64_t value = 0;
        for (unsigned byte = 0; byte < size; ++byte) value = value << 8 | bytes[at + byte];
        return value;
    };
    // Sizes in bytes of the font file's header and of each entry in its directory.
    constexpr unsigned Head = 12, Entry = 16;
    const unsigned tables = length < Head ? 0 : static_cast<unsigned>(number(4, 2));
    if (tables == 0 || length < Head + tables * Entry) return false;
    for (unsigned at = Head; at < Head + tables * Entry; at += Entry)
        if (number(at + 8, 4) + number(at + 12, 4) > length) return false;
    return true;
}
} // namespace

Face::~Face() {
    hb_font_destroy(font);
    hb_blob_destroy(blob);
}

hb_font_t* Face::Shaper() {
    if (opened) return font;
    opened = true;
    const auto file = Resources::File("Fonts/" + name);
    if (file) blob = hb_blob_create_from_file_or_fail(file->c_str());
    if (!blob || !IsWhole(blob)) {
        Log::Error(fmt::format("[Text] The font {} is {}", name, blob ? "damaged" : "missing"));
        return nullptr;
    }
    hb_face_t* face = hb_face_create(blob, 0);
    unit = scale / static_cast<float>(hb_face_get_upem(face));
    font = hb_font_create(face);
    hb_face_destroy(face);
    hb_font_make_immutable(font);
    return font;
}

std::uint32_t Face::GlyphFor(char32_t letter) {
    hb_codepoint_t glyph = 0;
    return Shaper() && hb_font_get_nominal_glyph(font, letter, &glyph) ? glyph : 0;
}

std::span<const std::uint8_t> Face::File() {
    if (!Shaper()) return {};
    unsigned length = 0;
    const char* data = hb_blob_get_data(blob, &length);
    return {reinterpret_cast<const std::uint8_t*>(data), length};
}

FontLibrary& FontLibrary::Current() {
    std::unique_ptr<FontLibrary>& library = Held();
    if (!library) library.reset(new FontLibrary());
    return *library;
}

void FontLibrary::Reset() { Held().reset(); }

FontLibrary::FontLibrary() {
    const auto list = Resources::Text("Fonts/Faces");
    if (!list) {
        Log::Error("[Text] The list of fonts is missing");
        return;
    }
    Read(*list);
    if (sequences.empty()) Log::Error("[Text] The list of fonts is damaged");
    MixIn(*list);
    for (const auto& face : faces) {
        std::error_code error;
        const auto file = Resources::File("Fonts/" + face->Name());
        MixIn(fmt::to_string(file ? std::filesystem::file_size(*file, error) : 0));
    }
}

void FontLibrary::MixIn(std::string_view text) {
    for (const char letter : text) fingerprint = (fingerprint ^ static_cast<std::uint8_t>(letter)) * 16777619u;
}

int FontLibrary::Find(std::string_view name) const {
    for (int face = 0; face < Count(); ++face)
        if (faces[face]->Name() == name) return face;
    return -1;
}

void FontLibrary::Read(std::string_view list) {
    std::vector<Sequence> languages;
    std::istringstream lines{std::string(list)};
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string kind, name, word;
        words >> kind >> name;
        if (kind == "face") {
            float scale = 1, grow = 0;
            while (words >> word)
                if (word == "scale")
                    words >> scale;
                else if (word == "grow")
                    words >> grow;
            faces.push_back(std::make_unique<Face>(name, scale, grow));
        } else if (kind == "role" || kind == "language") {
            Sequence sequence{name == RoleNames[1] ? FontRole::Body : FontRole::Display, {}, {}};
            while (words >> word)
                if (const int face = Find(word); face >= 0) sequence.Faces.push_back(face);
            if (kind == "language") sequence.Language = name;
            (kind == "language" ? languages : sequences).push_back(std::move(sequence));
        }
    }
    // A language's own fonts come right after the first font of the role, which draws Latin letters in every language.
    const std::size_t roles = sequences.size();
    for (const Sequence& language : languages)
        for (std::size_t role = 0; role < roles; ++role) {
            Sequence sequence{sequences[role].Role, language.Language, sequences[role].Faces};
            if (sequence.Faces.empty()) continue;
            for (auto face = language.Faces.rbegin(); face != language.Faces.rend(); ++face) {
                std::erase(sequence.Faces, *face);
                sequence.Faces.insert(sequence.Faces.begin() + 1, *face);
            }
            sequences.push_back(std::move(sequence));
        }
}

std::span<const int> FontLibrary::Order(FontRole role, std::string_view language) const {
    const std::string_view code = language.substr(0, language.find('-'));
    const Sequence* found = nullptr;
    for (const Sequence& sequence : sequences)
        if (sequence.Role == role && (sequence.Language.empty() || sequence.Language == code)) found = &sequence;
    return found ? std::span<const int>(found->Faces) : std::span<const int>();
}

Font& FontLibrary::Get(FontRole role) {
    std::unique_ptr<Font>& font = fonts[static_cast<int>(role)];
    if (font) return *font;
    font.reset(new Font(std::string(RoleNames[static_cast<int>(role)]), role));
    const auto order = Order(role, {});
    hb_font_t* shaper = order.empty() ? nullptr : At(order[0]).Shaper();
    if (!shaper) return *font;
    font->complete = true;
    const float unit = At(order[0]).Unit();
    hb_font_extents_t extents;
    if (hb_font_get_h_extents(shaper, &extents)) {
        font->ascent = extents.ascender * unit;
        font->descent = -extents.descender * unit;
        font->lineHeight = font->ascent + font->descent + extents.line_gap * unit;
    }
    hb_glyph_extents_t capital;
    if (hb_font_get_glyph_extents(shaper, At(order[0]).GlyphFor('H'), &capital))
        font->capHeight = capital.y_bearing * unit;
    return *font;
}
