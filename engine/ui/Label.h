#pragma once

#include "engine/text/TextLayout.h"
#include "engine/ui/Graphic.h"

#include <optional>
#include <string>
#include <string_view>

// Colours of a text's corners. Up and down it runs over the capitals of each line, sideways over the line.
struct TextGradient {
    Color TopLeft, TopRight, BottomLeft, BottomRight;
    bool operator==(const TextGradient&) const = default;
};

// A text on a canvas. Its look is a material with these properties, all in shader units (see Font):
// "_FaceDilate"; with the keyword "OUTLINE_ON" "_OutlineColor" and "_OutlineWidth", a stroke centred on the
// dilated edge; with "UNDERLAY_ON" a shadow behind it, "_UnderlayColor", "_UnderlayOffsetX", "_UnderlayOffsetY",
// "_UnderlayDilate" and "_UnderlaySoftness". They are read when the label is drawn. Without a look it has only faces.
class Label final : public Graphic {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string_view value);
    const TextStyle& Style() const { return style; }
    void SetStyle(const TextStyle& value);
    // label.Restyle([](TextStyle& style) { style.Wrap = true; });
    template <class Change> void Restyle(Change&& change) {
        TextStyle next = style;
        change(next);
        SetStyle(next);
    }
    void SetGradient(std::optional<TextGradient> value);
    const std::optional<TextGradient>& Gradient() const { return gradient; }
    // Room kept free inside the rectangle: left, bottom, right, top.
    void SetMargins(Vec4 units);
    Vec4 Margins() const { return margins; }

    // What its text, or another one in its style, needs on one line or wrapped to a width, margins included.
    Vec2 PreferredSize(float wrapWidth = 0) const { return PreferredSize(text, wrapWidth); }
    Vec2 PreferredSize(std::string_view other, float wrapWidth = 0) const;

    // How the text lies now; always up to date. Its places count from Corner, in own units.
    const TextLayout& Layout() const;
    Vec2 Corner() const { return Rect().LocalRect().Min() + Vec2(margins.x, margins.y); }
    // The drawn letters, in own units.
    ::Rect InkBounds() const;
    bool IsTruncated() const { return Layout().Truncated(); }
    int LineCount() const { return static_cast<int>(Layout().Lines().size()); }
    float ShownSize() const { return Layout().Size(); } // what automatic sizing chose

    void Draw(CanvasPainter& painter) override;

private:
    std::string text;
    TextStyle style;
    std::optional<TextGradient> gradient;
    Vec4 margins{0.0f};

    mutable TextLayout layout;
};
