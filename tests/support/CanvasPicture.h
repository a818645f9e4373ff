#pragma once

#include "engine/render/CanvasMesh.h"

#include <string>
#include <vector>

// Draws canvases without a graphics card, slowly and plainly, so that tests can look at pixels.
class CanvasPicture {
public:
    CanvasPicture(int width, int height, Color32 background);

    void Draw(const CanvasMesh& mesh);
    Color32 At(int x, int y) const; // from the lower left corner
    void Save(const std::string& pngFile) const;

private:
    int width, height;
    std::vector<Color> pixels;
};
