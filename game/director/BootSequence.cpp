#include "game/director/BootSequence.h"

#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "game/core/PlayerController.h"
#include "game/devtools/CaptureTours.h"
#include "game/diagnostics/Performance.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/hud/MatchHud.h"
#include "game/look/FaceAtlas.h"
#include "game/online/CloudSync.h"
#include "game/online/OnlineServices.h"
#include "game/player/DailyRewards.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerNames.h"
#include "game/player/Progression.h"
#include "game/scene/AudioKit.h"
#include "game/scene/FxKit.h"
#include "game/scene/GameCamera.h"
#include "game/scene/Music.h"
#include "game/scene/SceneEnvironment.h"
#include "game/scene/ScreenFx.h"
#include "game/ui/Loc.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiToasts.h"

#include <fmt/format.h>

namespace {
void BootStep(std::string_view key, const std::function<void()>& work) {
    const double begin = Clock::RealTime();
    work();
    Log::Info(fmt::format("[Quorbel] Açılış adımı {}: {:.0f} ms", key, (Clock::RealTime() - begin) * 1000));
}

// Runs that nobody plays leave the player's own profile alone.
std::optional<std::string> ProfileSlot() {
    if (CaptureTours::IsCaptureRun() || CommandLine::Has("-frames")) return "shot";
    const std::optional<std::string> wanted = CommandLine::Value("-profile");
    return GameBootstrap::IsDedicatedServer() ? wanted.value_or("server") : wanted;
}

void ApplyCommandLine() {
    if (const auto language = CommandLine::Value("-lang")) Loc::SetLanguage(*language, false);
    if (const auto slot = ProfileSlot()) GuestAccount::UseSlot(*slot); // before anything in it is deleted
    if (CommandLine::Has("-resetprofile")) {
        GuestAccount::Delete();
        CloudSync::ForgetStamp();
    }
    LiveEvents::ForceDoubleXp = CommandLine::Has("-forceevent");
    OnlineServices::ApplyCommandLine();
    if (GameBootstrap::IsDedicatedServer()) {
        OnlineServices::ForceOffline = true;
        OnlineServices::SimulateWorld = false;
    }
}

void LoadProfile() {
    GuestAccount::EnsureLoaded();
    if (!GuestAccount::HasProfile()) GuestAccount::Create(PlayerNames::Random());
    GuestAccount::BeginSession();
    Progression::Init();
}
} // namespace

void BootSequence::Begin() {
    Loc::EnsureLoaded();
    ApplyCommandLine();
    UiRoot::Init(director.Object());
    AudioKit::Init(director.Object());
    BootRoutine().Detach();
}

Task<> BootSequence::BootRoutine() {
    const ModeDef& mode = CaptureTours::ShotMode();
    if (Renderer::Current()) {
        Performance::Init(director.Object());
        director.rig = &GameCamera::Create();
        BuildUi();
        director.hud->SetTitleKey(mode.NameKey);
        co_await NextFrame(); // the first picture
        BootStep("boot.step.world", [this] { BuildWorld(); });
    }
    director.hands = std::make_unique<PlayerController>(*director.hud);
    director.ListenToWorld();
    BootStep("boot.step.profile", LoadProfile);
    OnlineServices::StartAsync().Detach();
    BootStep("boot.step.arena", [&] { director.Matches().StartGameMode(mode); });
    director.Arrive(GameBootstrap::Flow::Match);
    Music::Play(MusicTrack::Arena, 0.8f);
    CaptureTours::StartAutoScreenshots(director);
}

void BootSequence::BuildUi() {
    if (!CaptureTours::IsCaptureRun()) // pictures show the game, not how it was started
        GuestAccount::Warned.Add(&director, [](std::string_view key) {
            constexpr float TimeToRead = 6;
            UiToasts::Show(Loc::Get(key), ToastKind::Warning, TimeToRead);
        });
    if (CommandLine::Has("-nohud")) return;
    MatchHud& hud = MatchHud::Create(director.Object());
    hud.SetHintKey(Device::Facts().IsMobile ? "hint.mobile" : "hint.desktop");
    hud.Clicked = {.Pause = [this] { director.OpenPause(); },
                   .Dash = [this] { director.Hands().RequestDash(Vec2(0.0f)); },
                   .Ability = [this] { director.Hands().RequestAbility(); },
                   .Restart = [this] { director.Matches().Restart(); },
                   .Home = [this] { director.Matches().ReturnToMenu(); }};
    director.hud = &hud;
}

void BootSequence::BuildWorld() {
    SceneEnvironment::Create(&director.Object(), Camera::Main());
    FxKit::Init(director.Object());
    ScreenFx::Init(director.Object());
    FaceAtlas::Texture();
}
