#pragma once

#include "engine/render/Sprite.h"
#include "engine/ui/Graphic.h"

enum class Side { Left, Right, Bottom, Top };

// A picture or a plain rectangle on a canvas, in its tint. A new image is a plain rectangle. One that was
// given art shows the art, and nothing at all when the art is missing or gone.
class Image final : public Graphic {
public:
    void SetSprite(Ref<Sprite> art);
    // A part of a texture, as fractions of its size.
    void SetTexture(Ref<Texture> art, ::Rect part = {0, 0, 1, 1});
    void SetPlain();
    Sprite* Art() const { return sprite.Get(); } // none when it shows a texture, nothing, or is plain
    bool IsPlain() const { return kind == Kind::Plain; }
    bool HasArt() const { return Shown() != nullptr; }

    // Nine-slice: the edges of the sprite keep their width, which is
    // pixels x 100 / (pixels per unit of the sprite x density). When the rectangle is smaller than two edges,
    // both shrink in proportion. Off: the whole sprite is stretched.
    void SetSliced(bool on, float density = 1);
    bool IsSliced() const { return sliced; }
    void SetFillsCenter(bool on) { Set(fillsCenter, on); }
    // As large as fits without distortion, placed by the rectangle's pivot.
    void SetKeepsAspect(bool on) { Set(keepsAspect, on); }

    // Shows a share of itself: a bar that grows from a side, or a clock hand's sweep that starts at one.
    void SetBar(Side from);
    void SetSweep(Side from, bool clockwise);
    void SetFillAmount(float share);
    float FillAmount() const { return amount; }

    void Draw(CanvasPainter& painter) override;

    // How the art lies on the rectangle, in own units and in texels of the texture: between two places it is
    // stretched between their texels. Only nine-slice art has all three stretches. Masks lie the same way.
    struct Layout {
        Texture* Picture = nullptr; // none when plain, or when there is nothing to show
        Vec2 Places[4], Texels[4];
    };
    Layout LayOut() const;

private:
    enum class Kind : std::uint8_t { Plain, Sprite, Texture };
    enum class Fill : std::uint8_t { All, Bar, Sweep };

    template <class T> void Set(T& field, const T& value) {
        if (field == value) return;
        field = value;
        Changed();
    }
    Texture* Shown() const;

    Ref<Sprite> sprite;
    Ref<Texture> texture;
    ::Rect part{0, 0, 1, 1};
    float density = 1, amount = 1;
    Kind kind = Kind::Plain;
    Fill fill = Fill::All;
    Side side = Side::Left;
    bool clockwise = true, sliced = false, fillsCenter = true, keepsAspect = false;
};
