#pragma once

#include "engine/ui/CanvasPainter.h"

#include <vector>

// Merges drawings into as few draw calls as possible, without changing what covers what. Memory is reused.
class CanvasBatches {
public:
    void Start();
    // Adds one run of a drawing on top of everything before. Drawing and run must stay where they are until Join.
    void Add(const CanvasDrawing& drawing, const CanvasDrawing::Run& run, int clip);
    void Join(CanvasMesh& mesh);

private:
    // Runs that are drawn in one call: they share texture, material and clip, and everything they cover lies in piles
    // of lower levels.
    struct Pile {
        const CanvasDrawing::Run* First;
        int Clip;
        int Level;
        std::uint32_t Count = 0, Begin = 0; // number of vertices in the pile, and index of the first
        bool HasLargeFields = false;

        bool Takes(const CanvasDrawing::Run& run, int clip) const {
            return First->Picture == run.Picture && First->Look == run.Look && Clip == clip;
        }
        bool Continues(const Pile& other) const { return Takes(*other.First, other.Clip); }
    };
    struct Placed {
        const CanvasDrawing* From;
        const CanvasDrawing::Run* Run;
        int Pile;
    };
    int FindPile(const CanvasDrawing::Run& run, int clip, int level);
    void Sort();

    std::vector<int> tops; // topmost pile in each cell of the picture, row by row
    int columns = 0, rows = 0;
    std::vector<Pile> piles;
    std::vector<int> order;
    std::vector<Placed> runs;
};
