#pragma once

#include "tools/sound/Band.h"

#include <string_view>
#include <vector>

// A piece of music as the band plays it: not quite on the beat, and never twice with the same force.
struct Score {
    struct Note {
        double Start, Length; // seconds
        std::size_t By;       // of the band
        int Key, Velocity;
        bool Slides = false; // up from below
    };

    std::vector<Player> Band;
    std::vector<Note> Notes; // by start
    double Seconds = 0;      // until it begins anew
    int Bars = 0;

    explicit Score(std::string_view text); // throws what can't be read or played
};
