#pragma once

#include "engine/ui/CanvasPainter.h"

#include <vector>

// Joins drawings into as few batches as the order of what overlaps allows. Its memory serves canvas after canvas.
class CanvasBatches {
public:
    void Start();
    // One run of a drawing, drawn over all that came before. Both stay where they are until Join.
    void Add(const CanvasDrawing& drawing, const CanvasDrawing::Run& run, int clip);
    void Join(CanvasMesh& mesh);

private:
    // Runs that are drawn at once: they have the same texture, material and clip, and all that they cover
    // lies in piles of lower levels.
    struct Pile {
        const CanvasDrawing::Run* First;
        int Clip;
        int Level;
        std::uint32_t Count = 0, Begin = 0; // vertices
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

    std::vector<int> tops; // the highest pile in each cell of the picture, row by row
    int columns = 0, rows = 0;
    std::vector<Pile> piles;
    std::vector<int> order;
    std::vector<Placed> runs;
};
