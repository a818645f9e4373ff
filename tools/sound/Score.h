#pragma once

#include "tools/sound/Band.h"

#include <string_view>
#include <vector>

// A piece of music as a list of notes, slightly uneven in timing and force like those of a real band.
struct Score {
    struct Note {
        double Start, Length; // seconds
        std::size_t By;       // the player's index in Band
        int Key, Velocity;
        bool Slides = false; // slides up into the note
    };

    std::vector<Player> Band;
    std::vector<Note> Notes; // sorted by start
    double Seconds = 0;      // length of the loop
    int Bars = 0;

    explicit Score(std::string_view text); // throws if the text can't be read or played
};
