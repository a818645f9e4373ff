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
    Picture Look(std::string_view name) {
        Picture picture = Draw();
        if (const char* wanted = std::getenv("QUORBEL_PICTURES"))
            ImageFile::Save(fmt::format("{}/{}_{}.png", wanted, name, picture.Height), picture).Detach();
        return picture;
    }

    TemporaryFolder folder;
    NorbleWorld world;
    LobbyStage* stage = nullptr;
};
} // namespace

TEST_P(LobbyPictures, Shots) {
    Look("home");
    for (const auto& [name, shot] : {std::pair("wardrobe", LobbyShot::Wardrobe),
                                     {"page", LobbyShot::Page},
                                     {"matchmaking", LobbyShot::Matchmaking}}) {
        stage->SetShot(shot, true);
        Look(name);
    }
}

TEST_P(LobbyPictures, Tiers) {
    for (const char* tier : {"low", "medium", "high"}) {
        Performance::SetSetting(tier);
        Run(0.1f);
        Look(fmt::format("tier_{}", tier));
    }
}

TEST_P(LobbyPictures, Kinds) {
    for (const StyleDef& style : SkinCatalog::Styles()) {
        stage->Preview(style.Id, "pink", 1, false);
        Run(2.5f);
        Look(fmt::format("kind_{}", style.Id));
    }
}

INSTANTIATE_TEST_SUITE_P(Sizes, LobbyPictures, testing::Values(Int2(1600, 900), Int2(1280, 590)),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });
