#pragma once

#include "engine/render/CanvasMesh.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <memory>
#include <vector>

class CanvasBuilder;
class Graphic;

// A layer over the scene. Its units scale with the picture: with W and H its size in pixels and w the
// match weight, one unit is exp((1 - w) ln(W / reference width) + w ln(H / reference height)) pixels.
// Nested canvas objects draw as part of the root.
class Canvas final : public Component {
public:
    Canvas();
    ~Canvas() override;

    // A canvas object that fills the picture.
    static Canvas& Create(std::string name, SceneObject* parent, int order);

    RectTransform& Rect() const { return *rect; }
    int Order() const { return order; } // higher ones lie on top and get pointers first
    void SetOrder(int value);
    bool CatchesPointers() const { return catches; }
    void SetCatchesPointers(bool on) { catches = on; }

    Vec2 ReferenceSize() const { return reference; }
    float MatchWeight() const { return weight; } // 0 width, 1 height
    void SetScaling(Vec2 referenceSize, float matchWeight);
    float PixelsPerUnit() const;

    // Active graphics in drawing order.
    const std::vector<Graphic*>& Graphics();
    // Lays out and fills the mesh when something changed since the last time. True when it did.
    bool Rebuild();
    const CanvasMesh& Mesh() const { return mesh; }
    void Changed(bool orderToo = false) { stale = true, orderStale |= orderToo; }

    // All active ones, the lowest first; later ones over earlier ones of the same order.
    static const std::vector<Canvas*>& All();
    // The frame loop calls it after all updates.
    static void RebuildAll();

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void Moved() override;

private:
    RectTransform* rect;
    int order = 0;
    bool catches = true, stale = true, orderStale = true;
    Vec2 reference{1600, 900};
    float weight = 0.6f;
    std::uint32_t builtFor = 0; // where its own rectangle was
    CanvasMesh mesh;
    std::unique_ptr<CanvasBuilder> builder;
};
