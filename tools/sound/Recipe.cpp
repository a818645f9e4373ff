#include "tools/sound/Recipe.h"

#include "tools/sound/Instruments.h"

#include <charconv>
#include <cmath>
#include <fmt/format.h>
#include <stdexcept>

namespace {
std::string_view Trimmed(std::string_view text) {
    const std::size_t first = text.find_first_not_of(" \t\r");
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(" \t\r") - first + 1);
}

std::vector<std::string_view> Split(std::string_view text, std::string_view between) {
    std::vector<std::string_view> parts;
    for (std::size_t end; (end = text.find(between)) != text.npos; text.remove_prefix(end + between.size()))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

double Number(std::string_view text) {
    if (const double hertz = NoteHertz(text)) return hertz;
    double number = 0;
    const auto [rest, problem] = std::from_chars(text.data(), text.data() + text.size(), number);
    const std::string_view unit(rest, static_cast<std::size_t>(text.data() + text.size() - rest));
    if (problem != std::errc() || !(unit.empty() || unit == "ms" || unit == "s"))
        throw std::runtime_error(fmt::format("\"{}\" is neither a number nor a note", text));
    return unit == "ms" ? number / 1000 : number;
}

std::uint32_t Seed(std::string_view name, std::size_t variant) {
    std::uint32_t seed = 2166136261u;
    for (const char letter : name) seed = (seed ^ static_cast<unsigned char>(letter)) * 16777619u;
    return seed + static_cast<std::uint32_t>(variant) * 7919u;
}
} // namespace

double NoteHertz(std::string_view name) {
    constexpr std::string_view Letters = "c d ef g a b";
    if (name.empty()) return 0;
    const std::size_t step = name[0] == ' ' ? Letters.npos : Letters.find(name[0]);
    if (step == Letters.npos) return 0;
    name.remove_prefix(1);
    int key = static_cast<int>(step);
    if (!name.empty() && (name[0] == '#' || name[0] == 'b')) {
        key += name[0] == '#' ? 1 : -1;
        name.remove_prefix(1);
    }
    if (name.size() != 1 || name[0] < '0' || name[0] > '9') return 0;
    return 440 * std::exp2((key - 9) / 12.0 + (name[0] - '4'));
}

double Curve::At(double share, bool asPitch) const {
    const double place = std::clamp(share, 0.0, 1.0) * static_cast<double>(points.size() - 1);
    const auto first = static_cast<std::size_t>(place);
    const double from = points[first], to = points[std::min(first + 1, points.size() - 1)];
    const double on = place - static_cast<double>(first);
    return asPitch ? from * std::pow(to / from, on) : from + (to - from) * on;
}

Layer::Layer(std::string_view line) {
    for (std::string_view word : Split(line, " ")) {
        if (word.empty()) continue;
        const std::size_t sign = word.find('=');
        if (Instrument.empty())
            Instrument = word;
        else if (sign == word.npos)
            throw std::runtime_error(fmt::format("\"{}\" has no value", word));
        else
            values.emplace(word.substr(0, sign), word.substr(sign + 1));
    }
}

std::string Layer::Chosen(std::string_view name, std::size_t variant) const {
    const auto found = values.find(name);
    if (found == values.end()) return "";
    used[found->first] = true;
    const auto choices = Split(found->second, "|");
    return std::string(choices[variant % choices.size()]);
}

std::size_t Layer::NotesOf(std::string_view name, std::size_t variant) const {
    return Split(Chosen(name, variant), ",").size();
}

std::string Layer::Note::Word(std::string_view name, std::string_view otherwise) const {
    const std::string chosen = Of->Chosen(name, Variant);
    const auto notes = Split(chosen, ",");
    return std::string(chosen.empty() ? otherwise : notes[Number % notes.size()]);
}

Curve Layer::Note::Moving(std::string_view name, const Curve& otherwise) const {
    const std::string text = Word(name, "");
    if (text.empty()) return otherwise;
    std::vector<double> points;
    for (const std::string_view point : Split(text, ">")) {
        const auto range = Split(point, "..");
        const double low = ::Number(range.front()), high = ::Number(range.back());
        points.push_back(range.size() > 1 ? low * std::pow(high / low, Luck->Between(0, 1)) : low);
    }
    return Curve(std::move(points));
}

double Layer::Note::Value(std::string_view name, double otherwise) const { return Moving(name, otherwise).At(0); }

void Layer::ExpectAllUsed() const {
    for (const auto& [name, value] : values)
        if (!used.contains(name)) throw std::runtime_error(fmt::format("{} knows no \"{}\"", Instrument, name));
}

std::vector<Recipe> Recipe::ReadAll(std::string_view text) {
    std::vector<Recipe> recipes;
    int number = 0;
    for (const std::string_view whole : Split(text, "\n")) {
        ++number;
        const std::string_view line = whole.substr(0, whole.starts_with('#') ? 0 : whole.find(" #"));
        const std::string_view words = Trimmed(line);
        if (words.empty()) continue;
        try {
            if (line[0] != ' ') {
                const auto parts = Split(words, " x");
                recipes.push_back({.Name = std::string(Trimmed(parts[0]))});
                if (parts.size() > 1) recipes.back().Variants = static_cast<std::size_t>(Number(parts[1]));
            } else if (recipes.empty()) {
                throw std::runtime_error("a layer of no sound");
            } else {
                recipes.back().Layers.emplace_back(words);
            }
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format("line {}: {}", number, error.what()));
        }
    }
    return recipes;
}

Wave Recipe::Play(std::size_t variant) const {
    Chance luck(Seed(Name, variant));
    Wave sound;
    for (const Layer& layer : Layers) {
        try {
            PlayLayer(layer, variant, luck, sound);
            layer.ExpectAllUsed();
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format("{}: {}", Name, error.what()));
        }
    }
    return sound;
}
