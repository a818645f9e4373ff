// Saves the pictures that the game paints at run time as PNG files, to check them by eye.
//     picture_sheet <folder>
#include "engine/render/ImageFile.h"
#include "engine/render/Sprite.h"
#include "game/look/ArenaTextures.h"
#include "game/look/FaceAtlas.h"
#include "game/look/ProceduralTextures.h"
#include "game/look/SdfCanvas.h"
#include "game/look/SkinPatterns.h"
#include "game/scene/EnvironmentTextures.h"
#include "game/scene/MinigameTextures.h"
#include "game/ui/art/UiIconGlyphs.h"

#include <array>
#include <chrono>
#include <fmt/format.h>
#include <fstream>
#include <glm/gtc/packing.hpp>

namespace {
std::filesystem::path folder;

// Overwrites a file of the same name, so the names given to the textures must differ from each
// other.
void Write(const std::string& name, const Picture& picture) {
    const std::vector<std::uint8_t> bytes = ImageFile::EncodePng(picture);
    std::ofstream(folder / (name + ".png"), std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
}

// Brings both pixel formats to 8-bit colours, since the PNG encoder takes a Picture. Half-float
// textures are converted number by number, all others are copied as they are.
Picture Seen(Texture& texture) {
    Picture picture{texture.Width(), texture.Height(), {}};
    if (texture.Settings().Format == PixelFormat::RgbaHalf) {
        const auto halves = texture.Halves(); // linear light, converted to display colours
        const auto display = [&](std::size_t index) {
            // Light above 1 is clipped before the gamma curve, so 4.0 becomes 1. Linear 0.5
            // becomes about 0.73, which is what a display needs to show half the light.
            return std::pow(std::min(glm::unpackHalf1x16(halves[index]), 1.0f), 1 / 2.2f);
        };
        // Each pixel is four halves in a row. The fourth, alpha, is skipped.
        for (std::size_t index = 0; index < halves.size(); index += 4)
            picture.Pixels.emplace_back(Color(display(index), display(index + 1), display(index + 2)));
    } else {
        picture.Pixels.assign(texture.Pixels().begin(), texture.Pixels().end());
    }
    return picture;
}

void Write(Texture& texture) { Write(texture.Name(), Seen(texture)); }

// Saves colours and alpha as two files, for pictures whose alpha channel is a height.
void WriteGround(Texture& texture) {
    Picture colors = Seen(texture), heights = colors;
    // A height of 128 in alpha becomes the grey (128, 128, 128).
    for (Color32& pixel : heights.Pixels) pixel = Color32(pixel.A, pixel.A, pixel.A);
    // Must come after the heights were copied. Without it, viewers would show low ground as
    // transparent.
    for (Color32& pixel : colors.Pixels) pixel.A = 255;
    Write(texture.Name(), colors);
    Write(texture.Name() + "Height", heights);
}

// All icons on one blue sheet, in the order of UiIcon.
void WriteIcons() {
    // 15 columns and 5 rows give exactly the 75 cells that the loop fills. More icons need more
    // rows here, in the loop and in the row formula below.
    constexpr int Size = 128, Columns = 15;
    Texture sheet("Icons", Columns * Size, 5 * Size);
    for (int icon = 0; icon < 75; ++icon) {
        SdfCanvas canvas(Size, Size);
        canvas.Fill(Shapes::Everywhere(), Color(0.25f, 0.45f, 0.85f));
        UiIconGlyphs::Paint(canvas, static_cast<UiIcon>(icon));
        // The first row gets the highest y. Icon 17 is in column 2 and row 1, so it goes to x =
        // 256 and y = (4 - 1) * 128 = 384.
        canvas.CopyInto(sheet, icon % Columns * Size, (4 - icon / Columns) * Size);
    }
    Write(sheet);
}

// All skins, each as its pattern and on a ball.
void WriteSkins() {
    constexpr int Size = 256;
    const std::vector<const CosmeticDef*> skins = CosmeticCatalog::OfSlot(CosmeticSlot::Skin);
    Texture sheet("Skins", static_cast<int>(skins.size()) * Size, 2 * Size);
    int left = 0;
    // Reads left by reference, so each call writes into the current skin's column. It does not
    // clip: a picture must fit into its cell of 256 by 256 pixels.
    const auto copy = [&](const Texture& picture, int bottom) {
        for (int y = 0; y < picture.Height(); ++y)
            for (int x = 0; x < picture.Width(); ++x)
                sheet.Pixels()[static_cast<std::size_t>((bottom + y) * sheet.Width() + left + x)] =
                    picture.Pixels()[static_cast<std::size_t>(y * picture.Width() + x)];
    };
    for (const CosmeticDef* skin : skins) {
        // The pattern goes to y = 256 and up, the ball to the half that starts at y = 0.
        copy(*SkinPatterns::Get(*skin).Texture, Size);
        copy(*SkinPatterns::Preview(*skin, Size).Image(), 0);
        left += Size;
    }
    Write(sheet);
}
} // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        fmt::print(stderr, "usage: picture_sheet <folder>\n");
        return 2;
    }
    folder = arguments[1];
    // Creates missing parent folders too and accepts a folder that already exists.
    std::filesystem::create_directories(folder);

    // Shared by the floor's colours and its normals, so that both pictures show the same rings.
    constexpr std::array Rings{7.5f, 6.5f, 5.5f, 4.5f, 3.5f, 2.6f};
    const std::unique_ptr<Texture> environment = EnvironmentTextures::CreateEnvironment({-0.55f, 0.78f, -0.28f});
    const std::unique_ptr<Texture> water = EnvironmentTextures::CreateWaterNoise();
    // Each of these six textures gives two files, one of them with "Height" added to its name.
    for (Texture* texture : {&ArenaTextures::FloorAlbedo(Rings), &ArenaTextures::WallAlbedo(), water.get(),
                             &MinigameTextures::PaverAlbedo(), &MinigameTextures::SandAlbedo(),
                             &MinigameTextures::Pitch({7.4f, 4.6f}, {3.3f, 1.9f}, 1.6f).Albedo})
        WriteGround(*texture);
    // These keep their alpha as it is and give one file each.
    for (Texture* texture :
         {&FaceAtlas::Texture(), &ArenaTextures::FloorNormal(Rings), &ArenaTextures::WallNormal(), environment.get(),
          ProceduralTextures::Circle().Image(), ProceduralTextures::Ring().Image(), &ProceduralTextures::CrownTexture(),
          &ProceduralTextures::SoftDisc(), &ProceduralTextures::Bubble(), &ProceduralTextures::Spark(),
          &ProceduralTextures::Puff(), &ProceduralTextures::Trail()})
        Write(*texture);
    WriteIcons();
    WriteSkins();
}
