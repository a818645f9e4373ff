/*
 * Takes the game from program start to a visible menu, a running match or a waiting game server.
 * Begin applies the command line, starts the basic services and detaches BootRoutine, which picks
 * one of three routes. Each route creates the controls, makes sure that a profile exists, calls
 * BeginSession and lets the director arrive in a flow; until then the director's Update does
 * nothing. The routes share `screen`, which may be null: with a launch screen the loading steps
 * pause to let frames be drawn, without one they run straight through.
 */
#include "game/director/BootSequence.h"

#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "game/ads/AdService.h"
#include "game/backend/BackendOptions.h"
#include "game/core/PlayerController.h"
#include "game/devtools/CaptureTours.h"
#include "game/devtools/DemoProfile.h"
#include "game/devtools/selftests/RoomMatchTest.h"
#include "game/devtools/tours/Tours.h"
#include "game/diagnostics/Analytics.h"
#include "game/diagnostics/CrashReporter.h"
#include "game/diagnostics/LaunchRunner.h"
#include "game/diagnostics/Performance.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/director/NetFlow.h"
#include "game/director/PrivacyFlow.h"
#include "game/director/launch/BootScreen.h"
#include "game/hud/MatchHud.h"
#include "game/look/ArenaTextures.h"
#include "game/look/FaceAtlas.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/minigames/sumo/SumoArena.h"
#include "game/offline/MockStore.h"
#include "game/online/CloudSync.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/Matchmaker.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerNames.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/Progression.h"
#include "game/scene/FxKit.h"
#include "game/scene/GameCamera.h"
#include "game/scene/SceneEnvironment.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/AudioKit.h"
#include "game/scene/sound/Music.h"
#include "game/server/DedicatedServer.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiToasts.h"
#include "game/ui/text/Loc.h"

#include <fmt/format.h>

namespace {
constexpr float LongestSoundWait = 8, LongestOnlineWait = 10; // longest waits for sound and online services, in seconds

// The state is appended as it is, so callers bring their own leading space: 0.0423 seconds with "
// (hazır)" ends in "42 ms (hazır)".
void LogStep(std::string_view key, double seconds, std::string_view state = {}) {
    Log::Info(fmt::format("[Quorbel] Açılış adımı {}: {:.0f} ms{}", key, seconds * 1000, state));
}

// The name of the profile to use, or none for the player's own. Automated runs use separate profiles, to leave the
// player's own one alone.
std::optional<std::string> ProfileSlot() {
    // The first match wins: -frames together with "-profile test" still gives "shot".
    if (CaptureTours::IsCaptureRun() || CommandLine::Has("-frames")) return "shot";
    if (const auto wanted = CommandLine::Value("-profile")) return wanted;
    if (GameBootstrap::IsDedicatedServer()) return "server";
    if (RoomMatchTest::IsWanted()) return RoomMatchTest::ProfileSlot();
    return std::nullopt;
}

void ApplyCommandLine() {
    if (const auto language = CommandLine::Value("-lang")) Loc::SetLanguage(*language, false);
    // Choose the profile before the code below deletes it.
    if (const auto slot = ProfileSlot()) GuestAccount::UseSlot(*slot);
    // A tour that begins at launch plays a newcomer, so it needs an empty profile. -keepprofile
    // prevents the deletion for such a tour, but not if -resetprofile is given too.
    const bool isNewcomersTour = CaptureTours::BeginsAtLaunch() && !CommandLine::Has("-keepprofile");
    if (CommandLine::Has("-resetprofile") || isNewcomersTour) {
        GuestAccount::Delete();
        CloudSync::ForgetStamp();
    }
    if (isNewcomersTour) { // delete the simulated server's data too: it would restore the previous run's progress
        // The slot is read after UseSlot above, so that this is the data of the same profile that
        // was just deleted.
        const BackendOptions options{.DataPath = Files::PersistentFolder(), .Slot = GuestAccount::Slot()};
        MockStore(options).DeleteAll();
    }
    LiveEvents::ForceDoubleXp = CommandLine::Has("-forceevent");
    OnlineServices::ApplyCommandLine();
    Matchmaker::ConfigureDedicated(CommandLine::Value("-gameserver").value_or(""),
                                   CommandLine::Has("-localplay") || CommandLine::Has("-nogameserver"));
    // This comes last, so that on a server these two values replace whatever the command line has
    // set.
    if (GameBootstrap::IsDedicatedServer()) {
        OnlineServices::ForceOffline = true;
        OnlineServices::SimulateWorld = false;
    }
}

// Needs an existing profile, so each route creates one first if there is none.
void BeginSession() {
    GuestAccount::BeginSession();
    if (CommandLine::Has("-seedprofile")) DemoProfile::Seed();
    Progression::Init();
    CrashReporter::RefreshFacts(); // adds the player to crash reports
    Analytics::Start();
    if (!GameBootstrap::IsDedicatedServer()) AdService::Start();
}
} // namespace

void BootSequence::Begin() {
    Loc::EnsureLoaded();
    // Must run before the first look at the account, because it may switch to another profile or
    // delete the current one.
    ApplyCommandLine();
    UiRoot::Init(director.Object());
    CrashReporter::Start();
    // The callback may be called after Begin has returned; `this` is still valid then, because the
    // director owns this object.
    LaunchRunner::Ensure(director.Object(), [this] { return director.InMenu(); });
    AudioKit::Init(director.Object());
    BootRoutine().Detach();
}

// A run without a renderer takes the match route even if no tour asks for it, since it has nothing
// to show a menu on.
Task<> BootSequence::BootRoutine() {
    if (GameBootstrap::IsDedicatedServer()) co_return OpenServer();
    if (Renderer::Current()) Performance::Init(director.Object());
    if (Renderer::Current() && !CaptureTours::BeginsWithMatch())
        co_await OpenMenu();
    else
        co_await OpenMatch();
    // A tour that begins at launch was already started by OpenMenu, together with the launch
    // screen.
    if (!CaptureTours::BeginsAtLaunch()) CaptureTours::StartAutoScreenshots();
}

Task<> BootSequence::OpenMenu() {
    // Read this before a profile is created further down: an empty name marks a newcomer for the
    // rest of the launch. Someone who picks the name "Mia" below is still greeted with
    // toast.welcome_name, not toast.welcome_back.
    const std::string returningName = GuestAccount::HasProfile() ? GuestAccount::DisplayName() : std::string();
    const Task<> sound = AudioKit::WaitReady(LongestSoundWait); // sound and music load on their own thread
    // Capture runs and the room test do without the launch screen. A tour that begins at launch
    // keeps it, because Tours::Boot works on it.
    if (CaptureTours::BeginsAtLaunch() || !(CaptureTours::IsCaptureRun() || RoomMatchTest::IsWanted())) {
        screen = BootScreen::Create(director.Object(), returningName);
        if (CaptureTours::BeginsAtLaunch()) Tours::Boot(*screen).Detach();
        while (screen->Stage() == BootStage::Splash) co_await NextFrame();
    }

    director.rig = &GameCamera::Create(); // the camera is created late, so that the launch screen appears sooner
    co_await BuildWorld();
    // The sound has been loading while the world was built, so only the rest of that time is spent
    // waiting.
    if (screen) co_await WaitForSound(sound);
    co_await Step("boot.step.ui", 0.56f, {[this] { BuildMenu(); }, [this] { BuildHud(); }});
    CreateControls();
    // The textures are requested here and the results dropped, so that the work is done during
    // loading.
    co_await Step("boot.step.arena", 0.84f,
                  {[] { ArenaTextures::FloorAlbedo(SumoArena::RingRadii); }, [] { ArenaTextures::WallAlbedo(); },
                   [this] { director.Matches().EnterLobby(); }});
    // Without works, this step only shows its text for a frame and moves the progress on; the log
    // says 0 ms.
    co_await Step("boot.step.norbles", 0.95f, {});
    co_await Step("boot.step.profile", 0.98f, {GuestAccount::EnsureLoaded});
    // Connecting begins here in all runs of this route, but only those with a launch screen wait
    // for it.
    const Task<> answer = OnlineServices::StartAsync();
    if (screen) {
        co_await WaitForOthers(answer);
        co_await MeetPlayer(returningName);
    }
    // Runs without a launch screen get here without having asked for a name, and so do new players
    // with -quickplay or a wanted NetFlow run. They get a random name, because BeginSession needs
    // a profile.
    if (!GuestAccount::HasProfile()) GuestAccount::Create(PlayerNames::Random());
    BeginSession();
    ShowMenu();
    if (screen) {
        // Nothing here resets `screen`: the Ref turns null when the launch screen is gone. The
        // greeting and the consent question wait for that, so that they don't appear while it
        // still covers the menu.
        screen->Reveal({});
        while (screen) co_await NextFrame();
        // Detached, so that the consent question doesn't wait for the toasts.
        Welcome(returningName.empty()).Detach();
        director.privacy->AskForConsent();
    }
    if (CommandLine::Has("-quickplay") && !CaptureTours::IsCaptureRun()) director.Matches().QuickPlay(1.5f).Detach();
    if (NetFlow::IsWanted()) director.Net().RunWanted().Detach();
    if (RoomMatchTest::IsWanted()) RoomMatchTest::RoomTestRoutine(director).Detach();
}

Task<> BootSequence::OpenMatch() {
    const ModeDef& mode = CaptureTours::ShotMode();
    if (Renderer::Current()) {
        director.rig = &GameCamera::Create();
        // The menu is needed on this route too, since the HUD's Home button leads back to it.
        BuildMenu();
        BuildHud();
        director.hud->SetTitleKey(mode.NameKey);
        co_await NextFrame(); // let the first frame be drawn
        co_await BuildWorld();
    }
    CreateControls();
    if (!GuestAccount::HasProfile()) GuestAccount::Create(PlayerNames::Random());
    BeginSession();
    OnlineServices::StartAsync().Detach();
    co_await Step("boot.step.arena", 0.84f, {[&] { director.Matches().StartGameMode(mode); }});
    // Arrive only after the match has been started, because Update drives the match as soon as the
    // flow is Match.
    director.Arrive(GameBootstrap::Flow::Match);
    Music::Play(MusicTrack::Arena, 0.8f);
}

void BootSequence::OpenServer() {
    CreateControls();
    if (!GuestAccount::HasProfile()) GuestAccount::Create(PlayerNames::Random());
    BeginSession();
    OnlineServices::StartAsync().Detach(); // on a game server, which has no account, the online services stay offline
    director.Arrive(GameBootstrap::Flow::Menu);
    // Added last, when the profile, the controls and the network listeners are in place.
    director.Object().Add<DedicatedServer>(director);
}

Task<> BootSequence::BuildWorld() {
    SceneObject& object = director.Object();
    // Both callers create the GameCamera first, so that there is a camera to hand over here.
    co_await Step("boot.step.world", 0.24f, {[&] { SceneEnvironment::Create(&object, Camera::Main()); }});
    co_await Step("boot.step.effects", 0.40f,
                  {[&] { FxKit::Init(object); }, [&] { ScreenFx::Init(object); }, FaceAtlas::Texture});
}

// On routes with a HUD, call this after BuildHud, because the controller is given the HUD of this
// moment. Call it once per director: ListenToWorld adds event handlers, and a second call would
// add them again.
void BootSequence::CreateControls() {
    director.hands = std::make_unique<PlayerController>(*director.hud);
    director.ListenToWorld();
    director.Net().Listen();
}

// `key` is only a view and is used again after the works, so its text must outlive the whole step,
// as the callers' string literals do.
Task<> BootSequence::Step(std::string_view key, float progress, std::vector<std::function<void()>> works) {
    if (screen) {
        // Show the text and let a frame be drawn before the first work blocks the thread;
        // otherwise the screen would still name the previous step.
        screen->SetProgress(0, key);
        co_await NextFrame();
    }
    double seconds = 0;
    for (const std::function<void()>& work : works) {
        const double begin = Clock::RealTime();
        work();
        // Only the works count, not the frames between them: two works of 30 and 50 ms are logged
        // as 80 ms, however long drawing took.
        seconds += Clock::RealTime() - begin;
        if (screen) co_await NextFrame();
    }
    LogStep(key, seconds);
    if (screen) screen->SetProgress(progress);
}

// Uses `screen` unchecked, like WaitForOthers and MeetPlayer, so call these three only while there
// is a launch screen.
Task<> BootSequence::WaitForSound(Task<> sound) {
    screen->SetProgress(0.46f, "boot.step.audio");
    co_await NextFrame();
    const double begin = Clock::RealTime();
    // Don't wait for sound that nobody will hear.
    if (!AudioKit::Muted() && !CaptureTours::IsCaptureRun()) co_await sound;
    // The log tells whether the sound is ready or still being waited for; the launch goes on in
    // both cases.
    LogStep("boot.step.audio", Clock::RealTime() - begin, AudioKit::Ready() ? " (hazır)" : " (bekleniyor)");
}

// Waits a while for the online services to connect. If they need longer, they connect during play.
Task<> BootSequence::WaitForOthers(Task<> answer) {
    screen->SetProgress(0.985f, "boot.step.online");
    co_await NextFrame();
    const double begin = Clock::RealTime();
    // Whichever ends first counts: a connection after 2 seconds ends the wait then, a slower one
    // holds up the launch for 10 seconds at most.
    co_await FirstOf(answer, Delay(LongestOnlineWait));
    LogStep("boot.step.online", Clock::RealTime() - begin, fmt::format(" ({})", OnlineServices::StatusName()));
}

Task<> BootSequence::MeetPlayer(std::string returningName) {
    if (returningName.empty())
        screen->SetProgress(1, "boot.ready");
    else
        screen->SetProgress(1, "boot.welcome_back", {returningName});
    while (!screen->LoadingFinished()) co_await NextFrame();
    // No name is asked for if there is a profile or the run is to start playing by itself. In the
    // second case OpenMenu creates the profile.
    if (GuestAccount::HasProfile() || CommandLine::Has("-quickplay") || NetFlow::IsWanted()) co_return;
    screen->ShowNamePicker(PlayerNames::Random(), [](const std::string& name) {
        // Only the first name counts; a further call would find a profile and change nothing. The
        // loop below has no time limit and ends when the profile exists.
        if (!GuestAccount::HasProfile()) GuestAccount::Create(name);
    });
    while (!GuestAccount::HasProfile()) co_await NextFrame();
    constexpr float TimeToSeeItAccepted = 0.45f;
    co_await RealSeconds(TimeToSeeItAccepted);
}

void BootSequence::ShowMenu() {
    // The lobby was built before the player's look was known.
    if (LobbyStage* lobby = director.Matches().Lobby()) lobby->RefreshLook();
    director.Arrive(GameBootstrap::Flow::Menu);
    // If there is a launch screen, it still covers the menu now; OpenMenu reveals it afterwards.
    MainMenu::Instance()->Show(!screen);
    Music::Play(MusicTrack::Lobby, 1.5f);
}

Task<> BootSequence::Welcome(bool isNew) {
    co_await RealSeconds(0.7f);
    UiToasts::ShowKey(isNew ? "toast.welcome_name" : "toast.welcome_back", ToastKind::Reward,
                      {GuestAccount::DisplayName()});
    // The reminder of the daily reward is for returning players who are still in the menu after
    // the greeting. It follows at about 1.9 seconds, the greeting at 0.7.
    if (!director.InMenu() || isNew || !DailyRewards::CanClaim()) co_return;
    co_await RealSeconds(1.2f);
    UiToasts::ShowKey("toast.daily_ready");
}

void BootSequence::BuildMenu() {
    if (!CaptureTours::IsCaptureRun()) // screenshots should not show warnings about the profile
        GuestAccount::Warned.Add(&director, [](std::string_view key) {
            constexpr float TimeToRead = 6;
            UiToasts::Show(Loc::Get(key), ToastKind::Warning, TimeToRead);
        });
    SettingsPopup::WipeRequested = [this] { director.WipeAndRestart(); };
    director.Matches().BuildMenu();
}

void BootSequence::BuildHud() {
    if (CommandLine::Has("-nohud")) return;
    MatchHud& hud = MatchHud::Create(director.Object());
    hud.SetHintKey(Device::Facts().IsMobile ? "hint.mobile" : "hint.desktop");
    // The controls don't exist yet, as CreateControls runs later. That works because each callback
    // asks the director for them only when its button is pressed.
    hud.Clicked = {.Pause = [this] { director.OpenPause(); },
                   .Dash = [this] { director.Controls().RequestDash(Vec2(0.0f)); },
                   .Ability = [this] { director.Controls().RequestAbility(); },
                   .Restart = [this] { director.Matches().Restart(); },
                   .Home = [this] { director.Matches().ReturnToMenu(); },
                   .Double = [this, &hud] { director.Report.WatchForDouble(hud); }};
    director.hud = &hud;
}
