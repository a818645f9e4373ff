/*
 * Sets up a canvas as large as the display, places rectangles and images on it and draws it.
 * Painted textures and sprites are kept by the fixture, so they live as long as the test. Changes
 * to the canvas reach the picture when Show rebuilds the meshes and then draws.
 */
#include "tests/support/CanvasTest.h"

#include "engine/app/Display.h"

#include <ostream>

CanvasTest::CanvasTest() : canvas(Canvas::Create("Canvas", nullptr, 0)) {
    canvas.SetScaling(Vec2(Display::Width(), Display::Height()), 0.5f);
}

RectTransform& CanvasTest::Place(RectTransform& parent, Rect at, std::string name) {
    RectTransform& rect = RectTransform::Create(std::move(name), parent);
    rect.SetAnchor({0, 0});
    rect.SetOffsets(at.Min(), at.Max());
    return rect;
}

Image& CanvasTest::AddImage(RectTransform& parent, Rect at, Color tint) {
    Image& image = Place(parent, at, "Image").Object().Add<Image>();
    image.SetTint(tint);
    return image;
}

Texture& CanvasTest::Paint(int width, int height, Color inside, int border, Color outside, TextureSettings settings) {
    textures.push_back(std::make_unique<Texture>("Painted", width, height, settings));
    const auto pixels = textures.back()->Pixels();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // With a width of 8 and a border of 2, columns 2 to 5 are inside.
            const bool isInside = x >= border && y >= border && x < width - border && y < height - border;
            pixels[static_cast<std::size_t>(y * width + x)] = Color32(isInside ? inside : outside);
        }
    // Has to follow the last write to the pixels.
    textures.back()->Changed();
    return *textures.back();
}

Sprite& CanvasTest::MakeSprite(Texture& texture, SpriteBorder border, float pixelsPerUnit) {
    const Rect all{0, 0, static_cast<float>(texture.Width()), static_cast<float>(texture.Height())};
    sprites.push_back(std::make_unique<Sprite>("Painted", texture, all, Vec2(0.5f), pixelsPerUnit, border));
    return *sprites.back();
}

Picture CanvasTest::Show() {
    Canvas::RebuildAll();
    const CanvasMesh* mesh = &canvas.Mesh();
    return Draw({&mesh, 1});
}

// Without the casts the byte channels would be printed as characters.
void PrintTo(Color32 color, std::ostream* out) { *out << int(color.R) << ' ' << int(color.G) << ' ' << int(color.B); }
