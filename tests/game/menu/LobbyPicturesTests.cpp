/*
 * Renders the lobby island for real and judges it by numbers: draw calls, heap allocations and
 * mean colours at chosen places. The fixture builds the director, camera, environment, effects and
 * stage in that order, then advances them by frames of one sixtieth of a second. Tests change the
 * shot, the quality tier or the previewed material, draw a picture and measure it.
 */
#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/render/ImageFile.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Scene.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/diagnostics/Performance.h"
#include "game/look/NorbleRenderer.h"
#include "game/menu/LobbyStage.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/scene/FxKit.h"
#include "game/scene/GameCamera.h"
#include "game/scene/SceneEnvironment.h"
#include "tests/support/Screen.h"
#include "tests/support/TemporaryFolder.h"

#include <cmath>
#include <cstdlib>
#include <fmt/format.h>

// The island behind the menu. Pictures are saved for a check by eye when QUORBEL_PICTURES names a folder.
namespace {
struct LobbyPictures : ScreenTest, testing::WithParamInterface<Int2> {
    LobbyPictures() : ScreenTest(GetParam().x, GetParam().y) {
        // Without a renderer nothing is built and the stage stays null.
        if (!renderer) return;
        // A fixed seed gives each run the same random choices.
        Random::Seed(7);
        SceneObject& director = SceneObject::Create("Director");
        GameCamera& camera = GameCamera::Create();
        SceneEnvironment::Create(&director, camera.View());
        FxKit::Init(director);
        Performance::Init(director);
        stage = &LobbyStage::Create(director, world, camera);
        Run(1.2f);
    }
    ~LobbyPictures() override {
        // Pictures are saved in the background by detached tasks, so they have to finish here. The
        // scene is cleared next, while the world that the stage refers to still exists.
        ImageFile::FinishSaving();
        Scene::Clear();
    }

    void Frame() {
        constexpr float Time = 1 / 60.0f;
        Clock::Advance(Time);
        // The stage is ticked by hand, after the clock has advanced and before the scene steps.
        stage->Tick(Time);
        Scene::Step();
        Scene::EndFrame();
    }
    void Run(float seconds) {
        // Rounding keeps a frame that truncation would lose when the product falls just below a
        // whole number.
        for (int frames = RoundToInt(seconds * 60); frames > 0; --frames) Frame();
    }
    void Save(std::string_view name, const Picture& picture) {
        // The height of the picture is part of the name, as in home_590.png, so that the two sizes
        // do not overwrite each other.
        if (const char* wanted = std::getenv("QUORBEL_PICTURES"))
            ImageFile::Save(fmt::format("{}/{}_{}.png", wanted, name, GetParam().y), picture).Detach();
    }
    // Draws a picture and adds the part around the hero to the right end of the sheet.
    Picture Add(Picture& sheet) {
        const Picture picture = Draw();
        // From 1280 x 590 this cuts 368 x 295 pixels, starting at x = 501 and y = 147. The cut is
        // slightly right of the middle, which would start at 456.
        const int width = picture.Height * 5 / 8, height = picture.Height / 2;
        const int left = (picture.Width - width) * 11 / 20, bottom = picture.Height / 4;
        const int across = sheet.Width;
        Picture wider{across + width, height, {}};
        // Pixels are stored by rows, so each row takes its old part first and then the new one. An
        // empty sheet has width 0 and adds nothing. Later pictures must have the same height as
        // the first.
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < across; ++x) wider.Pixels.push_back(sheet.At(x, y));
            for (int x = 0; x < width; ++x) wider.Pixels.push_back(picture.At(left + x, bottom + y));
        }
        sheet = std::move(wider);
        return picture;
    }
    // The mean colour around a point in the world, from 0 to 255 per channel.
    static Color MeanAt(const Picture& picture, Vec3 place) {
        const Vec3 pixel = Camera::Main()->ToScreen(place);
        // A height of 590 gives a reach of 9, so 19 x 19 pixels are averaged, which evens out fine
        // texture. The place must be that far inside the picture, because the coordinates are not
        // limited here.
        const int reach = picture.Height / 60, width = 2 * reach + 1;
        Color sum = Color::Black;
        for (int y = -reach; y <= reach; ++y)
            for (int x = -reach; x <= reach; ++x) {
                const Color32 color = picture.At(static_cast<int>(pixel.x) + x, static_cast<int>(pixel.y) + y);
                const auto share = 1 / static_cast<float>(width * width);
                sum = {sum.R + color.R * share, sum.G + color.G * share, sum.B + color.B * share};
            }
        return sum;
    }

    TemporaryFolder folder;
    NorbleWorld world;
    LobbyStage* stage = nullptr;
};
} // namespace

TEST_P(LobbyPictures, NeedNoMoreDrawCallsThanAMatch) {
    // Only read when the address sanitizer is off, hence the attribute.
    [[maybe_unused]] std::int64_t allocations = 0;
    for (int frame = 0; frame < 32; ++frame) {
        Frame();
        renderer->Draw({});
        // Frames 25 to 31 are counted, seven in all, and together they may not allocate once.
        if (frame >= 25) allocations += renderer->Counters().HeapAllocations; // by now the shadows are up to date
    }
#if !__has_feature(address_sanitizer) // the sanitizer also counts allocations of the graphics library
    EXPECT_EQ(allocations, 0);
#endif
    for (const auto& [name, shot] : {std::pair("home", LobbyShot::Home),
                                     {"wardrobe", LobbyShot::Wardrobe},
                                     {"page", LobbyShot::Page},
                                     {"matchmaking", LobbyShot::Matchmaking}}) {
        // The picture is drawn without another frame in between, so the shot has to apply at once.
        stage->SetShot(shot, true);
        renderer->Draw({});
        EXPECT_LE(renderer->Counters().DrawCalls, 50) << name;
        Save(name, Draw());
    }
}

TEST_P(LobbyPictures, HeroStandsInTheSunOnEveryDevice) {
    Picture sheet;
    for (const char* tier : {"low", "medium", "high"}) {
        Performance::SetSetting(tier);
        Run(0.1f);
        const Picture picture = Add(sheet);
        // Two spots on the ground at the same depth, mirrored to the left and right of the hero.
        // The right one lies in the hero's shadow and must be at least 12 percent darker in green.
        const Color lit = MeanAt(picture, {-1.7f, 0, -2.1f}), shade = MeanAt(picture, {1.7f, 0, -2.1f});
        EXPECT_LT(shade.G, lit.G * 0.88f) << tier;
    }
    Save("tiers", sheet);
}

// This includes mirror-like materials, which reflect their surroundings.
TEST_P(LobbyPictures, EveryMaterialStandsOutFromTheGround) {
    // Four kinds go on each sheet, so two sheets hold at most eight.
    Picture sheets[2];
    for (int kind = 0; kind < NorbleStyle::KindCount; ++kind) {
        const std::string& name = SkinCatalog::Styles()[static_cast<std::size_t>(kind)].Id;
        stage->Preview(name, "pink", 1, false);
        // A new preview makes the hero jump, so 150 frames pass before the picture is taken.
        Run(2.5f);
        const Picture picture = Add(sheets[kind / 4]);
        const Color ground = MeanAt(picture, {-1.7f, 0, -3.8f}), body = MeanAt(picture, {-0.8f, 0.35f, -4});
        // The differences of the three channels are added, so 90 is out of a possible 765.
        EXPECT_GT(std::abs(ground.R - body.R) + std::abs(ground.G - body.G) + std::abs(ground.B - body.B), 90) << name;
    }
    Save("kinds", sheets[0]);
    Save("more_kinds", sheets[1]);
}

// The larger size is only for a check by eye.
const std::vector<Int2> Sizes =
    std::getenv("QUORBEL_PICTURES") ? std::vector{Int2(1280, 590), Int2(1600, 900)} : std::vector{Int2(1280, 590)};
// Names such as 1280x590 suit GoogleTest, which accepts only letters, digits and underscores
// there.
INSTANTIATE_TEST_SUITE_P(Sizes, LobbyPictures, testing::ValuesIn(Sizes),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });
