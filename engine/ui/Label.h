#pragma once

#include "engine/text/TextLayout.h"
#include "engine/ui/Graphic.h"

#include <optional>
#include <string>
#include <string_view>

// Colours at the four corners of a text. The gradient is as high as each line's capitals and as wide as the line.
struct TextGradient {
    Color TopLeft, TopRight, BottomLeft, BottomRight;
    bool operator==(const TextGradient&) const = default;
};

// A text on a canvas. Its material may have these properties, all in units of the text shader (see Font):
// "_FaceDilate" makes the letters bolder. The keyword "OUTLINE_ON" adds an outline, centred on the edge of the bolder
// letters, with "_OutlineColor" and "_OutlineWidth". "UNDERLAY_ON" adds a shadow with "_UnderlayColor",
// "_UnderlayOffsetX", "_UnderlayOffsetY", "_UnderlayDilate" and "_UnderlaySoftness".
// The label reads them when it is drawn. Without a material, it draws only plain letters.
class Label final : public Graphic {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string_view value);
    const TextStyle& Style() const { return style; }
    void SetStyle(const TextStyle& value);
    // Changes the text's style: label.Restyle([](TextStyle& style) { style.Wrap = true; });
    template <class Change> void Restyle(Change&& change) {
        TextStyle next = style;
        change(next);
        SetStyle(next);
    }
    void SetGradient(std::optional<TextGradient> value);
    const std::optional<TextGradient>& Gradient() const { return gradient; }
    // Padding inside the rectangle: left, bottom, right, top.
    void SetMargins(Vec4 units);
    Vec4 Margins() const { return margins; }

    // Size with margins that this text, or another in the same style, needs on one line or wrapped to a width.
    Vec2 PreferredSize(float wrapWidth = 0) const { return PreferredSize(text, wrapWidth); }
    Vec2 PreferredSize(std::string_view other, float wrapWidth = 0) const;

    // The text's current layout; it is always up to date. Its coordinates are relative to Corner, in layout units.
    const TextLayout& Layout() const;
    Vec2 Corner() const { return Rect().LocalRect().Min() + Vec2(margins.x, margins.y); }
    // Bounds of the drawn letters, in layout units.
    ::Rect InkBounds() const;
    bool IsTruncated() const { return Layout().Truncated(); }
    int LineCount() const { return static_cast<int>(Layout().Lines().size()); }
    float ShownSize() const { return Layout().Size(); } // font size chosen by automatic sizing

    void Draw(CanvasPainter& painter) override;

private:
    std::string text;
    TextStyle style;
    std::optional<TextGradient> gradient;
    Vec4 margins{0.0f};

    mutable TextLayout layout;
};
