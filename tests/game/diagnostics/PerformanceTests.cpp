#include "engine/app/Device.h"
#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Scene.h"
#include "game/diagnostics/Performance.h"
#include "game/ui/text/Loc.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

namespace {
using enum QualityTier;

struct Quality : testing::Test {
    GameFolder folder{"key,en\n@name,English\nsettings.quality.medium,Medium\nsettings.shadow,Shadows {0}\n"};

    // Detects the quality again, as at the start of the program.
    static void Start(DeviceFacts device, std::vector<std::string> options = {}) {
        Scene::Clear();
        Performance::ResetStatics();
        Device::SetFacts(std::move(device));
        CommandLine::Set(std::move(options));
        Performance::Init(SceneObject::Create("Quorbel"));
    }
    static void Play(float seconds, float framesPerSecond) {
        for (float passed = 0; passed < seconds; passed += 1 / framesPerSecond) {
            Clock::Advance(1 / framesPerSecond);
            Scene::Step();
        }
    }
};

DeviceFacts Phone(int memory, int processors, GraphicsFacts graphics = {}) {
    return {.IsMobile = true, .MemoryMegabytes = memory, .Processors = processors, .Graphics = std::move(graphics)};
}

TEST_F(Quality, FitsTheDevice) {
    const GraphicsFacts strong{.Api = "Vulkan", .MemoryMegabytes = 2000, .HasComputeShaders = true};
    struct {
        DeviceFacts Device;
        Int2 Screen;
        QualityTier Tier;
    } const devices[] = {
        {{.MemoryMegabytes = 500}, {1600, 900}, High}, // a desktop computer
        {Phone(6000, 8, {.Api = "Vulkan"}), {2200, 1200}, High},
        {Phone(6000, 8, {.Api = "Vulkan"}), {2201, 1200}, Medium}, // one pixel too many
        {Phone(5999, 8, {.Api = "Vulkan"}), {2200, 1200}, Medium},
        {Phone(2800, 7, {.HasComputeShaders = true}), {1280, 720}, Medium},
        {Phone(2800, 6), {1280, 720}, Low},
        {Phone(2799, 5, strong), {1280, 720}, Medium},
    };
    for (const auto& [device, screen, tier] : devices) {
        Display::SetSize(screen.x, screen.y);
        Start(device);
        EXPECT_EQ(Performance::Tier(), tier) << device.MemoryMegabytes << " MB, " << screen.x << " wide";
    }
}

TEST_F(Quality, FollowsThePlayersSettings) {
    int changes = 0;
    Start(Phone(6000, 8, {.Api = "Vulkan"}));
    Performance::Changed.Add([&] { ++changes; });
    Performance::SetBatterySaver(true);
    EXPECT_EQ(Performance::Describe(), "Medium · 85% · MSAA 2x · Shadows 1024 · 30 FPS");
    EXPECT_EQ(RenderQuality::Current().Samples, 2);
    Performance::SetSetting("high");
    EXPECT_EQ(Performance::Tier(), High) << "a wish counts more than the battery";
    EXPECT_EQ(Performance::TargetFrameRate(), 30);
    EXPECT_EQ(changes, 2);
    Performance::SetSetting("high");
    EXPECT_EQ(changes, 2);

    Start({.Graphics = {.IsProcessor = true}});
    EXPECT_EQ(RenderQuality::Current().Samples, 1) << "they would double the time of a frame";
    EXPECT_TRUE(RenderQuality::Current().SmoothsEdges);
    EXPECT_TRUE(RenderQuality::Current().CopiesPicture);
    Performance::SetSetting("low");
    EXPECT_FALSE(RenderQuality::Current().CopiesPicture);

    Start({}, {"quorbel", "-quality", "LOW"});
    EXPECT_EQ(Performance::Tier(), Low);
    EXPECT_EQ(RenderQuality::Current().Shadows, ShadowKind::None);
    EXPECT_TRUE(Performance::HalfRateSoftBody());
}

TEST_F(Quality, IsLowWithoutAGraphicsCardExceptForCaptures) {
    const DeviceFacts device{.Graphics = {.IsProcessor = true}};
    Start(device);
    EXPECT_EQ(Performance::Tier(), Low);
    EXPECT_EQ(Performance::Detected(), Low) << "the settings name it as suitable";
    Performance::SetSetting("medium");
    EXPECT_EQ(Performance::Tier(), Medium) << "it was asked for";
    Performance::SetSetting("auto");
    EXPECT_EQ(Performance::Tier(), Low);

    Start(device, {"quorbel", "-norbleshot", "match.png"});
    EXPECT_EQ(Performance::Tier(), High);
    Play(30, 10);
    EXPECT_EQ(Performance::Tier(), High) << "the last picture is as good as the first one";
}

TEST_F(Quality, GoesDownWhenTheDeviceCannotKeepUp) {
    Start({});
    Play(6, 20); // the first seconds are not measured
    Play(4, 40);
    Play(4, 60);
    Play(4, 40);
    EXPECT_EQ(Performance::Tier(), High) << "two slow stretches, but not in a row";
    Play(4.1f, 40);
    EXPECT_EQ(Performance::Tier(), Medium);
    Play(30, 20);
    EXPECT_EQ(Performance::Tier(), Low);
    Performance::SetBatterySaver(true);
    Performance::SetBatterySaver(false);
    EXPECT_EQ(Performance::Tier(), Low) << "it stays so until the next start";

    Start({}, {"quorbel", "-quality", "high"});
    Play(60, 20);
    EXPECT_EQ(Performance::Tier(), High) << "it was asked for";
}
} // namespace
