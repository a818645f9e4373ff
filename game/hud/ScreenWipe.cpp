#include "game/hud/ScreenWipe.h"

#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/player/PlayerLook.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/art/BootMascot.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float LongestStep = 0.05f; // longest step in seconds, so that a slow frame does not skip part of the wipe
constexpr float CoveredTime = 0.45f, LeastHold = 0.15f;
constexpr float MascotSize = 210, IdleHop = 900, FirstHop = 1000;
constexpr float SmallestHole = 0.002f;
// The mascot sits on the first wave of the backdrop, and the hole opens from the mascot's middle.
constexpr Vec2 MascotPlace{0, -165}, OpeningCenter{0.5f, 0.4f};

const PropertyId Aspect("_Aspect"), Phase("_Phase"), HoleCenter("_HoleCenter"), HoleRadius("_HoleRadius");

Ref<ScreenWipe> instance;
const Statics::Entry reset{&ScreenWipe::ResetStatics};

float Step() { return std::min(Clock::UnscaledDelta(), LongestStep); }
float SmoothStep(float share) { return share * share * (3 - 2 * share); }

void Try(const std::function<void()>& action) {
    try {
        if (action) action();
    } catch (...) {
        Log::Exception("[Quorbel] Perde arkası:");
    }
}
} // namespace

void ScreenWipe::Play(SceneObject& parent, std::function<void()> work, std::function<void()> done,
                      std::optional<Vec2> focusPixel) {
    if (!Renderer::Current()) {
        Try(work);
        Try(done);
        return;
    }
    if (!instance) instance = UiRoot::CreateCanvas("WipeCanvas", &parent, UiRoot::WipeOrder).Object().Add<ScreenWipe>();
    ScreenWipe& wipe = *instance;
    if (wipe.done) wipe.work.push_back(std::move(wipe.done));
    wipe.work.push_back(std::move(work));
    wipe.done = std::move(done);
    if (wipe.running) return;
    const Vec2 screen(Display::Width(), Display::Height());
    wipe.center = focusPixel && screen.x > 0 && screen.y > 0 ? *focusPixel / screen : Vec2(0.5f);
    wipe.Run().Detach();
}

bool ScreenWipe::Running() { return instance && instance->running; }
void ScreenWipe::ResetStatics() { instance = nullptr; }

ScreenWipe::ScreenWipe() : look(BootArt::CreateBackdropMaterial()) {
    RectTransform& root = *Object().Get<RectTransform>();
    backdrop = UiCoverScreen::Backdrop("Backdrop", root, look ? nullptr : BootArt::GradientFallback(), Color::White);
    backdrop->SetCatchesPointers(true);
    if (look) backdrop->SetLook(*look);
    mascot = BootMascot::Create("Hopper", root, PlayerLook::Portrait(), PlayerLook::Accent(), MascotSize, MascotPlace);
    mascot->IdleHops = true;
    mascot->IdleHopStrength = IdleHop;
    Object().SetActive(false);
}
ScreenWipe::~ScreenWipe() = default;

Task<> ScreenWipe::Run() {
    running = true;
    Object().SetActive(true);
    DressMascot();
    radius = LargestRadius();
    while (!work.empty()) { // more work may be added while the hole opens
        Sfx::Play(SfxId::Wipe);
        co_await Close();
        co_await NextFrame();
        const double began = Clock::RealTime();
        while (!work.empty()) {
            const std::function<void()> next = std::move(work.front());
            work.erase(work.begin());
            Try(next);
        }
        co_await Hold(std::max(LeastHold, CoveredTime - static_cast<float>(Clock::RealTime() - began)));
        co_await Open();
    }
    running = false;
    Object().SetActive(false);
    Try(std::exchange(done, {}));
}

Task<> ScreenWipe::Close() {
    const float widest = radius;
    for (float time = 0; time < CloseTime; co_await NextFrame()) {
        time += Step();
        Show(widest * (1 - std::pow(SmoothStep(Clamp01(time / CloseTime)), 0.8f)));
    }
    Show(0);
    mascot->SetAlpha(1);
    mascot->Hop(FirstHop);
}

Task<> ScreenWipe::Hold(float seconds) {
    co_await NextFrame(); // skips the first frame after the work, which counts as very long
    for (float held = 0; held < seconds; held += Step()) {
        Show(0);
        co_await NextFrame();
    }
}

Task<> ScreenWipe::Open() {
    center = OpeningCenter;
    const float widest = LargestRadius();
    for (float time = 0; time < OpenTime && work.empty(); co_await NextFrame()) {
        time += Step();
        const float share = Clamp01(time / OpenTime);
        mascot->SetAlpha(1 - Clamp01(3 * share));
        Show(SmallestHole + (widest - SmallestHole) * std::pow(SmoothStep(share), 1.35f));
    }
}

void ScreenWipe::DressMascot() {
    mascot->SetBody(PlayerLook::Portrait(), PlayerLook::Accent());
    mascot->SetOutfit(PlayerLook::Outfit());
    mascot->SetAlpha(0);
}

float ScreenWipe::LargestRadius() const {
    const Vec2 size = Object().Get<RectTransform>()->Size();
    const float aspect = size.y > 0 ? size.x / size.y : 16 / 9.0f;
    const Vec2 corner = glm::max(center, 1.0f - center) * Vec2(aspect, 1);
    return 1.25f * glm::length(corner);
}

void ScreenWipe::Show(float holeRadius) {
    radius = holeRadius;
    clock += Clock::UnscaledDelta();
    if (!look) return backdrop->SetTint(Color::White.WithAlpha(radius <= 0.01f ? 1 : 1 - Clamp01(radius)));
    const Vec2 size = Object().Get<RectTransform>()->Size();
    look->Set(Aspect, size.y > 0 ? size.x / size.y : 16 / 9.0f);
    look->Set(Phase, clock);
    look->Set(HoleCenter, Vec4(center, 0, 0));
    look->Set(HoleRadius, radius);
}
