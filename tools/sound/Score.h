#pragma once

#include "tools/sound/Harmony.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// A piece of music as one writes it down, four beats to the bar:
//
//     tempo 104                              beats a minute
//     swing 58                               how much of a beat its first half takes
//     band uke ukulele volume=80 pan=-30     who plays; late=5 comes so many milliseconds after the beat
//     form Start Verse Verse2                the sections in their order; then it begins anew
//
//     section Verse
//         chords | C | Am7 | Dm7 G7 |
//         tune mf<f | e5 - - g - - c6 - | % |
//     section Verse2 like Verse              with the same lines but for those that follow
//
// The steps of a bar share it evenly, [a b] share one step. A line that is shorter than the chords begins anew.
//     e5 f#       a note; without a number the nearest one of that name
//     1 5 8       steps of the chord, counted from its bass note; "5," lies an octave lower, "3'" higher
//     < >         half a tone below and above the next chord's bass note
//     C  L M T    the whole chord; its low, middle and top note. Chords move no farther than they must
//     D U X       strings struck down, up, and muted
//     x           a stroke on what has no pitch
//     -  .  %     goes on; is silent; the bar before once more
// After them: ! loud, ? soft, * a roll, / slides up from below.
struct Score {
    struct Instrument {
        std::string_view Name;
        int Bank, Program; // General MIDI's; bank 128 holds the drums
        int Lowest, Highest;
        double Loose = 6; // milliseconds by which its players stray
        bool Breathes = false;
    };
    struct Player {
        std::string Name;
        const Instrument* Plays;
        double Volume = 90, Pan = 0, Room = 35, Late = 0;
        int Low = 0; // where its chords and their steps begin
    };
    struct Note {
        double Start, Length; // seconds
        std::size_t By;       // of the band
        int Key, Velocity;
        bool Slides = false;
    };

    std::vector<Player> Band;
    std::vector<Note> Notes;
    double Seconds = 0;
    int Bars = 0;

    explicit Score(std::string_view text); // throws what can't be read
};
