/*
 * Draws all canvases into one picture and writes it to a PNG file when a folder is named. Look
 * joins the two steps and adds the check that something is visible.
 */
#include "tests/game/support/ScreenPictures.h"

#include "engine/render/ImageFile.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"
#include "game/ui/Ui.h"
#include "game/ui/UiRoot.h"

#include <algorithm>
#include <cstdlib>
#include <fmt/format.h>

void ScreenPictures::ShowSky(Color color) {
    // The order is 10 below that of the HUD, so the sky lies behind the screen under test.
    Canvas& canvas = UiRoot::CreateCanvas("Behind", nullptr, UiRoot::HudOrder - 10);
    Ui::Stretch(Ui::CreatePlain("Sky", canvas.Rect(), color, {}).Rect());
}

Picture ScreenPictures::Photograph() {
    for (int pass = 0; pass < 2; ++pass) { // new letters can move others in the atlas
        Canvas::RebuildAll();
        Glyphs::Finish();
    }
    std::vector<const CanvasMesh*> canvases;
    for (const Canvas* canvas : Canvas::All()) canvases.push_back(&canvas->Mesh());
    renderer->Draw(canvases); // updates the counters; Draw below does not
    return Draw(canvases);
}

void ScreenPictures::Look(std::string_view name) {
    const Picture picture = Photograph();
    // The first pixel stands for the background. A picture in one single colour therefore counts
    // as empty, even if that colour is the sky.
    const auto isBackground = [&](Color32 pixel) { return pixel == picture.Pixels.front(); };
    EXPECT_FALSE(std::ranges::all_of(picture.Pixels, isBackground)) << name << " shows nothing";
    Save(name, picture);
}

void ScreenPictures::Save(std::string_view name, const Picture& picture) {
    const char* folder = std::getenv("QUORBEL_PICTURES");
    if (!folder) return;
    ImageFile::Save(fmt::format("{}/{}.png", folder, name), picture).Detach();
    ImageFile::FinishSaving();
}
