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
#include "game/player/SkinCatalog.h"
#include "game/scene/FxKit.h"
#include "game/scene/GameCamera.h"
#include "game/scene/SceneEnvironment.h"
#include "tests/support/Screen.h"
#include "tests/support/TemporaryFolder.h"

#include <cstdlib>
#include <fmt/format.h>

// The island behind the menu as one sees it. For eyes: QUORBEL_PICTURES names a folder.
namespace {
struct LobbyPictures : ScreenTest, testing::WithParamInterface<Int2> {
    LobbyPictures() : ScreenTest(GetParam().x, GetParam().y) {
        if (!renderer) return;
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
        ImageFile::FinishSaving();
        Scene::Clear();
    }

    void Frame() {
        constexpr float Time = 1 / 60.0f;
        Clock::Advance(Time);
        stage->Tick(Time);
        Scene::Step();
        Scene::EndFrame();
    }
    void Run(float seconds) {
        for (int frames = RoundToInt(seconds * 60); frames > 0; --frames) Frame();
    }
    void Save(std::string_view name, const Picture& picture) {
        if (const char* wanted = std::getenv("QUORBEL_PICTURES"))
            ImageFile::Save(fmt::format("{}/{}_{}.png", wanted, name, GetParam().y), picture).Detach();
    }
    // The hero and what lies around it, beside those shown before.
    void Add(Picture& sheet) {
        const Picture picture = Draw();
        const int width = picture.Height * 5 / 8, height = picture.Height / 2;
        const int left = (picture.Width - width) * 11 / 20, bottom = picture.Height / 4;
        const int across = sheet.Width;
        Picture wider{across + width, height, {}};
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < across; ++x) wider.Pixels.push_back(sheet.At(x, y));
            for (int x = 0; x < width; ++x) wider.Pixels.push_back(picture.At(left + x, bottom + y));
        }
        sheet = std::move(wider);
    }

    TemporaryFolder folder;
    NorbleWorld world;
    LobbyStage* stage = nullptr;
};
} // namespace

TEST_P(LobbyPictures, Shots) {
    Save("home", Draw());
    for (const auto& [name, shot] : {std::pair("wardrobe", LobbyShot::Wardrobe),
                                     {"page", LobbyShot::Page},
                                     {"matchmaking", LobbyShot::Matchmaking}}) {
        stage->SetShot(shot, true);
        Save(name, Draw());
    }
}

TEST_P(LobbyPictures, Tiers) {
    Picture sheet;
    for (const char* tier : {"low", "medium", "high"}) {
        Performance::SetSetting(tier);
        Run(0.1f);
        Add(sheet);
    }
    Save("tiers", sheet);
}

TEST_P(LobbyPictures, Kinds) {
    Picture sheets[2];
    for (int kind = 0; kind < NorbleStyle::KindCount; ++kind) {
        stage->Preview(SkinCatalog::Styles()[static_cast<std::size_t>(kind)].Id, "pink", 1, false);
        Run(2.5f);
        Add(sheets[kind / 4]);
    }
    Save("kinds", sheets[0]);
    Save("more_kinds", sheets[1]);
}

INSTANTIATE_TEST_SUITE_P(Sizes, LobbyPictures, testing::Values(Int2(1600, 900), Int2(1280, 590)),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });
