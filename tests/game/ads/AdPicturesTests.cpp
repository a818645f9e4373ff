/*
 * Opens the mock ad on a stage and lets it run, then either draws it and limits the draw calls or
 * checks its layout in each language at two screen sizes.
 */
#include "game/ads/MockAdOverlay.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"
#include "tests/game/support/UiStage.h"

// Pictures of the mock ad are saved for a check by eye when QUORBEL_PICTURES names a folder.
namespace {
struct View {
    const char* Name;
    Int2 Size;
    const char* Language;
    float Seconds;
};
const View Views[] = {
    {"ad", {1600, 900}, "en", 2}, {"ad_over", {1600, 900}, "en", 6}, {"ad_phone", {1280, 590}, "ar", 6}};

struct AdPictures : ScreenPictures, testing::WithParamInterface<View> {
    // Picture and stage get the same size, so that the layout matches the picture it is drawn
    // into.
    AdPictures() : ScreenPictures(GetParam().Size), stage(GetParam().Size, GetParam().Language) {}
    UiStage stage;
};
} // namespace

TEST_P(AdPictures, TakeFewDrawCalls) {
    MockAdOverlay::Open(nullptr);
    stage.Run(GetParam().Seconds);
    Look(GetParam().Name);
    EXPECT_LE(renderer->Counters().DrawCalls, 40);
}

INSTANTIATE_TEST_SUITE_P(Views, AdPictures, testing::ValuesIn(Views),
                         [](const auto& view) { return std::string(view.param.Name); });

TEST(AdAudit, FindsNoLayoutFaultsInAnyLanguage) {
    for (const char* language : Languages)
        for (const Int2 size : {Int2(1280, 590), Int2(1600, 900)}) {
            UiStage stage(size, language);
            MockAdOverlay::Open(nullptr);
            // The first check comes after 3 seconds, while the ad still runs, the second after 6,
            // when it is over.
            for (int part = 0; part < 2; ++part) {
                stage.Run(3);
                ExpectNoFindings(language);
            }
        }
}
