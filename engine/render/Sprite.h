#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/render/Texture.h"

#include <memory>
#include <string>

// Widths of a nine-slice sprite's fixed edges, in pixels of its texture.
struct SpriteBorder {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
    bool operator==(const SpriteBorder&) const = default;
};

// A rectangle of a texture, for canvases and the scene.
class Sprite final : public Referable {
public:
    // The area is in pixels from the texture's lower left corner.
    Sprite(std::string name, Ref<Texture> texture, Rect area, Vec2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100.0f,
           SpriteBorder border = {});
    // Shows the whole texture and owns it.
    Sprite(std::string name, std::unique_ptr<Texture> texture, float pixelsPerUnit = 100.0f, SpriteBorder border = {});

    const std::string& Name() const { return name; }
    // Null once the texture is destroyed.
    Texture* Image() const { return texture.Get(); }
    const Rect& Area() const { return area; }
    Vec2 Pivot() const { return pivot; }
    float PixelsPerUnit() const { return pixelsPerUnit; }
    const SpriteBorder& Border() const { return border; }

private:
    std::string name;
    std::unique_ptr<Texture> own;
    Ref<Texture> texture;
    Rect area;
    Vec2 pivot;
    float pixelsPerUnit;
    SpriteBorder border;
};
