#include "game/scene/ScreenOverlay.h"

#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Random.h"
#include "engine/ui/Canvas.h"
#include "game/diagnostics/Performance.h"
#include "game/look/Shapes.h"
#include "game/scene/SceneEnvironment.h"
#include "game/ui/Ui.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr Color Danger{1, 0.2f, 0.25f};
constexpr float Visible = 0.002f; // effects with a lower alpha are not drawn
constexpr float FrameRateSeconds = 0.5f;
Ref<ScreenOverlay> instance;

// White streaks that start some way from the centre and get brighter toward the corners.
std::unique_ptr<Sprite> PaintSpeedLines() {
    constexpr int Size = 512, Rays = 56;
    // Distance from the picture's centre to a side; streaks are brightest from about 1 on.
    constexpr float Reach = 1.41f;
    struct Ray {
        float Start, Width, Strength;
    };
    std::array<Ray, Rays> rays;
    SeededRandom random(911);
    const auto next = [&random] { return static_cast<float>(random.NextDouble()); };
    for (Ray& ray : rays) {
        ray.Start = 0.42f + 0.3f * next();
        ray.Width = 0.25f + 0.5f * next();
        ray.Strength = 0.5f + 0.5f * next();
    }
    auto texture = std::make_unique<Texture>("SpeedLines", Size, Size);
    Color32* pixel = texture->Pixels().data();
    for (int y = 0; y < Size; ++y) {
        for (int x = 0; x < Size; ++x) {
            const Vec2 place = ((Vec2(x, y) + 0.5f) * (2.0f / Size) - 1.0f) * Reach;
            const float turn = Shapes::Repeat(Shapes::Angle(place) / Tau + 1, 1) * Rays, whole = std::floor(turn);
            const Ray& ray = rays[static_cast<std::size_t>(whole) % Rays];
            const float outward = Clamp01((Shapes::Length(place) - ray.Start) / (1.05f - ray.Start));
            const float across = Clamp01(1 - std::abs(turn - whole - 0.5f) * 2 / ray.Width);
            *pixel++ = Color32(Color::White.WithAlpha(outward * outward * across * ray.Strength));
        }
    }
    return std::make_unique<Sprite>("SpeedLines", std::move(texture));
}

Image& AddLayer(RectTransform& canvas, const char* name, Sprite* art) {
    Image& image = UiCoverScreen::Backdrop(name, canvas, art, Color::Clear);
    image.SetEnabled(false);
    return image;
}

void ShowAt(Image& image, Color color, float alpha) {
    image.SetEnabled(alpha > Visible);
    if (alpha > Visible) image.SetTint(color.WithAlpha(alpha));
}
} // namespace

void ScreenFx::Init(SceneObject& parent) {
    if (instance) return;
    Canvas& canvas = UiRoot::CreateCanvas("ScreenFxCanvas", &parent, ScreenOverlay::SortingOrder);
    canvas.SetCatchesPointers(false);
    instance = canvas.Object().Add<ScreenOverlay>();
    Attach(instance.Get());
}

ScreenOverlay::ScreenOverlay() : speedArt(PaintSpeedLines()) {
    RectTransform& canvas = *Object().Get<RectTransform>();
    speedImage = Ui::CreateImage("SpeedLines", canvas, speedArt.get(), Color::Clear, {});
    speedImage->SetEnabled(false);
    edgeImage = AddLayer(canvas, "Edge", UiArt::Vignette());
    flashImage = AddLayer(canvas, "Flash", nullptr);
    if (CommandLine::Has("-fps"))
        frameRate = Ui::CreateLabel("Fps", canvas, {}, {UiTheme::BodyOnDark(), 26, {TextAlign::Right, TextAnchor::Top}},
                                    Ui::At(Ui::TopRight, {-16, -8}, {360, 34}));
}
ScreenOverlay::~ScreenOverlay() = default;

void ScreenOverlay::Destroyed() { ScreenFx::Attach(nullptr); }

void ScreenOverlay::Effect::Raise(float to, float lasts, float shortest) {
    Level = std::max(Level, Clamp01(to));
    Decay = 1 / std::max(lasts, shortest);
}
void ScreenOverlay::Effect::Fade(float dt) { Level = std::max(0.0f, Level - dt * Decay); }

void ScreenOverlay::Flash(Color color, float alpha, float lasts) {
    if (!Performance::ScreenEffects()) return;
    flashColor = color;
    flash.Raise(alpha, lasts, 0.02f);
}

void ScreenOverlay::Pulse(Color color, float alpha, float lasts) {
    if (!Performance::ScreenEffects()) return;
    edgeColor = color;
    edge.Raise(alpha, lasts, 0.05f);
}

void ScreenOverlay::SpeedLines(float strength, float lasts) {
    if (Performance::ScreenEffects()) speed.Raise(strength, lasts, 0.05f);
}

void ScreenOverlay::SetDanger(float level) { dangerTarget = Clamp01(level); }

void ScreenOverlay::Punch(float strength) {
    if (Performance::PostProcessing()) punch = std::max(punch, Clamp01(strength));
}

void ScreenOverlay::ClearAll() {
    flash.Level = edge.Level = speed.Level = danger = dangerTarget = punch = 0;
    if (SceneEnvironment* environment = SceneEnvironment::Instance()) environment->SetPunch(0);
}

void ScreenOverlay::Update() {
    const float dt = UiFx::FrameTime(0.1f);
    flash.Fade(dt);
    ShowAt(*flashImage, flashColor, flash.Level * flash.Level * 0.9f);
    ShowEdge(dt);
    speed.Fade(dt);
    ShowSpeedLines();
    if (punch > 0) {
        punch = std::max(0.0f, punch - 3.5f * dt);
        if (SceneEnvironment* environment = SceneEnvironment::Instance()) environment->SetPunch(punch);
    }
    if (frameRate) ShowFrameRate();
}

// The picture's edge pulses slowly in red while the player is in danger. A short pulse in another colour replaces the
// red while it is stronger.
void ScreenOverlay::ShowEdge(float dt) {
    danger = MoveToward(danger, dangerTarget, 2.5f * dt);
    const auto beat = static_cast<float>(std::sin(7 * Clock::UnscaledTime()));
    const float red = danger > 0.001f ? danger * (0.55f + 0.25f * beat) : 0;
    edge.Fade(dt);
    const float pulse = 0.85f * edge.Level;
    if (!edgeLook && std::max(red, pulse) > Visible) {
        Shader* shader = Shader::Load("Quorbel/UiEdge");
        edgeLook = std::make_unique<Material>("Quorbel_UiEdge", shader);
        if (shader && shader->IsSupported()) edgeImage->SetLook(*edgeLook);
    }
    ShowAt(*edgeImage, red > pulse ? Danger : edgeColor, std::max(red, pulse));
}

void ScreenOverlay::ShowSpeedLines() {
    speedImage->SetEnabled(speed.Level > Visible);
    if (!speedImage->IsEnabled()) return;
    speedImage->SetTint(Color::White.WithAlpha(0.8f * speed.Level));
    RectTransform& square = speedImage->Rect();
    // The speed lines reach the picture's corners at any rotation.
    square.SetSize(Vec2(glm::length(square.ParentRect()->Size())));
    square.SetScale(1 + 0.25f * (1 - speed.Level)); // speed lines spread while they fade
    square.SetRotation(static_cast<float>(std::fmod(40 * Clock::UnscaledTime(), 360)));
}

void ScreenOverlay::ShowFrameRate() {
    constexpr const char* Tiers[] = {"Low", "Medium", "High"};
    ++frames;
    seconds += Clock::UnscaledDelta();
    if (seconds < FrameRateSeconds) return;
    frameRate->SetText(fmt::format(
        "{:.0f} FPS · {}{} · {}%", static_cast<float>(frames) / seconds, Tiers[static_cast<int>(Performance::Tier())],
        Performance::BatterySaver() ? " · pil" : "", RoundToInt(Performance::RenderScale() * 100)));
    frames = 0;
    seconds = 0;
}
