// Times UI screens: building them, updating them while nothing changes, and drawing them.
#include "engine/base/Clock.h"
#include "engine/base/HeapCounter.h"
#include "engine/base/Statics.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/devtools/UiKitGallery.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiRoot.h"
#include "game/ui/text/Loc.h"

#include <benchmark/benchmark.h>

namespace {
// Fills 20 rows of 15.
constexpr int Widgets = 300;

// Builds a page as full as the game's largest, with icon buttons, translated labels and pictures.
RectTransform& BuildScreen(Canvas& canvas) {
    constexpr const char* Keys[] = {"gallery.play", "gallery.shop", "gallery.friends", "common.cancel"};
    constexpr const UiArt::PillStyle* Styles[] = {&UiArt::Green, &UiArt::Blue, &UiArt::Purple, &UiArt::White};
    RectTransform& page = Ui::CreateRect("Page", canvas.Rect(), {.Size = canvas.Rect().Size()});
    for (int index = 0; index < Widgets; ++index) {
        // The remainder gives the column and the quotient the row. Widget 17 is in column 2 of row
        // 1, at -740 + 210 = -530 and -420 + 44 = -376.
        const Vec2 place{-740 + index % 15 * 105, -420 + index / 15 * 44};
        // Text and style repeat every four widgets, the type every three, so the same mixture
        // returns after twelve. Widget 9, for example, is a blue button with a star and the shop's
        // label.
        const auto kind = static_cast<std::size_t>(index % 4);
        if (index % 3 == 0)
            Ui::CreateButton("Button", page, {Keys[kind], *Styles[kind], index % 2 ? UiIcon::Star : UiIcon::None},
                             {.Position = place, .Size = {100, 40}});
        else if (index % 3 == 1)
            Ui::CreateLocLabel("Label", page, Keys[kind], {UiTheme::BodyOnDark(), 22},
                               {.Position = place, .Size = {100, 40}});
        else
            Ui::CreatePill("Pill", page, *Styles[kind], {.Position = place, .Size = {100, 40}});
    }
    return page;
}

// A frame of the game without drawing. The step comes before the rebuilding, so that the canvases
// include what it changed.
void Frame() {
    Clock::Advance(1.0f / 60);
    Scene::Step();
    Canvas::RebuildAll();
    Scene::EndFrame();
}

struct Stage {
    Canvas& canvas = UiRoot::CreateCanvas("Canvas", nullptr, UiRoot::MenuOrder);
    // A fixed language keeps the labels the same on every computer. The canvas already exists
    // here, but the widgets are built later.
    Stage() { Loc::SetLanguage("en", false); }
    ~Stage() { Statics::ResetAll(); }

    // Loads all pictures, letters and materials, so that they don't count.
    void WarmUp() {
        RectTransform& page = BuildScreen(canvas);
        // The first frame brings up the letters that are needed, Finish completes them and the
        // second frame shows them.
        Frame();
        Glyphs::Finish();
        Frame();
        page.Object().Destroy();
        Frame();
    }
};

void ThreeHundredWidgetsBuilt(benchmark::State& state) {
    Stage stage;
    stage.WarmUp();
    for (auto _ : state) {
        RectTransform& page = BuildScreen(stage.canvas);
        Frame(); // includes showing it for the first time
        // Removing the page isn't timed. EndFrame completes it, so that each iteration starts with
        // an empty canvas.
        state.PauseTiming();
        page.Object().Destroy();
        Scene::EndFrame();
        state.ResumeTiming();
    }
}
BENCHMARK(ThreeHundredWidgetsBuilt)->Unit(benchmark::kMillisecond);

void ThreeHundredWidgetsUnchanged(benchmark::State& state) {
    Stage stage;
    BuildScreen(stage.canvas);
    Frame();
    Glyphs::Finish();
    for (int frame = 0; frame < 120; ++frame) Frame(); // let the animations come to rest
    // Read after the warm-up, so only the timed frames count. The result is the sum over all
    // iterations, not the number per frame.
    const std::int64_t before = HeapCounter::Total();
    for (auto _ : state) Frame();
    state.counters["allocations"] = static_cast<double>(HeapCounter::Total() - before);
}
BENCHMARK(ThreeHundredWidgetsUnchanged)->Unit(benchmark::kMicrosecond);

void GalleryDrawn(benchmark::State& state) {
    // Accepts the meshes and counts calls without a real picture, so the time is that of the
    // processor. Declared before the stage, it is still there when the stage resets the statics.
    const auto renderer = Renderer::CreateNull();
    Stage stage;
    UiKitGallery::Open(static_cast<int>(state.range(0)));
    std::vector<const CanvasMesh*> meshes;
    const auto draw = [&] {
        Frame();
        // Clearing keeps the vector's memory, so the timed frames needn't allocate it again.
        meshes.clear();
        for (const Canvas* canvas : Canvas::All()) meshes.push_back(&canvas->Mesh());
        renderer->Draw(meshes);
    };
    // One and a half seconds of game time for the gallery to settle. The frame after Finish then
    // takes in the completed letters before the timing starts.
    for (int frame = 0; frame < 90; ++frame) draw();
    Glyphs::Finish();
    draw();
    for (auto _ : state) draw();
    state.counters["calls"] = renderer->Counters().DrawCalls;
    state.counters["textures"] = renderer->Counters().TextureChanges;
    state.counters["triangles"] = renderer->Counters().Triangles;
}
// One benchmark per tab of the gallery, with the tab's number as its argument.
BENCHMARK(GalleryDrawn)->DenseRange(0, UiKitGallery::TabCount - 1)->Unit(benchmark::kMicrosecond);
} // namespace
