#pragma once

#include "engine/base/Color.h"

#include <filesystem>
#include <string>
#include <vector>

// An SVG drawing, split into its parts from back to front. Each part is an element with an id:
//     <circle id="ball" data-bevel="5" fill="#FFC21E" cx="32" cy="11" r="5"/>
//     <path id="shine" class="flat" .../>
struct Drawing {
    struct Part {
        std::vector<Color> Pixels; // row 0 at the bottom
        bool Flat = false;         // class="flat": painted without light and shade
        float Bevel = 7;           // how far its edge is rounded, in units of the drawing
        float Gloss = 1;
    };

    int Size;            // width and height in pixels
    float PixelsPerUnit; // drawings are 64 x 64 units
    std::vector<Part> Parts;

    // If the file can't be read, prints the reason and ends the program.
    static Drawing Read(const std::filesystem::path& file, int size);
};
