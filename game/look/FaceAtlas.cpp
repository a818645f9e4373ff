/*
 * Paints faces from a table that pairs each cell with a painter. They come out in two forms: one
 * texture with all cells, painted whole on first use, and single sprites, painted one by one as
 * they are requested. Both go through Paint, so a cell looks the same in either. Texture and
 * sprites are kept until ResetStatics.
 */
#include "game/look/FaceAtlas.h"

#include "engine/base/Statics.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "game/look/FacePen.h"

#include <fmt/format.h>
#include <map>
#include <tbb/parallel_for.h>

namespace {
// Room for 32 cells, of which 30 are used. More than 32 need another row.
constexpr int Columns = 8, Rows = 4;

// One entry per cell, in the order of FaceAtlas::Cell.
constexpr struct {
    // Becomes part of the sprite's name.
    const char* Name;
    void (*Paint)(const FacePen&);
} Recipes[] = {
    {"EyeOpen", FacePainters::EyeOpen},
    {"EyeHappy", FacePainters::EyeHappy},
    {"EyeDizzy", FacePainters::EyeDizzy},
    {"Blush", FacePainters::Blush},
    {"MouthSmile", FacePainters::MouthSmile},
    {"MouthO", FacePainters::MouthO},
    {"MouthHappy", FacePainters::MouthHappy},
    {"MouthWavy", FacePainters::MouthWavy},
    {"EyeStar", FacePainters::EyeStar},
    {"EyeDot", FacePainters::EyeDot},
    {"EyeSparkle", FacePainters::EyeSparkle},
    {"EyeCat", FacePainters::EyeCat},
    {"EyeSleepy", FacePainters::EyeSleepy},
    {"EyeLashes", FacePainters::EyeLashes},
    {"EyeAngry", FacePainters::EyeAngry},
    {"EyeHeart", FacePainters::EyeHeart},
    {"EyeWhite", FacePainters::EyeWhite},
    {"EyePupil", FacePainters::EyePupil},
    {"EyeMonster", FacePainters::EyeMonster},
    {"EyeRobot", FacePainters::EyeRobot},
    {"EyeRobotHappy", FacePainters::EyeRobotHappy},
    {"EyeButton", FacePainters::EyeButton},
    {"EyeHypno", FacePainters::EyeHypno},
    {"MouthCat", FacePainters::MouthCat},
    {"MouthGrin", FacePainters::MouthGrin},
    {"MouthFangs", FacePainters::MouthFangs},
    {"MouthTongue", FacePainters::MouthTongue},
    {"MouthBuck", FacePainters::MouthBuck},
    {"MouthShark", FacePainters::MouthShark},
    {"MouthKiss", FacePainters::MouthKiss},
};
// This checks the count but not the order. Two swapped entries would compile and show the wrong
// faces.
static_assert(std::size(Recipes) == FaceAtlas::CellCount);

std::unique_ptr<Texture> atlas;
// The sprites are held by pointer, so references to them stay valid while the map grows.
std::map<std::pair<FaceAtlas::Cell, int>, std::unique_ptr<Sprite>> sprites; // by cell and size in pixels
const Statics::Entry reset{&FaceAtlas::ResetStatics};

std::size_t IndexOf(FaceAtlas::Cell cell) {
    // A number outside the table gives MouthWavy. Negative ones become huge when converted, so the
    // one comparison catches them too.
    const auto index = static_cast<std::size_t>(cell);
    return index < std::size(Recipes) ? index : static_cast<std::size_t>(FaceAtlas::Cell::MouthWavy);
}
} // namespace

::Texture& FaceAtlas::Texture() {
    if (atlas) return *atlas;
    atlas = std::make_unique<::Texture>("NorbleFaceAtlas", Columns * CellSize, Rows * CellSize,
                                        TextureSettings{.Mips = true});
    // Each task has a canvas of its own and writes to its own square of the texture. The call
    // returns once all cells are done.
    tbb::parallel_for(0, CellCount, [](int cell) {
        SdfCanvas canvas(CellSize, CellSize);
        Paint(canvas, static_cast<Cell>(cell), Vec2(0.0f), CellSize);
        // Cells count from the top, but pixel rows count from the bottom. Cell 9 is in column 1 of
        // the second row, so it goes to (128, 256). UvRect uses the same formula, and the two must
        // change together.
        canvas.CopyInto(*atlas, cell % Columns * CellSize, (Rows - 1 - cell / Columns) * CellSize);
    });
    return *atlas;
}

Rect FaceAtlas::UvRect(Cell cell) {
    constexpr float Width = Columns * CellSize, Height = Rows * CellSize;
    const int column = static_cast<int>(cell) % Columns, row = Rows - 1 - static_cast<int>(cell) / Columns;
    // Leave out one pixel on every side, so that neighbouring cells don't bleed in.
    return {static_cast<float>(column * CellSize + 1) / Width, static_cast<float>(row * CellSize + 1) / Height,
            (CellSize - 2) / Width, (CellSize - 2) / Height};
}

// The lashes stick out to one side and the angry lid slopes to one side.
bool FaceAtlas::IsSided(Cell cell) { return cell == Cell::EyeLashes || cell == Cell::EyeAngry; }

Sprite& FaceAtlas::CellSprite(Cell cell, int size) {
    // A new key creates an empty entry, which is filled through this reference.
    std::unique_ptr<Sprite>& sprite = sprites[{cell, size}];
    if (!sprite) {
        SdfCanvas canvas(size, size);
        Paint(canvas, cell, Vec2(0.0f), static_cast<float>(size));
        const std::string name = fmt::format("Face_{}", Recipes[IndexOf(cell)].Name);
        sprite = std::make_unique<Sprite>(name, canvas.ToTexture(name, {.Mips = true}));
    }
    return *sprite;
}

void FaceAtlas::Paint(SdfCanvas& canvas, Cell cell, Vec2 corner, float size) {
    // Painters work around the middle of the cell, so the corner is moved by half the size.
    Recipes[IndexOf(cell)].Paint({canvas, corner + 0.5f * size, size});
}

// Destroys the texture and sprites, so references handed out earlier must not be used afterwards.
void FaceAtlas::ResetStatics() {
    atlas.reset();
    sprites.clear();
}
