/*
 * Checks the atlas of face parts by how much of each cell is covered, without comparing single
 * pixels. The same cell is painted afresh on its own canvas, and its mean alpha has to match the
 * one read from the atlas. Exact rectangles pin the layout, and the last test covers the reuse of
 * single sprites.
 */
#include "game/look/FaceAtlas.h"

#include "engine/base/Statics.h"
#include "engine/render/Sprite.h"
#include "game/look/SdfCanvas.h"

#include <gtest/gtest.h>

using Cell = FaceAtlas::Cell;

namespace {
// The covered share of a cell, from 0 to 1.
float Covered(Cell cell, int size) {
    SdfCanvas canvas(size, size);
    // The cell is painted from the origin over the full canvas, so the mean alpha can be compared
    // between sizes.
    FaceAtlas::Paint(canvas, cell, Vec2(0.0f), static_cast<float>(size));
    float sum = 0;
    for (const Color& pixel : canvas.Pixels()) sum += pixel.A;
    return sum / static_cast<float>(canvas.Pixels().size());
}
} // namespace

TEST(FaceAtlas, HasEveryPictureInItsCell) {
    const Texture& atlas = FaceAtlas::Texture();
    // Eight by four cells of 128 pixels give the 32 numbers of the loop below.
    ASSERT_EQ(Int2(atlas.Width(), atlas.Height()), Int2(1024, 512));
    for (int number = 0; number < 32; ++number) {
        const auto cell = static_cast<Cell>(number);
        const Rect area = FaceAtlas::UvRect(cell);
        float covered = 0;
        // A cell's rectangle leaves out one pixel on each side, which makes 126 of 128.
        for (int y = 0; y < 126; ++y)
            for (int x = 0; x < 126; ++x) {
                const int column = RoundToInt(area.X * 1024) + x, row = RoundToInt(area.Y * 512) + y;
                covered += static_cast<float>(atlas.Pixels()[static_cast<std::size_t>(row * 1024 + column)].A) / 255;
            }
        const float wanted = number < FaceAtlas::CellCount ? Covered(cell, 128) : 0; // the last two cells are empty
        // The sum is divided by the full cell, border included, because Covered also averages over
        // the full cell.
        EXPECT_NEAR(covered / (128 * 128), wanted, 0.01f) << number;
        EXPECT_EQ(wanted > 0.01f, number < FaceAtlas::CellCount) << number;
    }
    // In pixels this is x 1, y 385 and a size of 126 by 126, one pixel inside the cell that starts
    // at 0, 384. The kiss below starts at 641, 1.
    EXPECT_EQ(FaceAtlas::UvRect(Cell::EyeOpen), (Rect{0.0009765625f, 0.751953125f, 0.123046875f, 0.24609375f}));
    EXPECT_EQ(FaceAtlas::UvRect(Cell::MouthKiss), (Rect{0.6259765625f, 0.001953125f, 0.123046875f, 0.24609375f}));
    Statics::ResetAll();
}

TEST(FaceAtlas, KeepsSpiralsOpenAtEverySize) {
    // If the arms of a spiral ran together at a small size, more of the cell would be covered than
    // at 128.
    for (const Cell cell : {Cell::EyeDizzy, Cell::EyeHypno})
        for (const int size : {64, 256}) EXPECT_NEAR(Covered(cell, size), Covered(cell, 128), 0.02f) << size;
    EXPECT_LT(Covered(Cell::EyeDizzy, 128), 0.3f); // a filled disc would cover 0.5
}

// The same cell and size return the same object, while another size gets a sprite of its own.
TEST(FaceAtlas, PaintsEachSpriteOnce) {
    Sprite& blush = FaceAtlas::CellSprite(Cell::Blush, 64);
    EXPECT_EQ(&FaceAtlas::CellSprite(Cell::Blush, 64), &blush);
    EXPECT_NE(&FaceAtlas::CellSprite(Cell::Blush, 32), &blush);
    EXPECT_EQ(blush.Area().Width, 64);
    EXPECT_EQ(blush.Name(), "Face_Blush");
    Statics::ResetAll();
}
