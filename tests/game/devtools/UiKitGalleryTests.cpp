/*
 * Opens the gallery of interface parts, and samples of popups and messages, on a test stage and
 * checks them in two ways. The picture tests draw the canvases and count colors or compare pixels,
 * which shows that something was really drawn. The audits search the layout for faults in each
 * language and size. All of them first let the stage run for the settled time, since a picture or
 * a layout taken during an animation would depend on its progress.
 */
#include "game/devtools/UiKitGallery.h"

#include "engine/base/Clock.h"
#include "engine/render/ImageFile.h"
#include "engine/ui/Canvas.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToasts.h"
#include "game/ui/text/Loc.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/UiStage.h"
#include "tests/support/Screen.h"

#include <algorithm>
#include <cstdlib>
#include <fmt/format.h>

namespace {
constexpr float Settled = 1.2f; // seconds until all animations have ended
// Indexed by the gallery's tab number, so the order must follow that of its tabs.
constexpr const char* TabNames[] = {"buttons", "controls", "feedback"};

// Popups and messages that appear on top of other screens. The gallery itself does not show them.
struct Sample {
    const char* Name;
    // A plain function pointer, so the lambdas in the table cannot capture anything.
    void (*Open)();
};
constexpr Sample Samples[] = {
    {"popup",
     [] { UiPopups::Confirm("gallery.confirm.title", "gallery.confirm.message", {}, "gallery.confirm.yes", [] {}); }},
    {"alert", [] { UiPopups::Alert("gallery.alert.title", "gallery.alert.message"); }},
    {"toasts",
     [] {
         UiToasts::ShowKey("gallery.toast.error", ToastKind::Error);
         UiToasts::ShowKey("gallery.toast.success", ToastKind::Success);
         UiToasts::ShowKey("gallery.toast.reward", ToastKind::Reward);
     }},
    {"tabs",
     [] {
         UiTabs::Create("Tabs", UiStage::Page(),
                        {{"gallery.tab.buttons", UiIcon::Play},
                         {"gallery.tab.controls", UiIcon::Gear},
                         {"gallery.tab.feedback", UiIcon::Star},
                         {"gallery.tab.season"}},
                        {.Size = {640, 60}});
     }},
};

struct GalleryPictures : ScreenTest, testing::WithParamInterface<Int2> {
    GalleryPictures() : ScreenTest(GetParam().x, GetParam().y) {}

    // The first rebuild makes the texts ask for their glyphs, Finish completes those, and the
    // second rebuild puts them into the meshes. With a single rebuild, letters used for the first
    // time could be absent from the picture.
    Picture Look() {
        Canvas::RebuildAll();
        Glyphs::Finish();
        Canvas::RebuildAll();
        std::vector<const CanvasMesh*> meshes;
        for (const Canvas* canvas : Canvas::All()) meshes.push_back(&canvas->Mesh());
        return Draw(meshes);
    }
    // Saves a picture for a check by eye when QUORBEL_PICTURES names a folder.
    void Save(const Picture& picture, std::string_view what, std::string_view language) const {
        const char* folder = std::getenv("QUORBEL_PICTURES");
        if (!folder) return;
        const std::string path =
            fmt::format("{}/{}_{}x{}_{}.png", folder, what, picture.Width, picture.Height, language);
        ImageFile::Save(path, picture).Detach();
        // Saving runs in the background. Waiting here means the file is complete when Save
        // returns.
        ImageFile::FinishSaving();
    }
    // Looks at every fifth pixel in both directions and keeps the upper four bits of each channel,
    // so slight shades count as one color. That leaves 4096 possible values: (255, 128, 16)
    // becomes 15, 8 and 1, which is entry 3969.
    static int CountColors(const Picture& picture) {
        std::vector<bool> seen(1 << 12);
        for (int y = 0; y < picture.Height; y += 5)
            for (int x = 0; x < picture.Width; x += 5) {
                const Color32 color = picture.At(x, y);
                seen[static_cast<std::size_t>((color.R >> 4) << 8 | (color.G >> 4) << 4 | color.B >> 4)] = true;
            }
        return static_cast<int>(std::ranges::count(seen, true));
    }
};

TEST_P(GalleryPictures, ShowEveryTab) {
    for (const char* language : {"en", "de", "ar", "ja"}) {
        for (int tab = 0; tab < UiKitGallery::TabCount; ++tab) {
            // A new stage for each picture keeps the previous tab and language out of it.
            UiStage stage(GetParam(), language);
            Ui::Stretch(Ui::CreatePlain("Sky", UiStage::Page(), {0.35f, 0.78f, 0.9f}, {}).Rect());
            UiKitGallery::Open(tab);
            stage.Run(Settled);
            const Picture picture = Look();
            Save(picture, TabNames[tab], language);
            EXPECT_GT(CountColors(picture), 150) << language << ' ' << TabNames[tab];
        }
    }
}

TEST_P(GalleryPictures, ShowPopupsAndMessages) {
    for (const Sample& sample : Samples) {
        UiStage stage(GetParam(), "en");
        Ui::Stretch(Ui::CreatePlain("Sky", UiStage::Page(), {0.35f, 0.78f, 0.9f}, {}).Rect());
        sample.Open();
        stage.Run(Settled);
        const Picture picture = Look();
        Save(picture, sample.Name, "en");
        // A lone message or row of tabs covers little of the plain sky, so far fewer colors are
        // enough than for a full tab.
        EXPECT_GT(CountColors(picture), 10) << sample.Name;
    }
}

TEST_P(GalleryPictures, ShowPressedButtons) {
    UiStage stage(GetParam(), "en");
    UiPopup& gallery = UiKitGallery::Open();
    stage.Run(Settled);
    const Picture before = Look();
    const SceneObject& page = *gallery.Body().Object().Find("Buttons");
    int finger = 0;
    // Each button gets a finger of its own and none is lifted, so all of them are still held when
    // the picture is taken.
    for (const char* name : {"Button", "Wide1", "Hero", "Tall", "White", "Glass", "Icon0", "Icon4", "Icon10"})
        stage.Press(*page.Find(name), finger++);
    stage.Run(0.3f);
    const Picture held = Look();
    Save(held, "held", "en");
    // The point lies away from the middle but still on the button. On one of 200 by 100 it is 70
    // and 30 from the middle, with the edges at 100 and 50.
    const Vec2 face = UiStage::MiddleOf(*page.Find("Hero"))
                      + page.Find("Hero")->Get<RectTransform>()->ScreenRect().Size() * Vec2(0.35f, 0.3f);
    const Color32 up = before.At(int(face.x), int(face.y)), down = held.At(int(face.x), int(face.y));
    EXPECT_LT(down.G, up.G) << "the light goes out";
}

// Names each case by its size, such as "1600x900".
INSTANTIATE_TEST_SUITE_P(Sizes, GalleryPictures, testing::Values(Int2(1600, 900), Int2(1280, 590), Int2(2048, 1536)),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });

// The settings open on top of the gallery, and closing them leads back to it.
TEST(Gallery, LeadsToTheSettings) {
    UiStage stage({1600, 900}, "en");
    UiPopup& gallery = UiKitGallery::Open(UiKitGallery::Feedback);
    stage.Run(Settled);
    std::vector<UiButton*> buttons;
    gallery.Body().Object().Collect(buttons);
    // Buttons without a label are passed over before their text is read. The search uses the
    // English word, so the stage must be in English.
    const auto settings = std::ranges::find_if(
        buttons, [](const UiButton* button) { return button->Label && button->Label->Text() == "Settings"; });
    ASSERT_NE(settings, buttons.end());
    stage.Tap((*settings)->Object());
    EXPECT_EQ(UiPopups::Top()->Object().Name(), "Settings");
    // The settings finish opening before they are closed, and the second wait lets them disappear
    // before the top popup is read again.
    stage.Run(Settled);
    UiPopups::Top()->Close();
    stage.Run(Settled);
    EXPECT_EQ(UiPopups::Top(), &gallery);
}

// Texts must fit in every language, and nothing may touch the rim of a card.
struct GalleryAudit : testing::TestWithParam<const char*> {
    // In milliseconds. On other days the timer on the gallery's smallest event button also shows days, and the button
    // has no room for them. The game itself only uses larger ones.
    static constexpr std::int64_t Friday = (std::int64_t{20742} * 24 + 12) * 3600 * 1000;
};

TEST_P(GalleryAudit, FindsNoLayoutFaults) {
    for (const Int2 size : {Int2(1600, 900), Int2(1280, 590), Int2(2048, 1536)}) {
        for (int tab = 0; tab < UiKitGallery::TabCount; ++tab) {
            UiStage stage(size, GetParam());
            // The time has to be frozen before the gallery opens, so that its timers are laid out
            // for that day.
            Clock::FreezeUtc(Friday);
            UiKitGallery::Open(tab);
            stage.Run(Settled);
            // An audit that met no cards would have no findings either, so at least one is
            // required.
            EXPECT_GT(ExpectNoFindings(TabNames[tab]).Cards, 0) << TabNames[tab];
        }
        for (const Sample& sample : Samples) {
            UiStage stage(size, GetParam());
            sample.Open();
            stage.Run(Settled);
            EXPECT_GT(ExpectNoFindings(sample.Name).Cards, 0) << sample.Name;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Languages, GalleryAudit, testing::ValuesIn(Languages), NameOfLanguage);
} // namespace
