/*
 * Opens a hidden window with a renderer and captures all canvases with it. Without the folder or a
 * window there is no renderer, and Take returns at once.
 */
#include "tests/game/support/Photographer.h"

#include "engine/render/ImageFile.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"

#include <cstdlib>
#include <fmt/format.h>
#include <vector>

Photographer::Photographer() : folder(std::getenv("QUORBEL_PICTURES")) {
    if (!folder) return;
    // The 0 keeps a video driver that the environment has already chosen.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    window = Window::Open({.Title = "Test", .Width = 1600, .Height = 900, .Hidden = true});
    if (window) renderer = Renderer::Create(*window);
}

void Photographer::Take(const std::string& name) {
    if (!renderer) return;
    // The second pass rebuilds texts whose letters moved in the atlas when the first pass added
    // new ones.
    for (int pass = 0; pass < 2; ++pass) {
        Canvas::RebuildAll();
        Glyphs::Finish();
    }
    std::vector<const CanvasMesh*> canvases;
    for (const Canvas* canvas : Canvas::All()) canvases.push_back(&canvas->Mesh());
    ImageFile::Save(fmt::format("{}/{}.png", folder, name), renderer->Capture(canvases)).Detach();
    ImageFile::FinishSaving();
}
