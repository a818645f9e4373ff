#include "engine/ui/CanvasBuilder.h"

#include "engine/app/Display.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasAtlas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasPainter.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"

#include <algorithm>

namespace {
constexpr int CellSize = 16; // pixels

// Runs that can be drawn at once: same texture, material and clip, and nothing in between that they touch.
struct Pile {
    const Texture* Picture;
    const Material* Look;
    int Clip;
    int Level; // all that lies under it is on lower levels
    const CanvasDrawing::Run* Sample;
    std::uint32_t Count = 0, First = 0; // vertices
};
struct Placed {
    const CanvasDrawing* From;
    const CanvasDrawing::Run* Run;
    int Pile;
};

// Working memory, kept from canvas to canvas.
struct {
    std::vector<int> Tops; // the highest pile in each cell of the picture
    int Columns = 0, Rows = 0;
    std::vector<Pile> Piles;
    std::vector<int> Order;
    std::vector<Placed> Runs;
} work;

void StartPiles() {
    work.Columns = Display::Width() / CellSize + 1;
    work.Rows = Display::Height() / CellSize + 1;
    work.Tops.assign(static_cast<std::size_t>(work.Columns) * static_cast<std::size_t>(work.Rows), -1);
    work.Piles.clear();
    work.Runs.clear();
}

// The pile for a run: the lowest level above all that it covers.
int FindPile(const CanvasDrawing::Run& run, int clip) {
    const int left = std::clamp(static_cast<int>(run.Low.x) / CellSize, 0, work.Columns - 1);
    const int right = std::clamp(static_cast<int>(run.High.x) / CellSize, 0, work.Columns - 1);
    const int bottom = std::clamp(static_cast<int>(run.Low.y) / CellSize, 0, work.Rows - 1);
    const int top = std::clamp(static_cast<int>(run.High.y) / CellSize, 0, work.Rows - 1);
    const Texture* picture = run.Picture.Get();
    const Material* look = run.Look.Get();
    const auto fits = [&](const Pile& pile) {
        return pile.Picture == picture && pile.Look == look && pile.Clip == clip;
    };

    int level = 0, last = -1;
    for (int row = bottom; row <= top; ++row) {
        const int* cell = &work.Tops[static_cast<std::size_t>(row * work.Columns)];
        for (int column = left; column <= right; ++column) {
            if (cell[column] == last || cell[column] < 0) continue;
            last = cell[column];
            const Pile& below = work.Piles[static_cast<std::size_t>(last)];
            level = std::max(level, below.Level + (fits(below) ? 0 : 1));
        }
    }
    int found = static_cast<int>(work.Piles.size()) - 1;
    while (found >= 0
           && !(work.Piles[static_cast<std::size_t>(found)].Level == level
                && fits(work.Piles[static_cast<std::size_t>(found)])))
        --found;
    if (found < 0) {
        found = static_cast<int>(work.Piles.size());
        work.Piles.push_back({picture, look, clip, level, &run});
    }
    for (int row = bottom; row <= top; ++row)
        std::fill_n(&work.Tops[static_cast<std::size_t>(row * work.Columns + left)], right - left + 1, found);
    return found;
}

// From below; within a level the one that goes on with the last batch comes first.
void SortPiles() {
    work.Order.clear();
    for (int pile = 0; pile < static_cast<int>(work.Piles.size()); ++pile) work.Order.push_back(pile);
    std::sort(work.Order.begin(), work.Order.end(), [](int a, int b) {
        const int levelA = work.Piles[static_cast<std::size_t>(a)].Level;
        const int levelB = work.Piles[static_cast<std::size_t>(b)].Level;
        return levelA != levelB ? levelA < levelB : a < b;
    });
    for (std::size_t index = 1; index < work.Order.size(); ++index) {
        const Pile& last = work.Piles[static_cast<std::size_t>(work.Order[index - 1])];
        const int level = work.Piles[static_cast<std::size_t>(work.Order[index])].Level;
        if (level == last.Level) continue;
        for (std::size_t next = index; next < work.Order.size(); ++next) {
            const Pile& pile = work.Piles[static_cast<std::size_t>(work.Order[next])];
            if (pile.Level != level) break;
            if (pile.Picture == last.Picture && pile.Look == last.Look && pile.Clip == last.Clip) {
                std::swap(work.Order[index], work.Order[next]);
                break;
            }
        }
    }
}
} // namespace

void CanvasBuilder::Collect(const SceneObject& root) {
    graphics.clear();
    entries.clear();
    groups.clear();
    clips.clear();
    hanging.clear();
    Collect(root, -1, -1);
}

void CanvasBuilder::Collect(const SceneObject& object, int group, int clip) {
    if (!object.IsActive()) return;
    int inner = clip;
    bool drawn = true;
    for (const auto& component : object.Components()) {
        if (auto* canvas = dynamic_cast<Canvas*>(component.get()); canvas && !canvas->IsActive()) return;
        if (!component->IsActive()) continue;
        if (auto* source = dynamic_cast<CanvasGroup*>(component.get())) {
            groups.push_back({source, group});
            group = static_cast<int>(groups.size()) - 1;
        } else if (auto* area = dynamic_cast<ClipArea*>(component.get())) {
            clips.push_back({area, nullptr, inner});
            inner = static_cast<int>(clips.size()) - 1;
        } else if (auto* mask = dynamic_cast<PictureMask*>(component.get())) {
            clips.push_back({nullptr, mask, inner});
            inner = static_cast<int>(clips.size()) - 1;
            drawn = mask->ShowsPicture();
        }
    }
    for (const auto& component : object.Components()) {
        auto* graphic = dynamic_cast<Graphic*>(component.get());
        if (!graphic || !graphic->IsActive()) continue;
        graphics.push_back(graphic);
        if (drawn) entries.push_back({graphic, group, clip});
        if (graphic->Rect().HangsFree()) hanging.push_back({&graphic->Rect(), graphic->Rect().Version()});
    }
    for (int index = 0; index < object.ChildCount(); ++index) Collect(object.Child(index), group, inner);
}

bool CanvasBuilder::HasDrifted(const CanvasMesh& mesh) const {
    if (atlasVersion != CanvasAtlas::Version() || (unfinished && glyphVersion != Glyphs::Version())) return true;
    return std::any_of(hanging.begin(), hanging.end(),
                       [](const Hanging& rect) { return rect.Place->Version() != rect.Version; })
           || std::any_of(mesh.Batches.begin(), mesh.Batches.end(),
                          [](const CanvasBatch& batch) { return batch.Picture.Lost() || batch.Look.Lost(); });
}

void CanvasBuilder::LayOutClips() {
    for (Clip& clip : clips) {
        const RectTransform& rect = clip.Area ? clip.Area->Rect() : clip.Mask->Rect();
        const Rect own = rect.ScreenRect();
        const Vec2 soft =
            clip.Area ? clip.Area->Softness() * Vec2(glm::length(rect.ToScreen()[0]), glm::length(rect.ToScreen()[1]))
                      : Vec2(0.0f);
        clip.Listed = -1;
        clip.Shape = {own, soft};
        clip.Open = own.Width > 0 && own.Height > 0;
        if (clip.Outer >= 0) {
            const Clip& outer = clips[static_cast<std::size_t>(clip.Outer)];
            const Rect& around = outer.Shape.Area;
            const Vec2 low = glm::max(own.Min(), around.Min()), high = glm::min(own.Max(), around.Max());
            clip.Open = outer.Open && low.x < high.x && low.y < high.y;
            clip.Shape = outer.Shape; // with its mask
            clip.Shape.Area = Rect::FromCorners(low, high);
            // Edges are as soft as those of the rectangle that they come from.
            for (int axis = 0; axis < 2; ++axis) {
                float softness = 0;
                if (low[axis] == own.Min()[axis] || high[axis] == own.Max()[axis]) softness = soft[axis];
                if (low[axis] == around.Min()[axis] || high[axis] == around.Max()[axis])
                    softness = std::max(softness, outer.Shape.Softness[axis]);
                clip.Shape.Softness[axis] = softness;
            }
        }
        if (clip.Mask && clip.Open) clip.Open = clip.Mask->Shape(clip.Shape);
    }
}

// The clip in the mesh for something between two corners: -1 when nothing cuts it, -2 when nothing is left.
int CanvasBuilder::ClipFor(int index, Vec2 low, Vec2 high, CanvasMesh& mesh) {
    if (index < 0) return -1;
    Clip& clip = clips[static_cast<std::size_t>(index)];
    const Vec2 from = clip.Shape.Area.Min(), to = clip.Shape.Area.Max(), soft = clip.Shape.Softness;
    if (!clip.Open || low.x >= to.x || low.y >= to.y || high.x <= from.x || high.y <= from.y) return -2;
    const bool inside =
        low.x >= from.x + soft.x && low.y >= from.y + soft.y && high.x <= to.x - soft.x && high.y <= to.y - soft.y;
    if (inside && !clip.Shape.Mask) return -1;
    if (clip.Listed < 0) {
        clip.Listed = static_cast<int>(mesh.Clips.size());
        mesh.Clips.push_back(clip.Shape);
    }
    return clip.Listed;
}

void CanvasBuilder::Build(CanvasMesh& mesh) {
    for (Group& group : groups) {
        const float outer = group.Outer < 0 ? 1.0f : groups[static_cast<std::size_t>(group.Outer)].Alpha;
        group.Alpha = outer * group.Source->Alpha();
    }
    mesh.Clips.clear();
    LayOutClips();
    atlasVersion = CanvasAtlas::Version();
    glyphVersion = Glyphs::Version();
    unfinished = false;

    StartPiles();
    const Vec2 picture(Display::Width(), Display::Height());
    for (const Entry& entry : entries) {
        const float alpha = entry.Group < 0 ? 1.0f : groups[static_cast<std::size_t>(entry.Group)].Alpha;
        if (alpha == 0 || entry.Shown->Tint().A == 0) continue;
        const CanvasDrawing& drawing = entry.Shown->Refresh(alpha);
        unfinished |= drawing.Unfinished;
        for (const CanvasDrawing::Run& run : drawing.Runs) {
            if (run.Count == 0 || run.High.x <= 0 || run.High.y <= 0 || run.Low.x >= picture.x
                || run.Low.y >= picture.y)
                continue;
            const int clip = ClipFor(entry.Clip, run.Low, run.High, mesh);
            if (clip == -2) continue;
            const int pile = FindPile(run, clip);
            work.Piles[static_cast<std::size_t>(pile)].Count += run.Count;
            work.Runs.push_back({&drawing, &run, pile});
        }
    }
    for (Hanging& rect : hanging) rect.Version = rect.Place->Version();
    Join(mesh);
}

void CanvasBuilder::Join(CanvasMesh& mesh) {
    SortPiles();
    mesh.Batches.clear();
    std::uint32_t first = 0;
    for (const int index : work.Order) {
        Pile& pile = work.Piles[static_cast<std::size_t>(index)];
        pile.First = first;
        first += pile.Count;
        const std::uint32_t indices = pile.Count / 4 * 6;
        if (!mesh.Batches.empty()) {
            CanvasBatch& last = mesh.Batches.back();
            if (last.Picture == pile.Picture && last.Look == pile.Look && last.Clip == pile.Clip) {
                last.IndexCount += indices;
                continue;
            }
        }
        mesh.Batches.push_back({pile.First / 4 * 6, indices, pile.Sample->Picture, pile.Sample->Look, pile.Clip});
    }

    mesh.Vertices.resize(first);
    for (const Placed& placed : work.Runs) {
        Pile& pile = work.Piles[static_cast<std::size_t>(placed.Pile)];
        std::copy_n(placed.From->Vertices.begin() + placed.Run->First, placed.Run->Count,
                    mesh.Vertices.begin() + pile.First);
        pile.First += placed.Run->Count;
    }
    // The same pattern for every canvas: it only has to be long enough.
    std::size_t written = mesh.Indices.size();
    mesh.Indices.resize(first / 4 * 6);
    for (; written < mesh.Indices.size(); written += 6) {
        const auto corner = static_cast<std::uint32_t>(written / 6 * 4);
        const std::uint32_t piece[] = {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3};
        std::copy_n(piece, 6, mesh.Indices.begin() + static_cast<std::ptrdiff_t>(written));
    }
}
