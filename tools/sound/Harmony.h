#pragma once

#include <array>
#include <string_view>
#include <vector>

// Keys are MIDI note numbers: 60 is c4, and an octave has 12.
struct Chord {
    int Root = 0, Bass = 0;    // 0 to 11, counted from c
    std::vector<int> Steps{0}; // the chord's notes, in half tones above the root

    // Reads names such as "C", "Am7", "F/G", "Bbmaj7" and "Dm7b5". Throws if it doesn't know the chord.
    explicit Chord(std::string_view name);
    bool Has(int key) const;
    // Half tones from the bass note to a step of the chord: 1 is the bass note, 3, 5 and 7 are the chord's other notes,
    // 2, 4 and 6 lie between them, 8 is an octave up.
    int Degree(int number) const;
};

namespace Harmony {
// Chooses keys for a chord: one for each of its notes, at most four, within a range and as close as possible to the
// keys of the previous chord.
std::vector<int> Voicing(const Chord& chord, int lowest, int highest, const std::vector<int>& before);
// The keys that a ukulele's four strings play when a hand grips this chord.
std::array<int, 4> Ukulele(const Chord& chord);
} // namespace Harmony
