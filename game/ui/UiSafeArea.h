#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <string>

class Canvas;
class Image;
class Sprite;

// Keeps its rectangle, a child of a canvas, clear of notches and rounded corners.
// The option "-safearea 0.05,0,0.05,0.1" simulates such a screen: the fractions cut off left, bottom, right and top.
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

// Shrinks the layout units of a canvas on narrow screens, so that MinWidth of them still fit side by side.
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

// Extends a backdrop past its parent to the edges of the screen.
class UiCoverScreen final : public Component {
public:
    // Covers the listed edges of the screen; the others stay where they are. Overscan: layout units beyond the screen's
    // edge.
    static UiCoverScreen& Add(RectTransform& rect, CoverEdges edges = CoverEdges::All, float overscan = 2);
    // Adds a backdrop over the whole screen: a picture, or a plain colour when there is no art.
    static Image& Backdrop(std::string name, RectTransform& parent, Sprite* art, Color tint);
    void LateUpdate() override { Apply(); }

private:
    void Apply();

    CoverEdges edges = CoverEdges::All;
    float overscan = 2;
    Vec2 ownAnchorMin{0.0f}, ownAnchorMax{1.0f}, ownOffsetMin{0.0f}, ownOffsetMax{0.0f};
    Ref<RectTransform> appliedIn; // parent at the last Apply; the versions tell whether parent or canvas changed since
    std::uint32_t parentVersion = 0, canvasVersion = 0;
};
