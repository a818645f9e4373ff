#pragma once

#include "engine/render/CanvasMesh.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <memory>
#include <vector>

class CanvasBuilder;
class Graphic;

// A 2D layer over the scene. Its layout units scale with the picture: one unit is exp((1 - w) ln(W / reference width) +
// w ln(H / reference height)) pixels, where W and H are the picture's size in pixels and w is the match weight. A
// canvas inside another one is drawn as part of it.
class Canvas final : public Component {
public:
    Canvas();
    ~Canvas() override;

    // Creates an object with a canvas that fills the picture.
    static Canvas& Create(std::string name, SceneObject* parent, int order);

    RectTransform& Rect() const { return *rect; }
    int Order() const { return order; } // place in the stack: higher canvases lie on top and get touches first
    void SetOrder(int value);
    bool CatchesPointers() const { return catches; }
    void SetCatchesPointers(bool on) { catches = on; }

    Vec2 ReferenceSize() const { return reference; }
    float MatchWeight() const { return weight; } // 0 scales with the picture's width, 1 with its height
    void SetScaling(Vec2 referenceSize, float matchWeight);
    float PixelsPerUnit() const;

    // All active graphics in drawing order.
    const std::vector<Graphic*>& Graphics();
    // Updates the layout and the mesh when something changed since the last call. Returns true when it did.
    bool Rebuild();
    const CanvasMesh& Mesh() const { return mesh; }
    void Changed(bool orderToo = false) { stale = true, orderStale |= orderToo; }

    // All active canvases, the lowest first. Among canvases of the same order, later ones lie on top.
    static const std::vector<Canvas*>& All();
    // Rebuilds all canvases. Called by the frame loop after all updates.
    static void RebuildAll();

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void HierarchyChanged() override;

private:
    RectTransform* rect;
    int order = 0;
    bool catches = true, stale = true, orderStale = true;
    Vec2 reference{1600, 900};
    float weight = 0.6f;
    std::uint32_t builtFor = 0; // version of the canvas's rectangle at the last Rebuild
    CanvasMesh mesh;
    std::unique_ptr<CanvasBuilder> builder;
};
