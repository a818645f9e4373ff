#pragma once

#include "engine/render/Sprite.h"
#include "engine/ui/Graphic.h"

enum class Side { Left, Right, Bottom, Top };

// A picture or a plain rectangle on a canvas, in its tint. A new image is a plain rectangle. Once it was given art, it
// shows only that, and nothing at all when the art is missing or destroyed.
class Image final : public Graphic {
public:
    void SetSprite(Ref<Sprite> art);
    // Shows a part of a texture, given as fractions of its size.
    void SetTexture(Ref<Texture> art, ::Rect part = {0, 0, 1, 1});
    void SetPlain();
    Sprite* Art() const { return sprite.Get(); } // the image's sprite; null unless it shows one
    bool IsPlain() const { return kind == Kind::Plain; }
    bool HasArt() const { return Shown() != nullptr; }

    // Turns nine-slicing on or off. On: only the middle of the sprite stretches, its borders keep their width of pixels
    // x 100 / (sprite's pixels per unit x density). When the rectangle is smaller than two borders, both shrink in
    // proportion. Off: the whole sprite is stretched.
    void SetSliced(bool on, float density = 1);
    bool IsSliced() const { return sliced; }
    void SetFillsCenter(bool on) { Set(fillsCenter, on); }
    // Draws the art as large as fits without distortion, aligned by the rectangle's pivot.
    void SetKeepsAspect(bool on) { Set(keepsAspect, on); }

    // Shows only a fraction of the image: as a bar that grows from a side, or as the area that a clock hand has swept
    // over from there.
    void SetBar(Side from);
    void SetSweep(Side from, bool clockwise);
    void SetFillAmount(float share);
    float FillAmount() const { return amount; }

    void Draw(CanvasPainter& painter) override;

    // How the art is stretched over the rectangle. Each entry of Places, in layout units, shows the entry of Texels
    // with the same index; in between, the art is stretched. Only nine-slice art has three different stretches. Masks
    // use the same layout.
    struct Layout {
        Texture* Picture = nullptr; // the texture to draw; null when plain, or when there is nothing to show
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
