/*
 * Sorts runs of quads into as few draw calls as possible while later runs still cover earlier
 * ones. Start empties everything and lays a coarse grid over the screen, Add gives each run a pile
 * whose level depends on what it overlaps, and Join strings the piles together by level and copies
 * the vertices. Runs have to be added in paint order, between Start and Join.
 */
#include "engine/ui/CanvasBatches.h"

#include "engine/app/Display.h"

#include <algorithm>

namespace {
constexpr int CellSize = 16; // size of a cell in pixels; drawings in the same cell count as overlapping
}

void CanvasBatches::Start() {
    // The extra cell takes the remainder of the division: 1080 pixels give 67 full rows, and row
    // 67 holds the last 8 pixels.
    columns = Display::Width() / CellSize + 1;
    rows = Display::Height() / CellSize + 1;
    tops.assign(columns * rows, -1);
    piles.clear();
    runs.clear();
}

void CanvasBatches::Add(const CanvasDrawing& drawing, const CanvasDrawing::Run& run, int clip) {
    const auto cell = [](float pixel, int count) {
        // Runs may reach past the screen, so their outer parts count for the border cells.
        return std::clamp(static_cast<int>(pixel) / CellSize, 0, count - 1);
    };
    const int left = cell(run.Low.x, columns), right = cell(run.High.x, columns);
    const int bottom = cell(run.Low.y, rows), top = cell(run.High.y, rows);

    // A run must lie above each pile it touches, except one it can join, where the same level will
    // do. Text over an image of level 0 gets level 1, while a second image with the same texture
    // that touches neither goes back to level 0. Checking the topmost pile is enough, because
    // levels never fall within a cell.
    int level = 0, last = -1;
    for (int row = bottom; row <= top; ++row) {
        for (int column = left; column <= right; ++column) {
            const int below = tops[row * columns + column];
            if (below == last || below < 0) continue;
            last = below;
            level = std::max(level, piles[below].Level + (piles[below].Takes(run, clip) ? 0 : 1));
        }
    }
    const int pile = FindPile(run, clip, level);
    piles[pile].Count += run.Count;
    piles[pile].HasLargeFields |= run.HasLargeFields;
    runs.push_back({&drawing, &run, pile});
    for (int row = bottom; row <= top; ++row) std::fill_n(&tops[row * columns + left], right - left + 1, pile);
}

int CanvasBatches::FindPile(const CanvasDrawing::Run& run, int clip, int level) {
    for (int pile = static_cast<int>(piles.size()) - 1; pile >= 0; --pile)
        if (piles[pile].Level == level && piles[pile].Takes(run, clip)) return pile;
    // This may move the piles in memory, so they are referred to by index.
    piles.push_back({&run, clip, level});
    return static_cast<int>(piles.size()) - 1;
}

// Sorts the piles from bottom to top. Within a level any order works, so a pile that can share the previous draw call
// comes first.
void CanvasBatches::Sort() {
    order.resize(piles.size());
    for (std::size_t pile = 0; pile < piles.size(); ++pile) order[pile] = static_cast<int>(pile);
    std::sort(order.begin(), order.end(), [this](int a, int b) {
        return piles[a].Level != piles[b].Level ? piles[a].Level < piles[b].Level : a < b;
    });
    for (std::size_t index = 1; index < order.size(); ++index) {
        const Pile& last = piles[order[index - 1]];
        const int level = piles[order[index]].Level;
        if (level == last.Level) continue;
        // If level 0 ends with texture A and level 1 holds B and A, then A moves to the front and
        // extends the draw call.
        for (std::size_t next = index; next < order.size() && piles[order[next]].Level == level; ++next)
            if (piles[order[next]].Continues(last)) std::swap(order[index], order[next]);
    }
}

void CanvasBatches::Join(CanvasMesh& mesh) {
    Sort();
    mesh.Batches.clear();
    std::uint32_t count = 0;
    const Pile* last = nullptr;
    for (const int index : order) {
        Pile& pile = piles[index];
        // Begin is the pile's first vertex here and becomes the write position in the copy loop
        // below, so the batch has to be made first. Eight vertices are two quads, or 12 indices.
        pile.Begin = count;
        count += pile.Count;
        const std::uint32_t indices = pile.Count / 4 * 6;
        if (last && pile.Continues(*last))
            mesh.Batches.back().IndexCount += indices;
        else
            mesh.Batches.push_back({pile.Begin / 4 * 6, indices, pile.First->Picture, pile.First->Look, pile.Clip});
        mesh.Batches.back().HasLargeFields |= pile.HasLargeFields;
        last = &pile;
    }

    mesh.Vertices.resize(count);
    for (const Placed& placed : runs) {
        Pile& pile = piles[placed.Pile];
        // Runs are copied in the order they were added, which keeps overlapping runs of one pile
        // in paint order.
        std::copy_n(&placed.From->Vertices[placed.Run->First], placed.Run->Count, &mesh.Vertices[pile.Begin]);
        pile.Begin += placed.Run->Count;
    }
    // All quads use the same index pattern, so the list of indices only has to be long enough.
    std::size_t written = mesh.Indices.size();
    // Indices from earlier builds stay valid, so only added quads are written: at 12, the corner
    // is 8.
    mesh.Indices.resize(count / 4 * 6);
    for (; written < mesh.Indices.size(); written += 6) {
        const auto corner = static_cast<std::uint32_t>(written / 6 * 4);
        const std::uint32_t piece[] = {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3};
        std::copy_n(piece, 6, &mesh.Indices[written]);
    }
}
