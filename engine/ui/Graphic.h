#pragma once

#include "engine/base/Color.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <memory>

class CanvasPainter;
struct CanvasDrawing;

// Base class of everything that a canvas draws, such as images and labels. Children are drawn over their parents, later
// siblings over earlier ones.
class Graphic : public Component {
public:
    Graphic();
    ~Graphic() override;

    RectTransform& Rect() const { return *rect; }

    Color Tint() const { return tint; }
    void SetTint(Color color);
    Material* Look() const { return look.Get(); }
    void SetLook(Ref<Material> material);

    // Whether touches hit the graphic's rectangle, grown by the padding: left, bottom, right, top. Fully transparent
    // graphics are hit as well.
    bool CatchesPointers() const { return catches; }
    void SetCatchesPointers(bool on) { catches = on; }
    Vec4 PointerPadding() const { return padding; }
    void SetPointerPadding(Vec4 units) { padding = units; }

    // Combined alpha of all groups above the graphic.
    float InheritedAlpha() const;
    // Whether the graphic can be seen: active on an active canvas, and neither transparent nor clipped away.
    bool IsVisible() const;

    // Draws the graphic: passes its shapes to the painter, in layout units. Called only after the graphic changed or
    // moved.
    virtual void Draw(CanvasPainter& painter) = 0;

    void Enabled() override { Changed(true); }
    void Disabled() override { Changed(true); }

protected:
    void Changed(bool order = false); // requests a redraw of the graphic

private:
    friend class CanvasBuilder;
    const CanvasDrawing& Refresh(float groupAlpha);

    RectTransform* rect;
    Color tint;
    Ref<Material> look;
    bool catches = false;
    Vec4 padding{0.0f};
    std::unique_ptr<CanvasDrawing> drawing;
};

// An invisible graphic that only receives touches.
class HitArea final : public Graphic {
public:
    HitArea() { SetCatchesPointers(true); }
    void Draw(CanvasPainter&) override {}
};
