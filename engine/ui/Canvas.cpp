/*
 * Keeps track of the active 2D layers and rebuilds their meshes when something changed. Canvases
 * list themselves when enabled; All leaves out the nested ones and sorts the rest, but only after
 * a change marked its list stale. RebuildAll then lets each root refresh its drawing order and
 * mesh through its builder.
 */
#include "engine/ui/Canvas.h"

#include "engine/app/Display.h"
#include "engine/ui/CanvasAtlas.h"
#include "engine/ui/CanvasBuilder.h"

#include <algorithm>
#include <cmath>

namespace {
std::vector<Canvas*> shown; // active canvases, the first activated first
std::vector<Canvas*> roots;
bool rootsStale = false;
} // namespace

Canvas::Canvas() : rect(&Object().GetOrAdd<RectTransform>()), builder(std::make_unique<CanvasBuilder>()) {
    rect->linked = false;
    rect->stale = true;
    RectTransform::Unlink(Object());
}

Canvas::~Canvas() = default;

Canvas& Canvas::Create(std::string name, SceneObject* parent, int order) {
    Canvas& canvas = SceneObject::Create(std::move(name), parent).Add<Canvas>();
    canvas.SetOrder(order);
    return canvas;
}

void Canvas::SetOrder(int value) {
    order = value;
    rootsStale = true;
}

void Canvas::SetScaling(Vec2 referenceSize, float matchWeight) {
    if (referenceSize == reference && matchWeight == weight) return;
    reference = referenceSize;
    weight = matchWeight;
    rect->Changed();
}

// Blends the two ratios as logarithms, so double width and half height cancel out at weight 0.5.
// With the default reference and weight, a picture of 3200 x 900 gives 2 to the power of 0.4,
// about 1.32.
float Canvas::PixelsPerUnit() const {
    const float across = std::log(static_cast<float>(std::max(Display::Width(), 1)) / reference.x);
    const float up = std::log(static_cast<float>(std::max(Display::Height(), 1)) / reference.y);
    return std::exp(across + (up - across) * weight);
}

const std::vector<Canvas*>& Canvas::All() {
    if (rootsStale) {
        rootsStale = false;
        roots.clear();
        for (Canvas* canvas : shown) {
            if (canvas->rect->Root() != canvas) continue;
            // upper_bound inserts behind canvases of equal order, which keeps them in order of
            // activation.
            roots.insert(std::upper_bound(roots.begin(), roots.end(), canvas,
                                          [](const Canvas* a, const Canvas* b) { return a->order < b->order; }),
                         canvas);
        }
    }
    return roots;
}

void Canvas::RebuildAll() {
    CanvasAtlas::Refresh();
    // Tidy returns true after it has discarded all places in the atlas, which leaves the meshes
    // outdated. Its next call returns false, so the loop runs at most twice.
    do {
        for (Canvas* canvas : All()) canvas->Rebuild();
    } while (CanvasAtlas::Tidy());
}

const std::vector<Graphic*>& Canvas::Graphics() {
    if (orderStale) {
        orderStale = false;
        builder->Collect(Object());
    }
    return builder->Graphics();
}

bool Canvas::Rebuild() {
    if (!stale && builtFor == rect->Version() && !builder->HasDrifted(mesh)) return false;
    stale = false;
    builtFor = rect->Version();
    Graphics();
    builder->Build(mesh);
    ++mesh.Version;
    return true;
}

void Canvas::Enabled() {
    shown.push_back(this);
    rootsStale = true;
    Changed(true);
}

void Canvas::Disabled() {
    std::erase(shown, this);
    std::erase(roots, this);
    rootsStale = true;
}

void Canvas::Destroyed() {
    rect->linked = false;
    RectTransform::Unlink(Object());
}

void Canvas::HierarchyChanged() { rootsStale = true; }
