#pragma once

#include "tools/sound/Band.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// A score as written in its text file: the players, and the bars of every section. The format is described in
// resources/music/README.md.
struct ScoreSheet {
    static constexpr double BarBeats = 4;

    struct Line {
        double From = 0, To = 0; // velocity at the start and at the end
        std::vector<std::string> Bars;
    };
    struct Section {
        int Up = 0; // half tones by which the section is transposed
        std::vector<std::string> Chords;
        std::map<std::string, Line, std::less<>> Lines; // by player
    };
    struct Step {
        double Start, Length;  // beats from the start of its bar
        std::string_view Word; // if empty, the note from the previous bar continues
    };

    double Tempo = 120, Swing = 0.5;
    std::vector<Player> Band;
    std::vector<std::string> Form;
    std::map<std::string, Section, std::less<>> Sections;

    explicit ScoreSheet(std::string_view text); // throws if the text can't be read
    const Section& SectionNamed(const std::string& name) const;
    static std::vector<Step> StepsOf(std::string_view bar);
};
