/*
 * Connects the game to the backend and reloads the player's online data when the connection or
 * account changes. StartAsync initialises the backend once, subscribes to its events and starts
 * AfterReady, which fetches the remote configuration, then the account's lists, and then sends the
 * activity. Later status events take the same path through OnStatusChanged. lastPlayerId prevents
 * loading the same account twice, and lastActivity prevents sending the same activity twice.
 * ApplyCommandLine has to run before StartAsync, which reads the flags it sets.
 */
#include "game/online/OnlineServices.h"

#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/base/Subscription.h"
#include "engine/store/Files.h"
#include "game/backend/Backend.h"
#include "game/backend/BackendOptions.h"
#include "game/backend/FlatJson.h"
#include "game/backend/IAuthService.h"
#include "game/backend/IFriendsService.h"
#include "game/backend/rest/ApiBackend.h"
#include "game/backend/rest/ApiClient.h"
#include "game/online/CloudSync.h"
#include "game/online/FriendsHub.h"
#include "game/online/GameConfig.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/online/PlayerSafety.h"
#include "game/online/PretendedPlayers.h"
#include "game/online/PublicLook.h"
#include "game/online/TournamentFeed.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/PlayerNames.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/ui/UiToasts.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// SlowestWorld is the lower limit for MockSpeed, and FastWorld is the speed for captures and
// -fastmock.
constexpr float SlowestWorld = 0.2f, FastWorld = 8;

constexpr float MotdSeconds = 4;

bool isStarted = false, isMotdShown = false;
Subscription accountChanges; // subscription to the account events of the provider in use
std::string lastPlayerId;    // id of the player whose friends and other lists were loaded last
std::string lastActivity;    // last activity sent to friends, as flat JSON

const Statics::Entry reset{&OnlineServices::ResetStatics};

// The name and level are passed as functions, so the provider can ask for the current values
// later. The flags, slot and speed are copied as they are now.
BackendOptions Options() {
    BackendOptions options;
    options.DataPath = Files::PersistentFolder();
    options.ForceOffline = OnlineServices::ForceOffline;
    options.SimulateWorld = OnlineServices::SimulateWorld;
    options.Slot = GuestAccount::Slot();
    options.LocalPlayerName = [] { return GuestAccount::HasProfile() ? PlayerSafety::SafeOwnName() : std::string(); };
    options.LocalPlayerLevel = &PlayerLevel::Level;
    options.RandomName = [](SeededRandom& random) { return PlayerNames::Random(random); };
    options.RandomMetadata = &PretendedPlayers::Look;
    options.MockScore = &PretendedPlayers::Score;
    options.MockKnownPlayerName = &PretendedPlayers::BotName;
    options.MockKnownPlayerMetadata = &PretendedPlayers::BotLook;
    options.MockLobbyModes = RoomSession::RoomModeIds();
    options.MockRoomJoiners = CommandLine::Has("-norbleshotrooms") ? 1 : 3;
    // A MockSpeed of 0 would be passed on as 0.2.
    options.MockSimulationSpeed = std::max(OnlineServices::MockSpeed, SlowestWorld);
    options.ConfigDefaults = GameConfig::Defaults();
    options.Log = [](std::string_view line) { Log::Info(fmt::format("[Quorbel] {}", line)); };
    options.LogWarning = [](std::string_view line) { Log::Warning(fmt::format("[Quorbel] {}", line)); };
    return options;
}

// Factory given to Backend. The sign-in handler is attached here, so a server made later has it
// too.
std::unique_ptr<IBackendProvider> MakeServer() {
    auto server = std::make_unique<ApiBackend>();
    server->SignInEnded().Add([] { UiToasts::ShowKey("account.session_ended"); });
    return server;
}

// Runs detached, so errors have to be caught here. It sends the safe name, which is a masked one
// if the filter rejects the player's own.
Task<> PublishName() {
    try {
        co_await Backend::Auth().UpdatePlayerNameAsync(PlayerSafety::SafeOwnName());
    } catch (...) {
        OnlineServices::LogTrouble("Oyuncu adı yayınlanamadı");
    }
}

Task<> PublishPresence(Presence presence, std::string activity) {
    try {
        co_await Backend::Friends().SetPresenceAsync(presence, std::move(activity));
    } catch (...) {
        OnlineServices::LogTrouble("Durum yayınlanamadı");
    }
}

// Sends the player's activity again, after the server or the account has changed.
void TellActivityAgain() {
    // The mode is read before the clearing, which is needed because SetActivity skips an activity
    // equal to the last one. If "match" was last, "match" is sent once more; with nothing stored,
    // the mode is "menu".
    const std::string mode = FlatJson::Read(lastActivity).Get("mode", "menu");
    lastActivity.clear();
    OnlineServices::SetActivity(mode);
}

void FetchAccount() {
    // Stored first, so an account event with the same id does not load everything a second time.
    lastPlayerId = Backend::PlayerId();
    OnlineLeaderboards::Invalidate();
    FriendsHub::OnReady();
    CloudSync::OnReady();
    PlayerSafety::SyncToServer();
}

void OnAccountChanged() {
    if (Backend::PlayerId() != lastPlayerId) {
        // An empty id is stored too. Signing out and back in to the same account therefore counts
        // as a change and loads the lists again.
        lastPlayerId = Backend::PlayerId();
        if (!lastPlayerId.empty()) {
            FetchAccount();
            TellActivityAgain();
        }
    }
    // Raised even if the id is the same, since other account details may have changed.
    OnlineServices::Changed();
}

// Called after the start, a retry and a status change, because the provider, and with it the Auth
// object, may be a different one by then.
void HookAccount() {
    const Ref<const Referable> owner = accountChanges.Renew();
    if (Backend::IsReady()) Backend::Auth().Changed.Add(owner, &OnAccountChanged);
}

Task<> AfterReady() {
    try {
        // Comes first, so the steps below can use the fetched configuration. A failure is logged
        // and the rest still runs.
        co_await GameConfig::FetchAsync();
    } catch (...) {
        Log::Warning(fmt::format("[Quorbel] Uzak yapılandırma alınamadı: {}",
                                 OnlineServices::Message(std::current_exception())));
    }
    if (!Backend::IsReady()) co_return; // the connection was lost meanwhile; the next one loads everything again
    TournamentFeed::Refresh(true);
    FetchAccount();
    // The pointer is valid until the next account change, so there must be no wait between here
    // and its last use.
    const AccountInfo* account = OnlineServices::Account();
    // Compares with the safe name, as that is what PublishName sends. Comparing with an unfiltered
    // name would publish a masked one again on each connection.
    if (Backend::IsOnline() && account && GuestAccount::HasProfile()
        && account->PlayerName != PlayerSafety::SafeOwnName())
        PublishName().Detach();
    TellActivityAgain();
    OnlineServices::Changed();
}

void OnStatusChanged() {
    // Hooked before AfterReady, so an account change during its wait is noticed. Changed is raised
    // here for the new status and again by AfterReady once the loading has begun.
    HookAccount();
    OnlineServices::Changed();
    if (Backend::IsReady()) AfterReady().Detach();
}

// The activity contains the name and look as well, so both the name and the activity are sent
// again.
void OnGuestChanged() {
    if (!Backend::IsReady() || !GuestAccount::HasProfile()) return;
    PublishName().Detach();
    TellActivityAgain();
}
} // namespace

bool OnlineServices::ForceOffline = false;
bool OnlineServices::SimulateWorld = false;
float OnlineServices::MockSpeed = 1;
Event<> OnlineServices::Changed;

void OnlineServices::ApplyCommandLine() {
    const std::optional<std::string> address = CommandLine::Value("-api");
    const bool isCapture = CommandLine::Value("-norbleshot") || CommandLine::Value("-modeshots");
    // A capture run with -api uses that server at the fast speed. Without it, the run is offline
    // and simulated, as with -offline, -mockworld and -noapi together.
    const bool isAlone = isCapture && !address;
    // Flags that are already set stay set, as the command line can turn them on but not off.
    ForceOffline |= isAlone || CommandLine::Has("-offline");
    SimulateWorld |= isAlone || CommandLine::Has("-mockworld") || CommandLine::Has("-mocklinks");
    if (isCapture || CommandLine::Has("-fastmock")) MockSpeed = FastWorld;
    ApiClient::Configure(address.value_or(""), isAlone || CommandLine::Has("-noapi"));
}

Task<> OnlineServices::StartAsync() {
    // The flag is set before the first wait, so a second call made during the connection returns
    // at once.
    if (std::exchange(isStarted, true)) co_return;
    GuestAccount::Changed.Add(&OnGuestChanged);
    if (!ForceOffline && ApiClient::Enabled()) Backend::RegisterOnlineProvider(&MakeServer);
    co_await Backend::InitializeAsync(Options());
    // Subscribed after the initialisation, so status changes during it do not start AfterReady.
    // HookAccount and AfterReady are therefore called directly below.
    Backend::StatusChanged.Add(&OnStatusChanged);
    HookAccount();
    const std::string& why = Backend::LastError();
    Log::Info(fmt::format("[Quorbel] Çevrimiçi servis: {} ({}{}{})", Backend::ProviderName(), StatusName(),
                          why.empty() ? "" : ", ", why));
    AfterReady().Detach();
}

Task<> OnlineServices::RetryAsync() {
    ForceOffline = false;
    // A start with ForceOffline skipped the registration, so it is made up for here. If the server
    // was registered already, it is not registered twice.
    if (!Backend::HasOnlineProvider() && ApiClient::Enabled()) Backend::RegisterOnlineProvider(&MakeServer);
    co_await Backend::RetryOnlineAsync();
    HookAccount();
    Changed();
}

void OnlineServices::LookForServer() {
    // Does nothing while no provider is in use, nor in a simulated world, which counts as having
    // other players.
    if (IsReady() && !HasOtherPlayers()) RetryAsync().Detach();
}

bool OnlineServices::IsOnline() { return Backend::IsOnline(); }
bool OnlineServices::IsReady() { return Backend::IsReady(); }
bool OnlineServices::HasOtherPlayers() { return IsOnline() || (SimulateWorld && IsReady()); }
BackendStatus OnlineServices::Status() { return Backend::Status(); }
std::string_view OnlineServices::StatusName() {
    // The names must follow the order of BackendStatus, whose value is the index. A status beyond
    // the fourth would read past the array.
    constexpr std::string_view names[] = {"NotStarted", "Connecting", "Online", "Offline"};
    return names[static_cast<std::size_t>(Status())];
}

// Statuses other than Connecting and Online, such as not started, share the offline text.
// StatusColor groups them the same way.
std::string OnlineServices::StatusKey() {
    switch (Status()) {
    case BackendStatus::Connecting:
        return "online.status.connecting";
    case BackendStatus::Online:
        return "online.status.online";
    default:
        return "online.status.offline";
    }
}

Color OnlineServices::StatusColor() {
    switch (Status()) {
    case BackendStatus::Connecting:
        return {1, 0.85f, 0.4f, 1};
    case BackendStatus::Online:
        return {0.45f, 0.95f, 0.5f, 1};
    default:
        return {0.75f, 0.75f, 0.85f, 1};
    }
}

std::string OnlineServices::PlayerId() { return Backend::PlayerId(); }
const AccountInfo* OnlineServices::Account() { return IsReady() ? Backend::Auth().Account() : nullptr; }

// The compared text holds the mode together with name, look and level, so a new level is sent even
// if the mode is unchanged.
void OnlineServices::SetActivity(std::string_view mode) {
    if (!IsReady()) return;
    TextMap look = MyLookMap();
    look.Set("mode", std::string(mode));
    std::string activity = FlatJson::Write(look);
    if (activity == lastActivity) return;
    // Stored before the check for other players, so TellActivityAgain still knows the mode after
    // an offline phase. It is a copy, because `activity` is moved away below.
    lastActivity = activity;
    // Offline, nobody can see the player's activity. It is sent after the next connection.
    if (!HasOtherPlayers()) return;
    // Modes other than "match" count as Online.
    PublishPresence(mode == "match" ? Presence::Busy : Presence::Online, std::move(activity)).Detach();
}

TextMap OnlineServices::MyLookMap() {
    TextMap look{{"name", PlayerSafety::SafeOwnName()}};
    PublicLook{PlayerLook::StyleId(), PlayerLook::ColorId(), PlayerLevel::Level(), PlayerLook::Outfit()}.Write(look);
    return look;
}

std::string OnlineServices::MyMetadataJson() { return FlatJson::Write(MyLookMap()); }

// A name starting with = is a text key and gets translated. This overload does not mask names; the
// one with the id does.
std::string OnlineServices::DisplayName(std::string_view backendName) {
    if (backendName.empty()) return "?";
    return backendName.starts_with('=') ? Loc::Get(backendName) : std::string(backendName);
}

std::string OnlineServices::DisplayName(std::string_view backendName, std::string_view playerId) {
    return PlayerSafety::DisplayName(DisplayName(backendName), playerId);
}

// The prefix is the one PlayerSafety::CanActOn tests, so players cannot block bots.
std::string OnlineServices::BotPlayerId(std::string_view nameKey) {
    return fmt::format("{}{}", PretendedPlayers::BotIdPrefix, nameKey);
}

// Rethrowing is the way to get at the type of the stored exception. `error` must not be null, as
// std::rethrow_exception requires.
std::string OnlineServices::Message(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& known) {
        return known.what();
    } catch (...) {
        return "?";
    }
}

void OnlineServices::LogTrouble(std::string_view what) {
    Log::Info(fmt::format("[Quorbel] {}: {}", what, Message(std::current_exception())));
}

std::string OnlineServices::ErrorKey(const std::exception_ptr& error) {
    // Indexed by the backend's error code, so the order must match that enum: index 1 gives
    // "online.error.offline".
    constexpr std::string_view names[] = {"unknown",   "offline",   "not_signed_in", "invalid",
                                          "not_found", "exists",    "rate",          "conflict",
                                          "full",      "forbidden", "unsupported",   "timeout"};
    return fmt::format("online.error.{}", names[static_cast<std::size_t>(Backend::CodeOf(error))]);
}

void OnlineServices::ToastError(const std::exception_ptr& error) {
    // The technical message goes to the log, and the player sees the translated text for the error
    // code.
    Log::Warning(fmt::format("[Quorbel] Çevrimiçi hata: {}", Message(error)));
    UiToasts::ShowKey(ErrorKey(error), ToastKind::Error);
}

void OnlineServices::ShowMotdOnce() {
    if (isMotdShown) return;
    const std::string message = GameConfig::Motd();
    // An empty message does not use up the single showing, so a later call can still show one that
    // arrived with the remote configuration.
    if (message.empty()) return;
    isMotdShown = true;
    UiToasts::Show(message, ToastKind::Info, MotdSeconds);
}

void OnlineServices::ResetStatics() {
    // Clearing isStarted lets StartAsync run again.
    isStarted = isMotdShown = ForceOffline = SimulateWorld = false;
    MockSpeed = 1;
    Changed.Clear();
    accountChanges.End();
    lastPlayerId.clear();
    lastActivity.clear();
}
