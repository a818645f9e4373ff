#include "tools/sound/Harmony.h"

#include <algorithm>
#include <cstdlib>
#include <fmt/format.h>
#include <limits>
#include <stdexcept>

namespace {
struct Kind {
    std::string_view Name;
    std::vector<int> Steps;
};
const std::vector<Kind> Kinds{
    {"", {0, 4, 7}},         {"m", {0, 3, 7}},        {"7", {0, 4, 7, 10}},     {"m7", {0, 3, 7, 10}},
    {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}},     {"m6", {0, 3, 7, 9}},     {"dim", {0, 3, 6}},
    {"dim7", {0, 3, 6, 9}},  {"m7b5", {0, 3, 6, 10}}, {"sus4", {0, 5, 7}},      {"7sus4", {0, 5, 7, 10}},
    {"9", {0, 4, 10, 14}},   {"add9", {0, 4, 7, 14}}, {"m9", {0, 3, 10, 14}},   {"aug", {0, 4, 8}},
    {"5", {0, 7}},           {"7b9", {0, 4, 10, 13}}, {"maj9", {0, 4, 11, 14}}, {"sus2", {0, 2, 7}},
};

int TakePitch(std::string_view& name) {
    constexpr std::string_view Letters = "C D EF G A B";
    const std::size_t step = name.empty() || name[0] == ' ' ? Letters.npos : Letters.find(name[0]);
    if (step == Letters.npos) throw std::runtime_error("");
    name.remove_prefix(1);
    int pitch = static_cast<int>(step);
    if (name.starts_with('#') || name.starts_with('b')) {
        pitch += name[0] == '#' ? 1 : 11;
        name.remove_prefix(1);
    }
    return pitch % 12;
}
} // namespace

Chord::Chord(std::string_view name) {
    try {
        std::string_view rest = name;
        Root = Bass = TakePitch(rest);
        if (const std::size_t slash = rest.find('/'); slash != rest.npos) {
            std::string_view bass = rest.substr(slash + 1);
            Bass = TakePitch(bass);
            rest = rest.substr(0, slash);
        }
        const auto kind = std::find_if(Kinds.begin(), Kinds.end(), [&](const Kind& one) { return one.Name == rest; });
        if (kind == Kinds.end()) throw std::runtime_error("");
        Steps = kind->Steps;
    } catch (const std::exception&) {
        throw std::runtime_error(fmt::format("there is no chord \"{}\"", name));
    }
}

bool Chord::Has(int key) const {
    return std::any_of(Steps.begin(), Steps.end(), [&](int step) { return (Root + step - key) % 12 == 0; });
}

int Chord::Degree(int number) const {
    const int below = (Root - Bass + 12) % 12; // from the bass note up to the root
    const auto own = [&](int low, int high, int otherwise) {
        for (const int step : Steps)
            if (step % 12 >= low && step % 12 <= high) return (below + step) % 12;
        return (below + otherwise) % 12;
    };
    switch (number) {
    case 1:
        return 0;
    case 2:
        return (below + 2) % 12;
    case 3:
        return own(3, 4, 5);
    case 4:
        return (below + 5) % 12;
    case 5:
        return own(6, 8, 7);
    case 6:
        return (below + 9) % 12;
    case 7:
        return own(9, 11, 10);
    default:
        return 12;
    }
}

std::vector<int> Harmony::Voicing(const Chord& chord, int lowest, int highest, const std::vector<int>& before) {
    std::vector<int> best;
    int least = std::numeric_limits<int>::max();
    for (std::size_t inversion = 0; inversion < chord.Steps.size(); ++inversion)
        for (int base = lowest; base < lowest + 24; ++base) {
            if ((base - chord.Root - chord.Steps[inversion]) % 12 != 0) continue;
            std::vector<int> keys{base};
            for (std::size_t next = 1; next < chord.Steps.size(); ++next) {
                const int step = chord.Steps[(inversion + next) % chord.Steps.size()];
                int key = keys.back() + 1;
                while ((key - chord.Root - step) % 12 != 0) ++key;
                keys.push_back(key);
            }
            if (keys.back() > highest) continue;
            int moved = 0;
            if (before.empty())
                moved = std::abs(keys.front() + keys.back() - lowest - highest);
            else
                for (std::size_t voice = 0; voice < keys.size(); ++voice)
                    moved += std::abs(keys[voice] - before[std::min(voice, before.size() - 1)]);
            if (moved < least) {
                least = moved;
                best = keys;
            }
        }
    if (best.empty()) throw std::runtime_error("a chord does not fit between its lowest and highest key");
    return best;
}

std::array<int, 4> Harmony::Ukulele(const Chord& chord) {
    constexpr std::array<int, 4> Strings{67, 60, 64, 69}; // g4 c4 e4 a4
    constexpr int Frets = 5;
    std::array<int, 4> best = Strings;
    int least = std::numeric_limits<int>::max();
    for (int grip = 0; grip < Frets * Frets * Frets * Frets; ++grip) {
        std::array<int, 4> keys = Strings;
        int cost = 0, rest = grip, lowest = Frets, highest = 0;
        bool fits = true;
        for (int& key : keys) {
            const int fret = rest % Frets;
            rest /= Frets;
            key += fret;
            fits = fits && chord.Has(key);
            cost += fret;
            if (fret > 0) lowest = std::min(lowest, fret);
            highest = std::max(highest, fret);
        }
        for (const int step : chord.Steps) { // a missing fifth matters least
            const bool there =
                std::any_of(keys.begin(), keys.end(), [&](int key) { return (key - chord.Root - step) % 12 == 0; });
            if (!there) cost += step == 7 ? 8 : 30;
        }
        cost += 3 * std::max(0, highest - lowest - 2);
        if (fits && cost < least) {
            least = cost;
            best = keys;
        }
    }
    return best;
}
