#pragma once

#include "game/look/SdfCanvas.h"
#include "tools/art/CandyColors.h"

// A rounded box. Its upper corners can be flatter than the lower ones.
struct Bun {
    Vec2 Low, High; // opposite corners of the box
    float Corner;
    float TopCorner = Corner; // height of the upper corners

    float operator()(Vec2 point) const;
    Bun Shrunk(float by) const { return {Low + by, High - by, Corner - by, TopCorner - by}; }
};

// How a point lies on a shape: its depth below the outline, and the direction toward the nearest part of the outline.
struct Facing {
    float Depth;
    Vec2 Outward;

    template <class Body>
    Facing(const Body& body, Vec2 point)
        : Depth(-body(point)),
          Outward(Normalized(Vec2(body(point + Vec2(1, 0)) - body(point - Vec2(1, 0)),
                                  body(point + Vec2(0, 1)) - body(point - Vec2(0, 1))))) {}
    // The sun shines from the upper left. Its light passes through the jelly and collects on the opposite side.
    float Sunny() const { return Clamp01(0.92f * Outward.y - 0.30f * Outward.x); }
    float Floor() const { return Clamp01(0.12f * Outward.x - 0.95f * Outward.y); }
};

// Paints the layers of a candy-like UI piece. Call them from back to front. Lengths are in pixels.
class CandyPen {
public:
    static constexpr float Outline = 7, Feather = 1.5f;

    CandyPen(SdfCanvas& target, const CandyColors& paints) : canvas(target), colors(paints) {}

    void Shadow(const Bun& body, float drop, float blur, float alpha) const;
    void Ink(const Bun& body) const;
    // The thick jelly that is visible below the face, `height` pixels high.
    void Foot(const Bun& body, float height) const;
    // The soft line where the face rests on the foot.
    void Contact(const Bun& body, const Bun& face, float softness) const;
    void Face(const Bun& face, bool pressed) const;
    void Glint(const Bun& face, bool pressed) const;
    void Bubbles(const Bun& face, bool pressed) const;

private:
    Color FaceAt(const Bun& face, bool pressed, Vec2 point) const;

    SdfCanvas& canvas;
    const CandyColors& colors;
};
