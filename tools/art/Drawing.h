#pragma once

#include "engine/base/Color.h"

#include <filesystem>
#include <string>
#include <vector>

// A drawing as its parts, the one at the back first. In the file every part is an element of its own with an id:
//     <circle id="ball" data-bevel="5" fill="#FFC21E" cx="32" cy="11" r="5"/>
//     <path id="shine" class="flat" .../>
struct Drawing {
    struct Part {
        std::vector<Color> Pixels; // row 0 at the bottom
        bool Flat = false;         // painted on, with nothing to be lit
        float Bevel = 7;           // how far its edge is rounded, in units of the drawing
        float Gloss = 1;
    };

    int Size;            // pixels, on both sides
    float PixelsPerUnit; // a drawing is 64 units large
    std::vector<Part> Parts;

    // Ends the program with a line that tells what is wrong with the file.
    static Drawing Read(const std::filesystem::path& file, int size);
};
