#include "engine/ui/Label.h"

#include "engine/ui/CanvasPainter.h"

#include <algorithm>

namespace {
const PropertyId FaceDilate("_FaceDilate"), OutlineColor("_OutlineColor"), OutlineWidth("_OutlineWidth"),
    UnderlayColor("_UnderlayColor"), UnderlayOffsetX("_UnderlayOffsetX"), UnderlayOffsetY("_UnderlayOffsetY"),
    UnderlayDilate("_UnderlayDilate"), UnderlaySoftness("_UnderlaySoftness");
constexpr float Slant = 0.2f; // how far italic letters lean per unit of height

// One layer of colour for all letters. Reach is how far it extends from the letter's outline, Softness how far it fades
// there to both sides; both are in units of the text shader.
struct Coat {
    float Reach = 0, Softness = 0;
    Vec2 Offset{0.0f};
    Color Tint;
    bool IsFace = false;
};

// The layers of a text from bottom to top: shadow, outline, face.
struct TextLook {
    Coat Coats[3];
    int Count = 0;

    explicit TextLook(const Material* material) {
        float dilate = 0, stroke = 0;
        if (material) {
            const auto has = [material](const char* keyword) {
                return std::find(material->Keywords().begin(), material->Keywords().end(), keyword)
                       != material->Keywords().end();
            };
            dilate = material->Number(FaceDilate);
            if (has("UNDERLAY_ON")) {
                const Vec2 offset(material->Number(UnderlayOffsetX), material->Number(UnderlayOffsetY));
                const float reach = dilate + material->Number(UnderlayDilate);
                Add({reach, material->Number(UnderlaySoftness) * 0.5f, offset,
                     material->ColorOf(UnderlayColor, Color::Clear)});
            }
            if (has("OUTLINE_ON")) stroke = std::max(material->Number(OutlineWidth), 0.0f);
            if (stroke > 0) Add({dilate + stroke, 0, Vec2(0.0f), material->ColorOf(OutlineColor, Color::Clear)});
        }
        // The outline covers as much of the letter as it adds around it, so the face shrinks.
        Add({dilate - stroke, 0, Vec2(0.0f), Color::White, true});
    }

private:
    void Add(const Coat& coat) {
        if (coat.Tint.A > 0) Coats[Count++] = coat;
    }
};

// The distance field's value at this distance outside the letter's outline. Always above 0: lower values mark plain
// pictures.
float EdgeOf(float reach) { return std::max(0.5f - 0.25f * reach, 0.01f); }

std::vector<const CanvasAtlas::Picture*> pictures; // glyph pictures of the label being drawn
} // namespace

void Label::SetText(std::string_view value) {
    if (value == text) return;
    text = value;
    Changed();
}

void Label::SetStyle(const TextStyle& value) {
    if (value == style) return;
    style = value;
    Changed();
}

void Label::SetGradient(std::optional<TextGradient> value) {
    if (value == gradient) return;
    gradient = value;
    Changed();
}

void Label::SetMargins(Vec4 units) {
    if (units == margins) return;
    margins = units;
    Changed();
}

const TextLayout& Label::Layout() const {
    const Vec2 room = Rect().Size() - Vec2(margins.x + margins.z, margins.y + margins.w);
    layout.Build(text, style, glm::max(room, Vec2(0.0f))); // lays out the text; does nothing when nothing changed
    return layout;
}

Vec2 Label::PreferredSize(std::string_view other, float wrapWidth) const {
    const Vec2 around(margins.x + margins.z, margins.y + margins.w);
    const float room = wrapWidth > 0 ? std::max(wrapWidth - around.x, 1.0f) : 0.0f;
    return TextLayout::Preferred(other, style, room) + around;
}

::Rect Label::InkBounds() const {
    const ::Rect ink = Layout().InkBounds();
    return ::Rect::FromCorners(Corner() + ink.Min(), Corner() + ink.Max());
}

void Label::Draw(CanvasPainter& painter) {
    const std::vector<LaidGlyph>& glyphs = Layout().Glyphs();
    if (glyphs.empty()) return;
    pictures.clear();
    for (const LaidGlyph& glyph : glyphs) {
        pictures.push_back(glyph.Ink.Width > 0 ? CanvasAtlas::FindGlyph(glyph.Picture) : nullptr);
        if (!pictures.back() && glyph.Ink.Width > 0) painter.Missing();
    }

    const Font& font = style.Face ? *style.Face : Font::Get(FontRole::Body);
    // Size of one unit of the text shader in ems.
    const float reachPerSize = 0.5f * font.AtlasPadding() / font.PointSize();
    const float pixel = 1.5f / std::max(painter.PixelsPerUnit(), 1e-3f);
    const Vec2 corner = Corner();
    const TextLook look(Look());
    // In translucent text, the lower layers would shine through the face. So they are drawn only outside the face and
    // at its rim.
    const bool translucent = painter.Shade(Tint()).A < 255;
    const float face = EdgeOf(look.Coats[look.Count - 1].Reach);
    for (int layer = 0; layer < look.Count; ++layer) {
        const Coat& coat = look.Coats[layer];
        for (std::size_t index = 0; index < glyphs.size(); ++index) {
            const CanvasAtlas::Picture* picture = pictures[index];
            if (!picture) continue;
            const LaidGlyph& glyph = glyphs[index];
            const float unit = reachPerSize * glyph.Size;

            // Draw only the part of the letter's picture that this layer reaches.
            const Vec2 around(std::max(coat.Reach + coat.Softness, 0.0f) * unit + pixel);
            const Vec2 low = glm::max(glyph.Ink.Min() - around, glyph.Quad.Min());
            const Vec2 high = glm::min(glyph.Ink.Max() + around, glyph.Quad.Max());
            const Vec2 texels = picture->Visible.Size() / glyph.Quad.Size();
            const Vec2 shift = corner + coat.Offset * unit;
            CanvasPainter::Letter letter{
                ::Rect::FromCorners(low + shift, high + shift),
                ::Rect::FromCorners((low - glyph.Quad.Min()) * texels, (high - glyph.Quad.Min()) * texels),
                EdgeOf(coat.Reach), 0.25f * coat.Softness};
            if (translucent && !coat.IsFace) letter.Hollow = face + 0.25f * pixel / unit;
            if (glyph.Slanted) letter.Lean = Slant;
            letter.Baseline = glyph.Baseline + shift.y;

            if (coat.IsFace && gradient) {
                const LaidLine& line = layout.Lines()[glyph.Line];
                const float capitals = font.CapHeight() * glyph.Size;
                // `share` may be outside 0..1: some letters reach below the baseline or above the capitals.
                const auto blend = [](Color from, Color to, float share) {
                    return Color(from.R + (to.R - from.R) * share, from.G + (to.G - from.G) * share,
                                 from.B + (to.B - from.B) * share, from.A + (to.A - from.A) * share);
                };
                const auto tint = [&](float x, float y) {
                    const float up = (y - glyph.Baseline) / capitals;
                    const float across = (x - line.Left) / std::max(line.Width, 1e-3f);
                    return painter.Shade(Tint() * glyph.Tint
                                         * blend(blend(gradient->BottomLeft, gradient->BottomRight, across),
                                                 blend(gradient->TopLeft, gradient->TopRight, across), up));
                };
                letter.Tints[0] = tint(low.x, low.y);
                letter.Tints[1] = tint(high.x, low.y);
                letter.Tints[2] = tint(high.x, high.y);
                letter.Tints[3] = tint(low.x, high.y);
            } else {
                const Color tint =
                    coat.IsFace ? Tint() * glyph.Tint : coat.Tint.WithAlpha(coat.Tint.A * Tint().A * glyph.Tint.A);
                std::fill_n(letter.Tints, 4, painter.Shade(tint));
            }
            painter.Use(*picture);
            painter.Glyph(letter);
        }
    }
}
