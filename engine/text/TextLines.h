#pragma once

#include "engine/text/ShapedText.h"
#include "engine/text/TextLayout.h"

// Where the lines of a text begin and end. All lengths are ems.
class TextLines {
public:
    struct Line {
        int First = 0, End = 0; // clusters; spaces at the end hang over
        float Width = 0;        // without those spaces, with the dots
        float Scale = 1;        // of its largest letters
        bool Joined = false;    // holds Arabic, which reaches further up and down
        float Dots = 0;         // width of what tells that the text goes on, 0 for none
    };

    // Words go to the next line before the width is exceeded; 0 keeps them on one.
    void Break(const ShapedText& text, const TextStyle& style, float width);
    // The same number of lines, evenly filled.
    void Balance(const ShapedText& text, const TextStyle& style, float width);
    static void Measure(const ShapedText& text, const TextStyle& style, Line& line);
    // Ends the line behind the last letter that fits together with the dots.
    static void Shorten(const ShapedText& text, const TextStyle& style, Line& line, float width, float dots);

    std::vector<Line>& All() { return lines; }
    float Widest() const;
    // Whether a word was wider than a line.
    bool Torn() const { return torn; }

    // From the left end of a cluster to that of the next one.
    static float Advance(const ShapedText& text, const TextStyle& style, const Cluster& cluster);
    // The part of it that is empty when a line ends there.
    static float Gap(const ShapedText& text, const TextStyle& style, const Cluster& cluster);

private:
    std::vector<Line> lines;
    bool torn = false;
};
