#pragma once

#include "engine/text/ShapedText.h"
#include "engine/text/TextLayout.h"

// Breaks a text into lines. All lengths are in ems.
class TextLines {
public:
    struct Line {
        int First = 0, End = 0; // clusters of the line; spaces at the end may stick out
        float Width = 0;        // width of the line without those spaces, but with the ellipsis
        float Scale = 1;        // font scale of the line's largest letters
        bool Joined = false;    // true when the line contains Arabic, which needs more height
        float Dots = 0;         // width of the ellipsis after a cut text, 0 for none
    };

    // Moves words to the next line before the width is exceeded; a width of 0 keeps them all on one line.
    void Break(const ShapedText& text, const TextStyle& style, float width);
    // Fills the lines evenly, without changing their number.
    void Balance(const ShapedText& text, const TextStyle& style, float width);
    static void Measure(const ShapedText& text, const TextStyle& style, Line& line);
    // Ends the line after the last letter that fits together with the ellipsis.
    static void Shorten(const ShapedText& text, const TextStyle& style, Line& line, float width, float dots);

    std::vector<Line>& All() { return lines; }
    float Widest() const;
    // Whether a word had to be split because it was wider than a line.
    bool Torn() const { return torn; }

    // Distance from the left end of a cluster to that of the next one.
    static float Advance(const ShapedText& text, const TextStyle& style, const Cluster& cluster);
    // The empty part of a cluster's width, which does not count at the end of a line.
    static float Gap(const ShapedText& text, const TextStyle& style, const Cluster& cluster);

private:
    std::vector<Line> lines;
    bool torn = false;
};
