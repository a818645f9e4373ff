/*
 * Flattens a tree of objects into lists and turns them into one mesh. Collect notes the active
 * graphics with the group and clip that apply to each; Build then works out fades and clips,
 * refreshes the drawings and hands their visible runs to the batcher. HasDrifted compares the
 * present state with the versions that Build noted. Collect must run before Build, and again when
 * objects come or go, because the lists hold plain pointers.
 */
#include "engine/ui/CanvasBuilder.h"

#include "engine/app/Display.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasAtlas.h"
#include "engine/ui/CanvasBatches.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"

#include <algorithm>

namespace {
// Shared by all builders to reuse its memory. Each Build uses it from Start to Join, so two builds
// must not overlap.
CanvasBatches batches;
}

void CanvasBuilder::Collect(const SceneObject& root) {
    graphics.clear();
    entries.clear();
    groups.clear();
    clips.clear();
    hanging.clear();
    Collect(root, -1, -1);
}

// Groups and clips name their outer one by index, -1 for none. The outer one is always pushed
// first, so a single pass from the front can resolve them. A group also fades its own object, but
// a clip acts only on the children: the object's own graphics get clip, the children inner.
void CanvasBuilder::Collect(const SceneObject& object, int group, int clip) {
    if (!object.IsActive()) return;
    int inner = clip;
    bool drawn = true;
    for (const auto& component : object.Components()) {
        // An inactive canvas drops the whole branch, while other inactive components are merely
        // skipped.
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
    // A second loop, so that groups and masks count wherever they stand among the components. The
    // image of a hidden mask is still listed in graphics, but gets no entry to draw.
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
    // Repacked pages make the texture coordinates in the mesh wrong. New glyphs matter only while
    // some letters are missing.
    if (atlasVersion != CanvasAtlas::Version() || (unfinished && glyphVersion != Glyphs::Version())) return true;
    const auto moved = [](const Hanging& rect) { return rect.Place->Version() != rect.Version; };
    const auto gone = [](const CanvasBatch& batch) { return batch.Picture.Lost() || batch.Look.Lost(); };
    return std::any_of(hanging.begin(), hanging.end(), moved)
           || std::any_of(mesh.Batches.begin(), mesh.Batches.end(), gone)
           || std::any_of(mesh.Clips.begin(), mesh.Clips.end(),
                          [](const CanvasClip& clip) { return clip.Mask.Lost(); });
}

void CanvasBuilder::LayOutClips() {
    for (Clip& clip : clips) {
        const RectTransform& rect = clip.Area ? clip.Area->Rect() : clip.Mask->Rect();
        const Rect own = rect.ScreenRect();
        // Converts softness to pixels by the length of one unit on screen: 10 units at scale 2
        // become 20 pixels.
        const Vec2 soft =
            clip.Area ? clip.Area->Softness() * Vec2(glm::length(rect.ToScreen()[0]), glm::length(rect.ToScreen()[1]))
                      : Vec2(0.0f);
        // Build has emptied the mesh's clips, so old indices no longer count.
        clip.Listed = -1;
        clip.Shape = {own, soft};
        clip.Open = own.Width > 0 && own.Height > 0;
        if (clip.Outer >= 0) {
            const Clip& outer = clips[clip.Outer];
            const Rect& around = outer.Shape.Area;
            const Vec2 low = glm::max(own.Min(), around.Min()), high = glm::min(own.Max(), around.Max());
            // Rectangles that don't meet give crossed corners. Such a clip is closed, and so are
            // all clips inside it, so its area is never used.
            clip.Open = outer.Open && low.x < high.x && low.y < high.y;
            clip.Shape = outer.Shape; // start with the outer clip, including its mask
            clip.Shape.Area = Rect::FromCorners(low, high);
            // Each edge of the clip is as soft as the edge of the rectangle it comes from.
            for (int axis = 0; axis < 2; ++axis) {
                // There is one softness per axis, so the larger wins when the two edges have
                // different sources: 0 to 100 with softness 10, inside 50 to 200 with softness 4,
                // gives 50 to 100 with softness 10.
                float softness = 0;
                if (low[axis] == own.Min()[axis] || high[axis] == own.Max()[axis]) softness = soft[axis];
                if (low[axis] == around.Min()[axis] || high[axis] == around.Max()[axis])
                    softness = std::max(softness, outer.Shape.Softness[axis]);
                clip.Shape.Softness[axis] = softness;
            }
        }
        // Comes last, so that the mask's own picture replaces one taken over from the outer clip.
        if (clip.Mask && clip.Open) clip.Open = clip.Mask->Shape(clip.Shape);
    }
}

// The index in the mesh of the clip that a drawing between these two corners needs.
int CanvasBuilder::ClipFor(int index, Vec2 low, Vec2 high, CanvasMesh& mesh) {
    if (index < 0) return Unclipped;
    Clip& clip = clips[index];
    const Vec2 from = clip.Shape.Area.Min(), to = clip.Shape.Area.Max(), soft = clip.Shape.Softness;
    if (!clip.Open || low.x >= to.x || low.y >= to.y || high.x <= from.x || high.y <= from.y) return Hidden;
    // A drawing clear of the soft edges needs no clip and can share draw calls with unclipped
    // ones. With a clip from 0 to 100 and softness 10, a drawing from 10 to 90 is free, but one
    // from 5 to 90 is not. A mask picture can cut anywhere, so it always stays.
    const bool inside =
        low.x >= from.x + soft.x && low.y >= from.y + soft.y && high.x <= to.x - soft.x && high.y <= to.y - soft.y;
    if (inside && !clip.Shape.Mask) return Unclipped;
    // Listed on first use, and only once: the batcher compares clips by index.
    if (clip.Listed < 0) {
        clip.Listed = static_cast<int>(mesh.Clips.size());
        mesh.Clips.push_back(clip.Shape);
    }
    return clip.Listed;
}

void CanvasBuilder::Build(CanvasMesh& mesh) {
    for (Group& group : groups) {
        // Alphas multiply down the tree: 0.5 inside 0.5 gives 0.25.
        const float outer = group.Outer < 0 ? 1.0f : groups[group.Outer].Alpha;
        group.Alpha = outer * group.Source->Alpha();
    }
    mesh.Clips.clear();
    LayOutClips();
    // Noted before drawing, so that a change during drawing still shows up in HasDrifted.
    atlasVersion = CanvasAtlas::Version();
    glyphVersion = Glyphs::Version();
    unfinished = false;

    batches.Start();
    const Vec2 picture(Display::Width(), Display::Height());
    for (const Entry& entry : entries) {
        const float alpha = entry.Group < 0 ? 1.0f : groups[entry.Group].Alpha;
        // Invisible graphics aren't refreshed; their drawings stay out of date until they show
        // again.
        if (alpha == 0 || entry.Shown->Tint().A == 0) continue;
        const CanvasDrawing& drawing = entry.Shown->Refresh(alpha);
        unfinished |= drawing.Unfinished;
        for (const CanvasDrawing::Run& run : drawing.Runs) {
            // The batcher would count runs beyond the screen as lying in its border cells and
            // raise levels there for nothing.
            if (run.Count == 0 || run.High.x <= 0 || run.High.y <= 0 || run.Low.x >= picture.x
                || run.Low.y >= picture.y)
                continue;
            if (const int clip = ClipFor(entry.Clip, run.Low, run.High, mesh); clip != Hidden)
                batches.Add(drawing, run, clip);
        }
    }
    // The new places are drawn now; with the old versions HasDrifted would keep reporting them.
    for (Hanging& rect : hanging) rect.Version = rect.Place->Version();
    batches.Join(mesh);
}
