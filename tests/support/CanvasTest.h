#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "tests/support/Screen.h"

#include <memory>
#include <string>

// A canvas on a small black picture, one unit a pixel, seen through the real renderer.
class CanvasTest : public ScreenTest {
protected:
    CanvasTest();

    // Sizes and places in pixels, the place of the lower left corner.
    static RectTransform& Place(RectTransform& parent, Rect at, std::string name = "Object");
    Image& AddImage(Rect at, Color tint = Color::White) { return AddImage(canvas.Rect(), at, tint); }
    static Image& AddImage(RectTransform& parent, Rect at, Color tint = Color::White);
    // A texture of one colour with the given border of another; the fixture keeps it.
    Texture& Paint(int width, int height, Color inside, int border = 0, Color outside = Color::Clear,
                   TextureSettings settings = {});
    Sprite& MakeSprite(Texture& texture, SpriteBorder border = {}, float pixelsPerUnit = 100);

    Picture Show();

    Canvas& canvas;
    std::vector<std::unique_ptr<Texture>> textures;
    std::vector<std::unique_ptr<Sprite>> sprites;
};

constexpr Color32 Red{255, 0, 0}, Green{0, 255, 0}, Blue{0, 0, 255}, White{255, 255, 255}, Black{0, 0, 0};

// For readable failures.
void PrintTo(Color32 color, std::ostream* out);
