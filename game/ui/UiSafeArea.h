#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <string>

class Canvas;
class Image;
class Sprite;

// Keeps its rectangle, a child of a canvas, away from notches and rounded corners.
// "-safearea 0.05,0,0.05,0.1" plays a device whose screen is cut by these shares: left, bottom, right, top.
class UiSafeArea final : public Component {
public:
    static Rect Pixels();
    void Enabled() override { Apply(); }
    void Update() override { Apply(); }
    static void ResetStatics();

private:
    void Apply();
    Rect applied{-1, -1, 0, 0};
    Int2 screen{-1};
};

// On a canvas: narrow screens get smaller units, so that as many of them lie side by side as the layout needs.
class UiMinCanvasWidth final : public Component {
public:
    float MinWidth = 1500;
    void Apply();
    void Start() override { Apply(); }
    void Update() override { Apply(); }

private:
    Ref<Canvas> canvas;
    Rect applied{-1, -1, 0, 0};
    Int2 screen{-1};
};

enum class CoverEdges { None = 0, Left = 1, Right = 2, Bottom = 4, Top = 8, All = 15 };
constexpr CoverEdges operator|(CoverEdges a, CoverEdges b) {
    return static_cast<CoverEdges>(static_cast<int>(a) | static_cast<int>(b));
}

// Lets a backdrop reach past its parent to the edges of the screen.
class UiCoverScreen final : public Component {
public:
    // The other edges stay where the rectangle has them now. The overscan is in units beyond the screen's edge.
    static UiCoverScreen& Add(RectTransform& rect, CoverEdges edges = CoverEdges::All, float overscan = 2);
    // A picture, or a plain colour, over the whole screen.
    static Image& Backdrop(std::string name, RectTransform& parent, Sprite* art, Color tint);
    void LateUpdate() override { Apply(); }

private:
    void Apply();

    CoverEdges edges = CoverEdges::All;
    float overscan = 2;
    Vec2 ownAnchorMin{0.0f}, ownAnchorMax{1.0f}, ownOffsetMin{0.0f}, ownOffsetMax{0.0f};
    Ref<RectTransform> appliedIn; // with the places that it and the canvas had then
    std::uint32_t parentVersion = 0, canvasVersion = 0;
};
