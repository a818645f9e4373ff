/*
 * Times text layout with less and less work to do, and the painting of single glyphs. NewLabels
 * resets the fonts and starts with empty layouts in each pass, ResizedLabels keeps its layouts but
 * changes the width, and UnchangedLabels repeats the same request. All three share the texts and
 * the style made by the two helpers, so their times can be compared directly. PaintGlyphs uses a
 * layout only to find out which glyphs to paint.
 */
#include "engine/text/GlyphPainter.h"
#include "engine/text/GlyphStore.h"
#include "engine/text/TextLayout.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

namespace {
constexpr int Labels = 1000;

// Cycles through eight texts in several scripts and puts the index into them. The first has no
// placeholder and ignores the number, so 125 of the 1000 labels read the same and the other 875
// differ.
std::vector<std::string> Texts() {
    const char* kinds[] = {"Play again",        "Değiştir {}",   "Push everyone off the island and be number {}!",
                           "Играть {}",         "العب {} مجددًا", "再玩一次 {}",
                           "もう一度あそぶ {}", "다시 하기 {}"};
    std::vector<std::string> texts;
    for (int index = 0; index < Labels; ++index)
        texts.push_back(fmt::format(fmt::runtime(kinds[index % std::size(kinds)]), index));
    return texts;
}

TextStyle Style() {
    return {.Face = Font::Get(FontRole::Display),
            .AutoSize = true,
            .MaxSize = 30,
            .Align = TextAlign::Center,
            .Wrap = true};
}

// Labels with new texts, including the shaping of their letters.
void NewLabels(benchmark::State& state) {
    const auto texts = Texts();
    for (auto _ : state) {
        state.PauseTiming();
        Font::ResetStatics();
        // Asks for the font again after the reset, so the style does not hold on to one from
        // before it. Both steps happen while the timer is paused.
        const TextStyle style = Style();
        state.ResumeTiming();
        // Created inside the timed part, so no layout can reuse a result from an earlier pass.
        std::vector<TextLayout> layouts(Labels);
        for (int index = 0; index < Labels; ++index) layouts[index].Build(texts[index], style, {160, 60});
    }
}
BENCHMARK(NewLabels)->Unit(benchmark::kMillisecond);

void ResizedLabels(benchmark::State& state) {
    const auto texts = Texts();
    const TextStyle style = Style();
    std::vector<TextLayout> layouts(Labels);
    float width = 160;
    for (auto _ : state) {
        // Switches between 161 and 160, so the width differs from the one in the pass before. Both
        // are exact as floats, which makes the comparison reliable.
        width = width == 160 ? 161 : 160;
        for (int index = 0; index < Labels; ++index) layouts[index].Build(texts[index], style, {width, 60});
    }
}
BENCHMARK(ResizedLabels)->Unit(benchmark::kMillisecond);

void UnchangedLabels(benchmark::State& state) {
    const auto texts = Texts();
    const TextStyle style = Style();
    std::vector<TextLayout> layouts(Labels);
    for (auto _ : state)
        for (int index = 0; index < Labels; ++index) layouts[index].Build(texts[index], style, {160, 60});
}
BENCHMARK(UnchangedLabels)->Unit(benchmark::kMillisecond);

void PaintGlyphs(benchmark::State& state, const char* text) {
    TextLayout layout;
    // Sixteen letters at the largest size of 30 need roughly 480 units, so a width of 1000 leaves
    // room for them on one line.
    layout.Build(text, Style(), {1000, 60});
    GlyphPainter painter;
    for (auto _ : state)
        for (const LaidGlyph& glyph : layout.Glyphs())
            benchmark::DoNotOptimize(painter.Paint(GlyphStore::JobOf(glyph.Picture)));
    // Counts glyphs rather than passes, which gives a rate per glyph for both scripts.
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(layout.Glyphs().size()));
}
BENCHMARK_CAPTURE(PaintGlyphs, Latin, "Pushevryonfthild")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PaintGlyphs, Chinese, "把所有人推下岛屿成为最后一个站着")->Unit(benchmark::kMillisecond);
} // namespace
