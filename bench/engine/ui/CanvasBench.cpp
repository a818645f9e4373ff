/*
 * Times how long a canvas takes to rebuild after different kinds of change, and how long it takes
 * to build rectangles and lay out labels from nothing. Four benchmarks share Screen, which fills a
 * canvas and rebuilds it until it is settled; their loops then make one kind of change, or none,
 * and call RebuildAll. The last two create a canvas of their own and read sizes or bounds
 * directly, without a rebuild. Objects live in the scene rather than in local variables, so
 * Statics::ResetAll ends these benchmarks.
 */
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <benchmark/benchmark.h>
#include <string>

namespace {
// A screen with 300 buttons and outlined labels, as full as the fullest menu.
struct Screen {
    // Has to be declared before page, which is created inside it; members are initialised in the
    // order of their declaration.
    Canvas& canvas = Canvas::Create("Canvas", nullptr, 0);
    Sprite art{"Button",
               std::make_unique<Texture>("Button", 300, 300, TextureSettings{.Mips = true}),
               200,
               {100, 100, 100, 100}};
    Material look{"Candy", nullptr};
    RectTransform& page = RectTransform::Create("Page", canvas.Rect());
    std::vector<Image*> buttons;

    Screen() {
        for (const char* property : {"_FaceDilate", "_OutlineWidth", "_UnderlayDilate"})
            look.Set(PropertyId(property), 0.25f);
        for (const char* property : {"_OutlineColor", "_UnderlayColor"}) look.Set(PropertyId(property), Color::Black);
        look.SetKeyword("OUTLINE_ON", true);
        look.SetKeyword("UNDERLAY_ON", true);
        std::fill(art.Image()->Pixels().begin(), art.Image()->Pixels().end(), Color32());
        for (int index = 0; index < 300; ++index) {
            RectTransform& button = RectTransform::Create("Button", page);
            // Fills 15 columns and 20 rows, with gaps of 5 and 4 between buttons of 100 x 40.
            // Index 37 is in column 7 and row 2, at -760 + 735 = -25 and -420 + 88 = -332. The row
            // depends on whole-number division.
            button.SetPosition({-760 + index % 15 * 105, -420 + index / 15 * 44});
            button.SetSizeDelta({100, 40});
            buttons.push_back(&button.Object().Add<Image>());
            buttons.back()->SetSprite(art);
            buttons.back()->SetSliced(true, 1.5f);
            Label& label = RectTransform::Create("Label", button).Object().Add<Label>();
            // Stretches the label over its button. As a child it also moves, turns and disappears
            // with the button.
            label.Rect().SetAnchors({0, 0}, {1, 1});
            label.SetText("Play " + std::to_string(index));
            label.SetStyle({.Face = Font::Get(FontRole::Display),
                            .Size = 20,
                            .Align = TextAlign::Center,
                            .Anchor = TextAnchor::Capline});
            label.SetLook(look);
        }
        // The first rebuild lays out the labels and so asks for their glyphs, Finish completes
        // these, and the second rebuild uses them. Without this the first timed passes would
        // include work left over from the setup.
        Canvas::RebuildAll();
        Glyphs::Finish();
        Canvas::RebuildAll();
    }
    // Runs before the members are destroyed, so the sprite and the material still exist while the
    // objects that use them are cleared away.
    ~Screen() { Statics::ResetAll(); }
};

// Shows the least a rebuild costs, as nothing has changed since the constructor's last one.
void CanvasUnchanged(benchmark::State& state) {
    Screen screen;
    for (auto _ : state) Canvas::RebuildAll();
}
BENCHMARK(CanvasUnchanged)->Unit(benchmark::kMicrosecond);

void CanvasWithTenMovingButtons(benchmark::State& state) {
    Screen screen;
    float angle = 0;
    for (auto _ : state) {
        angle += 0.1f;
        for (int index = 0; index < 10; ++index)
            screen.buttons[static_cast<std::size_t>(index * 30)]->Rect().SetRotation(angle);
        Canvas::RebuildAll();
    }
    state.counters["vertices"] = static_cast<double>(screen.canvas.Mesh().Vertices.size());
    state.counters["batches"] = static_cast<double>(screen.canvas.Mesh().Batches.size());
}
BENCHMARK(CanvasWithTenMovingButtons)->Unit(benchmark::kMicrosecond);

void CanvasMovedAsAWhole(benchmark::State& state) {
    Screen screen;
    float place = 0;
    for (auto _ : state) {
        // Moves in small steps and returns to 0 once past 10, so the page stays near its place
        // however many passes run. Only the page is touched, but 300 buttons and their labels have
        // to follow.
        place = place > 10 ? 0 : place + 0.1f;
        screen.page.SetPosition({place, 0});
        Canvas::RebuildAll();
    }
}
BENCHMARK(CanvasMovedAsAWhole)->Unit(benchmark::kMicrosecond);

void CanvasWithAButtonThatComesAndGoes(benchmark::State& state) {
    Screen screen;
    bool shown = true;
    for (auto _ : state) {
        // The first pass hides the button and the next shows it again, so the result is an average
        // of both.
        screen.buttons[7]->Object().SetActive(shown = !shown);
        Canvas::RebuildAll();
    }
}
BENCHMARK(CanvasWithAButtonThatComesAndGoes)->Unit(benchmark::kMicrosecond);

// Builds rectangles the way real screens do: each one's size is read to place its children.
void FiveThousandRectanglesBuilt(benchmark::State& state) {
    Canvas& canvas = Canvas::Create("Canvas", nullptr, 0);
    for (auto _ : state) {
        RectTransform& page = RectTransform::Create("Page", canvas.Rect());
        for (int card = 0; card < 500; ++card) {
            // Each card is a chain ten deep, and 500 * 10 makes the 5000 rectangles. A rectangle
            // is inset by 2 on each side, so the tenth is 40 narrower and 40 lower than the page.
            RectTransform* parent = &page;
            for (int depth = 0; depth < 10; ++depth) {
                RectTransform& rect = RectTransform::Create("Rect", *parent);
                rect.SetAnchors({0, 0}, {1, 1});
                rect.SetOffsets(Vec2(2), Vec2(-2));
                // Reading the size here, before the next child is made, keeps that work from being
                // put off until the whole page is built.
                benchmark::DoNotOptimize(rect.Size());
                parent = &rect;
            }
        }
        page.Object().Destroy();
        Scene::EndFrame();
    }
    Statics::ResetAll();
}
BENCHMARK(FiveThousandRectanglesBuilt)->Unit(benchmark::kMillisecond);

void ThousandLabelsLaidOut(benchmark::State& state) {
    Canvas& canvas = Canvas::Create("Canvas", nullptr, 0);
    std::vector<Label*> labels;
    for (int index = 0; index < 1000; ++index)
        labels.push_back(&RectTransform::Create("Label", canvas.Rect()).Object().Add<Label>());
    int round = 0;
    for (auto _ : state) {
        // Changes the number in each label in every pass: label 3 shows 22, then 23. With the same
        // text again, a label could keep its old layout.
        ++round;
        for (std::size_t index = 0; index < labels.size(); ++index) {
            labels[index]->SetText("Player " + std::to_string(index * 7 + static_cast<std::size_t>(round)));
            benchmark::DoNotOptimize(labels[index]->InkBounds());
        }
    }
    Statics::ResetAll();
}
BENCHMARK(ThousandLabelsLaidOut)->Unit(benchmark::kMillisecond);
} // namespace
