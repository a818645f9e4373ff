#pragma once

#include <string>
#include <string_view>

// An instrument of the sound font, and the range in which it sounds natural. Keys are MIDI note numbers: 60 is c4.
struct Instrument {
    std::string_view Name;
    int Bank, Program; // General MIDI numbers; bank 128 holds the drums, which are selected by their key
    int Lowest, Highest;
    double Loose;          // how far notes may miss the beat, in milliseconds
    bool Breathes = false; // a wind instrument: long notes get a vibrato

    bool IsDrum() const { return Bank == 128; }
    static const Instrument& Named(std::string_view name); // throws if there is no such instrument
};

struct Player {
    std::string Name;
    const Instrument* Plays;
    double Volume = 90, Pan = 0, Room = 35;
    double Late = 0; // milliseconds after the beat
    int Low = 0;     // the lowest key for chords and their steps
};
