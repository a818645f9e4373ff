/*
 * Chooses one of three quality tiers and passes its values to the renderer. Init() rates the
 * device, then Refresh() combines the stored setting, the detected tier and the battery saver, and
 * Apply() hands the outcome to the renderer and the scene before it raises Changed. The setters
 * save and go through Refresh(), while StepDown() lowers the tier itself and calls Apply(). Until
 * Init() has run, the tier is High.
 */
#include "game/diagnostics/Performance.h"

#include "engine/app/Application.h"
#include "engine/app/Device.h"
#include "engine/app/Display.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/SceneObject.h"
#include "engine/store/SettingsStore.h"
#include "game/devtools/CaptureTours.h"
#include "game/diagnostics/PerformanceMonitor.h"
#include "game/scene/SceneEnvironment.h"
#include "game/ui/text/Loc.h"

#include <array>
#include <fmt/format.h>

Event<> Performance::Changed;

namespace {
// Key is the text stored as the player's setting and also part of the id of the translated name.
// If a key changes, stored settings no longer match it and fall back to the detected tier.
struct TierValues {
    std::string_view Name, Key;
    float RenderScale;
    int Msaa;
    bool PostProcessing, Shadows, SoftShadows;
    int ShadowResolution;
    float ParticleBudget;
    bool AmbientParticles, HalfRateSoftBody;
};
// The rows must stand in the order of QualityTier: Of() uses the tier as an index, and Refresh()
// turns an index back into a tier.
constexpr std::array<TierValues, 3> Tiers{{{"Low", "low", 0.75f, 1, false, false, false, 1024, 0.45f, false, true},
                                           {"Medium", "medium", 1, 2, true, true, false, 1024, 0.75f, true, false},
                                           {"High", "high", 1, 4, true, true, true, 2048, 1, true, false}}};
constexpr float MediumScaleOnPhones = 0.85f;
constexpr float ShadowDistance = 45; // how far from the camera shadows are drawn, in world units
constexpr std::string_view Auto = "auto";

// Tier is in force now, Detected is what the automatic setting uses. Applied lets the first
// Refresh() through even if the result equals the initial values.
struct State {
    QualityTier Tier = QualityTier::High, Detected = QualityTier::High;
    bool BatterySaver = false, Applied = false;
    Ref<PerformanceMonitor> Monitor;
} state;
const Statics::Entry reset{&Performance::ResetStatics};

const TierValues& Of(QualityTier tier) { return Tiers[static_cast<std::size_t>(tier)]; }
const TierValues& Now() { return Of(state.Tier); }

bool ProcessorDraws() { return Device::Facts().Graphics.IsProcessor; }

// Returns how many of the thresholds the value reaches, as a rating of the device.
int Score(int figure, std::initializer_list<int> steps) {
    // For example, 4000 reaches two of the steps 2800, 3800 and 6000, so it scores 2.
    return static_cast<int>(std::count_if(steps.begin(), steps.end(), [figure](int step) { return figure >= step; }));
}

QualityTier Detect() {
    // Software rendering gets the lowest tier whatever the device, except in capture runs, which
    // are rated as usual.
    if (ProcessorDraws() && !CaptureTours::IsCaptureRun()) return QualityTier::Low;
    const DeviceFacts& device = Device::Facts();
    if (!device.IsMobile) return QualityTier::High;
    const GraphicsFacts& graphics = device.Graphics;
    // A phone with 4000 MB of memory (2), 8 processors (2), 1500 MB of graphics memory (0), Vulkan
    // (1) and compute shaders (1) scores 6, which is High. With a screen of 1440×3200, or
    // 4,608,000 pixels, it loses a point and gets Medium.
    const int score = Score(device.MemoryMegabytes, {2800, 3800, 6000}) + Score(device.Processors, {6, 8})
                      + Score(graphics.MemoryMegabytes, {2000}) + (graphics.Api == "Vulkan" || graphics.Api == "Metal")
                      + graphics.HasComputeShaders - Score(Display::Width() * Display::Height(), {2'640'001});
    return score >= 6 ? QualityTier::High : score >= 3 ? QualityTier::Medium : QualityTier::Low;
}
} // namespace

QualityTier Performance::Tier() { return state.Tier; }
QualityTier Performance::Detected() { return state.Detected; }
std::string Performance::Setting() { return SettingsStore::Text(QualityKey, Auto); }
bool Performance::IsAuto() { return Setting() == Auto; }
bool Performance::BatterySaver() { return SettingsStore::Int(BatteryKey) != 0; }

void Performance::SetSetting(std::string_view value) {
    if (value == Setting()) return;
    SettingsStore::SetText(QualityKey, value);
    SettingsStore::Save();
    Refresh();
}

void Performance::SetBatterySaver(bool on) {
    if (on == BatterySaver()) return;
    SettingsStore::SetInt(BatteryKey, on ? 1 : 0);
    SettingsStore::Save();
    Refresh();
}

float Performance::RenderScale() {
    return state.Tier == QualityTier::Medium && Device::Facts().IsMobile ? MediumScaleOnPhones : Now().RenderScale;
}
int Performance::Msaa() { return Now().Msaa; }
bool Performance::PostProcessing() { return Now().PostProcessing; }
bool Performance::Shadows() { return Now().Shadows; }
bool Performance::SoftShadows() { return Now().SoftShadows; }
float Performance::ParticleBudget() { return Now().ParticleBudget; }
bool Performance::AmbientParticles() { return Now().AmbientParticles; }
bool Performance::HalfRateSoftBody() { return Now().HalfRateSoftBody; }
int Performance::TargetFrameRate() { return state.BatterySaver ? 30 : 60; }

void Performance::Init(SceneObject& parent) {
    // Must come before Refresh(), which falls back to the detected tier.
    state.Detected = Detect();
    if (const auto wanted = CommandLine::Value("-quality"); wanted && !wanted->empty())
        SettingsStore::SetText(QualityKey, Unicode::ToLower(*wanted));
    Refresh();
    if (!state.Monitor) state.Monitor = SceneObject::Create("PerformanceMonitor", &parent).Add<PerformanceMonitor>();
    const DeviceFacts& device = Device::Facts();
    Log::Info(fmt::format("[Quorbel] Performans: algılanan {}, ayar {} → {}{} | {}, {} MB RAM, {} çekirdek, {}×{}",
                          Of(state.Detected).Name, Setting(), Now().Name, state.BatterySaver ? " (pil tasarrufu)" : "",
                          device.Graphics.Name, device.MemoryMegabytes, device.Processors, Display::Width(),
                          Display::Height()));
}

void Performance::Refresh() {
    const std::string setting = Setting();
    // "auto" is not the key of a tier, so nothing is found and the detected tier is used. The same
    // happens with an unknown text.
    const auto chosen =
        std::find_if(Tiers.begin(), Tiers.end(), [&](const TierValues& tier) { return tier.Key == setting; });
    QualityTier tier = chosen != Tiers.end() ? static_cast<QualityTier>(chosen - Tiers.begin()) : state.Detected;
    const bool saves = BatterySaver();
    // The battery saver turns High into Medium and leaves Low as it is. A tier that the player has
    // chosen is not lowered, but the frame rate still drops to 30.
    if (saves && IsAuto()) tier = std::min(tier, QualityTier::Medium);
    // The battery saver is compared as well, because it changes the frame rate even if the tier
    // stays the same.
    if (state.Applied && tier == state.Tier && saves == state.BatterySaver) return;
    state.Tier = tier;
    state.BatterySaver = saves;
    Apply();
}

void Performance::Apply() {
    state.Applied = true;
    Application::SetFrameRate(static_cast<float>(TargetFrameRate()));
    RenderQuality& quality = RenderQuality::Current();
    quality.VerticalSync = !Device::Facts().IsMobile;
    quality.Scale = RenderScale();
    // With software rendering, multisampling and a copy of the picture cost too much for what they add.
    quality.Samples = ProcessorDraws() ? 1 : Msaa();
    // Software rendering takes one sample per pixel, so this stands in for multisampling in the
    // tiers that have it, Medium and High.
    quality.SmoothsEdges = ProcessorDraws() && Msaa() > 1;
    quality.CopiesPicture = !ProcessorDraws() || state.Tier != QualityTier::Low;
    quality.PostProcessing = PostProcessing();
    // Soft shadows are tested first, because a tier that has them has Shadows set, too.
    quality.Shadows = SoftShadows() ? ShadowKind::Soft : Shadows() ? ShadowKind::Hard : ShadowKind::None;
    quality.ShadowDistance = Shadows() ? ShadowDistance : 0;
    quality.ShadowSize = Now().ShadowResolution;
    if (SceneEnvironment* environment = SceneEnvironment::Instance()) environment->ApplyQuality();
    // Raised last, so that listeners find the new values in place.
    Changed();
}

void Performance::StepDown(float framesPerSecond) {
    // Only the automatic setting is adjusted; a tier that the player has chosen stays.
    if (!IsAuto() || state.Tier == QualityTier::Low || CaptureTours::IsCaptureRun()) return;
    // Lower the detected tier, too, or the next Refresh() would go back to the higher one.
    state.Detected = static_cast<QualityTier>(static_cast<int>(state.Tier) - 1);
    // Log before state.Tier changes, because Now() still has to name the old tier.
    Log::Info(fmt::format("[Quorbel] Performans: {:.0f} FPS ölçüldü, kalite {} → {}", framesPerSecond, Now().Name,
                          Of(state.Detected).Name));
    state.Tier = state.Detected;
    // Not Refresh(): it would find the tier already set and return without applying it.
    Apply();
}

std::string Performance::Describe() {
    const std::string key = fmt::format("settings.quality.{}", Now().Key);
    const std::string shadows =
        Shadows() ? Loc::Format("settings.shadow", {Now().ShadowResolution}) : Loc::Get("settings.shadow_off");
    return fmt::format("{} · {}% · MSAA {}x · {} · {} FPS", Loc::Has(key) ? Loc::Get(key) : Now().Name,
                       RoundToInt(RenderScale() * 100), Msaa(), shadows, TargetFrameRate());
}

void Performance::ResetStatics() {
    // This also clears Applied and Monitor, so the next Init() applies the quality again and
    // creates a new monitor.
    state = {};
    Changed.Clear();
}
