#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "tests/support/Screen.h"

#include <memory>
#include <string>

// A test with a canvas on a small black picture, drawn by the real renderer. One canvas unit is one pixel.
class CanvasTest : public ScreenTest {
protected:
    CanvasTest();

    // Sizes and positions are in pixels, measured from the lower left corner.
    static RectTransform& Place(RectTransform& parent, Rect at, std::string name = "Object");
    Image& AddImage(Rect at, Color tint = Color::White) { return AddImage(canvas.Rect(), at, tint); }
    static Image& AddImage(RectTransform& parent, Rect at, Color tint = Color::White);
    // Creates a texture in one colour, with a border in another colour. The fixture owns it.
    Texture& Paint(int width, int height, Color inside, int border = 0, Color outside = Color::Clear,
                   TextureSettings settings = {});
    Sprite& MakeSprite(Texture& texture, SpriteBorder border = {}, float pixelsPerUnit = 100);

    Picture Show();

    Canvas& canvas;
    std::vector<std::unique_ptr<Texture>> textures;
    std::vector<std::unique_ptr<Sprite>> sprites;
};

constexpr Color32 Red{255, 0, 0}, Green{0, 255, 0}, Blue{0, 0, 255}, White{255, 255, 255}, Black{0, 0, 0};

// Prints colours as numbers in failure messages.
void PrintTo(Color32 color, std::ostream* out);
