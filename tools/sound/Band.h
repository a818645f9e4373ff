#pragma once

#include <string>
#include <string_view>

// What the sound font has, and how far it sounds natural. Keys are MIDI's: 60 is c4.
struct Instrument {
    std::string_view Name;
    int Bank, Program; // General MIDI's; bank 128 holds the drums, and their only key says which
    int Lowest, Highest;
    double Loose;          // milliseconds by which its players stray
    bool Breathes = false; // long notes begin to shake

    bool IsDrum() const { return Bank == 128; }
    static const Instrument& Named(std::string_view name); // throws when there is none
};

struct Player {
    std::string Name;
    const Instrument* Plays;
    double Volume = 90, Pan = 0, Room = 35;
    double Late = 0; // milliseconds after the beat
    int Low = 0;     // the lowest key for chords and their steps
};
