/*
 * Plays effects against a small bank and checks which sources run afterwards, and with what
 * volume, pan and pitch. The fixture ships the bank before it calls Begin() and then runs one
 * frame, so the tests start with the bank in place. Frame() moves time on, and the limits per
 * frame and per effect depend on it. Playing() and Source() show the outcome.
 */
#include "engine/base/HeapCounter.h"
#include "engine/render/Camera.h"
#include "game/player/GameSettings.h"
#include "game/scene/sound/Sfx.h"
#include "tests/game/scene/SoundStage.h"

#include <set>

namespace {
struct SfxTest : SoundStage {
    SfxTest() {
        ShipBank(R"({"Sfx": [
            {"Name": "UiTap", "Clips": ["Tap"], "Ui": true},
            {"Name": "Bump", "Clips": ["Bump1", "Bump2", "Bump3"]},
            {"Name": "Splash", "Clips": ["Bump1"], "Volume": 1.5},
            {"Name": "Coin", "Clips": ["Bump1"]}, {"Name": "Gem", "Clips": ["Bump1"]},
            {"Name": "Xp", "Clips": ["Bump1"]}, {"Name": "Dash", "Clips": ["Bump1"]},
            {"Name": "Jump", "Clips": ["Bump1"]}, {"Name": "Land", "Clips": ["Bump1"]},
            {"Name": "Pop", "Clips": ["Bump1"]}]})",
                 {"Sounds/Tap", "Sounds/Bump1", "Sounds/Bump2", "Sounds/Bump3"});
        Begin();
        Frame();
    }
};

TEST_F(SfxTest, AtMostSixStartInAFrame) {
    const std::initializer_list<SfxId> ten{SfxId::UiTap, SfxId::Bump, SfxId::Splash, SfxId::Coin, SfxId::Gem,
                                           SfxId::Xp,    SfxId::Dash, SfxId::Jump,   SfxId::Land, SfxId::Pop};
    for (const SfxId id : ten) Sfx::Play(id);
    EXPECT_EQ(Playing().size(), 6u);
    Frame();
    for (const SfxId id : ten) Sfx::Play(id); // the first six have just been played, so only the other four are allowed
    EXPECT_EQ(Playing().size(), 10u);
}

TEST_F(SfxTest, ARepeatIsDroppedForAShortTime) {
    Sfx::Play(SfxId::Coin);
    Frame(0.03f);
    Sfx::Play(SfxId::Coin);
    EXPECT_EQ(Playing().size(), 1u);
    // Now 0.05 seconds have passed since the first Coin. The dropped attempt did not restart the
    // wait, or only 0.02 would count.
    Frame(0.02f);
    Sfx::Play(SfxId::Coin);
    EXPECT_EQ(Playing().size(), 2u);
}

TEST_F(SfxTest, NeverPlayTheSameVariantTwiceInARow) {
    std::set<std::string> heard;
    std::string last;
    for (int time = 0; time < 60; ++time) {
        Sfx::Play(SfxId::Bump);
        ASSERT_EQ(Playing().size(), 1u);
        const std::string clip = Playing().front()->Clip()->Name();
        EXPECT_NE(clip, last);
        heard.insert(last = clip);
        // Long enough for the clip to end, so that the next round again finds exactly one sound.
        Frame(1.1f);
    }
    EXPECT_EQ(heard.size(), 3u);
}

TEST_F(SfxTest, ReplaceTheOldestSoundWhenAllVoicesAreBusy) {
    const SfxId ids[] = {SfxId::Coin, SfxId::Gem, SfxId::Xp, SfxId::Dash, SfxId::Jump};
    for (int time = 0; time < 20; ++time) {
        // Five ids in four rounds make 20 sounds. A new frame before each round keeps the starts
        // per frame below six and lets the repeat time of the same id pass.
        if (time % 5 == 0) Frame(0.05f);
        Sfx::Play(ids[time % 5]);
    }
    Frame(0.05f);
    ASSERT_EQ(Playing().size(), 20u);
    Sfx::Play(SfxId::UiTap);
    EXPECT_EQ(Playing().size(), 20u);
    // Coin of the first round started first, in Voice0, so its voice is taken over.
    EXPECT_EQ(Source("Voice0").Clip()->Name(), "Tap");
}

TEST_F(SfxTest, HaveTheVolumeOfTheirBankEntryAndCaller) {
    Sfx::Play(SfxId::Splash);
    Sfx::Play(SfxId::UiTap, 0.5f, 1.2f);
    Sfx::Play(SfxId::Coin, 0.001f); // too quiet to hear, so it is not played
    Sfx::Play(SfxId::None);
    Sfx::Play(SfxId::Podium); // the bank has no such sound
    const std::vector<AudioSource*> playing = Playing();
    ASSERT_EQ(playing.size(), 2u);
    // Splash has 1.5 in the bank and still ends at 0.9, the volume that a plain entry such as Coin
    // gets in the next test. UiTap asks for half of it, 0.45.
    EXPECT_FLOAT_EQ(playing[0]->Volume, 0.9f);
    EXPECT_EQ(playing[0]->Group, AudioGroup::Sfx);
    EXPECT_FLOAT_EQ(playing[1]->Volume, 0.45f);
    EXPECT_FLOAT_EQ(playing[1]->Pitch, 1.2f);
    GameSettings::SetSoundEffects(false);
    Sfx::Play(SfxId::Gem);
    EXPECT_EQ(Playing().size(), 2u);
}

TEST_F(SfxTest, ArePannedByTheirPlaceOnTheScreen) {
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
    struct Case {
        Vec2 Viewport;
        float Depth, Pan, Volume;
    };
    // The pan grows to 0.7 from the middle to the edge and stops at 0.75. Up to 0.2 outside the
    // screen the volume stays at 0.9; at 0.3 outside or behind the camera it is 0.45 of that,
    // 0.405.
    for (const auto& [viewport, depth, pan, volume] : {
             Case{{0.5f, 0.5f}, 10, 0, 0.9f},
             Case{{1, 0.5f}, 10, 0.7f, 0.9f},
             Case{{-0.2f, 1.2f}, 10, -0.75f, 0.9f},
             Case{{-0.3f, 0.5f}, 10, -0.75f, 0.405f},
             Case{{0.5f, 1.3f}, 10, 0, 0.405f},
             Case{{0.5f, 0.5f}, -10, 0, 0.405f},
         }) {
        Frame(1.1f);
        Sfx::PlayAt(SfxId::Coin, camera.ViewportRay(viewport).At(depth));
        ASSERT_EQ(Playing().size(), 1u);
        EXPECT_NEAR(Playing().front()->Pan, pan, 1e-3f) << viewport.x << " " << viewport.y << " " << depth;
        EXPECT_NEAR(Playing().front()->Volume, volume, 1e-3f) << viewport.x << " " << viewport.y << " " << depth;
    }
}

TEST_F(SfxTest, TakeNoMemoryWhenTheyStart) {
    const std::int64_t before = HeapCounter::Total();
    Sfx::Play(SfxId::Bump);
    Sfx::Play(SfxId::Coin);
    // Read before Playing(), which builds a vector and would itself take memory.
    EXPECT_EQ(HeapCounter::Total() - before, 0);
    EXPECT_EQ(Playing().size(), 2u);
}
} // namespace
