#pragma once

#include <array>
#include <string_view>
#include <vector>

// Keys are MIDI's: 60 is c4, 12 make an octave.
struct Chord {
    int Root = 0, Bass = 0;    // 0 to 11, from c
    std::vector<int> Steps{0}; // above the root: third, fifth, and what else there is

    // "C", "Am7", "F/G", "Bbmaj7", "Dm7b5". Throws for what it does not know.
    explicit Chord(std::string_view name);
    bool Has(int key) const;
    // 1 is the bass note, 3, 5 and 7 are the chord's own, 2, 4 and 6 lie between them, 8 is an octave up.
    int Degree(int number) const;
};

namespace Harmony {
// As many keys as the chord has notes, up to four, within a range and as near as can be to those before.
std::vector<int> Voicing(const Chord& chord, int lowest, int highest, const std::vector<int>& before);
// What a hand grips on the four strings, from the one nearest to the chin.
std::array<int, 4> Ukulele(const Chord& chord);
} // namespace Harmony
