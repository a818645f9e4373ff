#include "tools/sound/Score.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
// Start, length and key of every note that a player plays, in seconds. At this tempo one beat takes one second.
std::string Played(std::string_view player, std::string_view chords, std::string_view bars) {
    const Score score(fmt::format("tempo 60\n"
                                  "band x {}\n"
                                  "form A\n"
                                  "section A\n"
                                  "    chords {}\n"
                                  "    x mf {}\n",
                                  player, chords, bars));
    std::string played;
    for (const Score::Note& note : score.Notes)
        played += fmt::format("{:.1f}+{:.1f}:{} ", std::abs(note.Start), note.Length, note.Key);
    return played;
}
} // namespace

TEST(Score, ReadsBarsAsMusiciansMeanThem) {
    struct Case {
        const char *Player, *Chords, *Bars, *Played;
    };
    for (const auto& [player, chords, bars, played] : {
             // A note without an octave is the nearest one of that name. "-" holds a note over the bar line, and [ ]
             // fits two notes into one step. The melody starts again when it ends before the chords.
             Case{"steel", "| C | C | C |", "| g4 - [c e] b4 | - . . . |",
                  "0.0+1.9:67 2.0+0.5:72 2.5+0.5:76 3.0+1.9:71 8.0+1.9:67 10.0+0.5:72 10.5+0.5:76 11.0+1.0:71 "},
             Case{"steel", "| C |", "| c5 b c# d6 |", "0.0+1.0:72 1.0+1.0:71 2.0+1.0:73 3.0+1.0:86 "},
             // Numbers are steps of the chord above its bass note, and "<" is the half tone below the next bass note.
             Case{"bass", "| C/E Am |", "| 1 5 1 5, |", "0.0+1.0:28 1.0+1.0:31 2.0+1.0:33 3.0+1.0:28 "},
             Case{"bass", "| C | F |", "| 1 . . < | 1 . . . |", "0.0+1.0:36 3.0+1.0:28 4.0+1.0:29 "},
             // Each chord is laid out as close to the one before as possible.
             Case{"kalimba low=60", "| C F |", "| L L |", "0.0+1.9:64 2.0+1.9:65 "},
         })
        EXPECT_EQ(Played(player, chords, bars), played) << bars;
}

TEST(Score, PlaysItsSectionsInOrderAndReportsMistakes) {
    const std::string band = "tempo 120\nband flute whistle\n";
    const Score score(band
                      + "form A B A\nsection A\n chords | C | G |\n flute mf | c6 - - - |\nsection B like A\n up 2\n");
    EXPECT_EQ(score.Bars, 6);
    EXPECT_DOUBLE_EQ(score.Seconds, 12);
    ASSERT_EQ(score.Notes.size(), 6u);
    EXPECT_EQ(score.Notes[1].Key, 84);
    EXPECT_EQ(score.Notes[2].Key, 86);

    for (const auto& [text, complaint] : {
             std::pair{"section A\n chords | H |\n", "there is no chord \"H\""},
             std::pair{"section A\n chords | C |\n drum | x |\n", "line 6: nobody in the band is called drum"},
             std::pair{"section A\n chords | C \n", "line 5: a bar lacks its \"|\""},
             std::pair{"section A\n chords | C |\n flute | c |\n", "flute's first note needs its octave (bar 1)"},
             std::pair{"section A\n chords | C |\n flute | c2 |\n", "flute has no key 36 (bar 1)"},
             std::pair{"section B\n chords | C |\n", "there is no section A"},
         })
        try {
            const Score broken(band + "form A\n" + text);
            ADD_FAILURE() << text;
        } catch (const std::exception& error) {
            EXPECT_STREQ(error.what(), complaint);
        }
}
