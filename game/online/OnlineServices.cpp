#include "game/online/OnlineServices.h"

#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/store/Files.h"
#include "game/backend/Backend.h"
#include "game/backend/BackendOptions.h"
#include "game/backend/rest/ApiBackend.h"
#include "game/backend/rest/ApiClient.h"
#include "game/online/PretendedPlayers.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerLevel.h"
#include "game/player/PlayerNames.h"
#include "game/ui/UiToasts.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float SlowestWorld = 0.2f, FastWorld = 8;

bool isStarted = false;

const Statics::Entry reset{&OnlineServices::ResetStatics};

std::string_view NameOf(BackendStatus status) {
    constexpr std::string_view names[] = {"NotStarted", "Connecting", "Online", "Offline"};
    return names[static_cast<std::size_t>(status)];
}

// A room is for several, and a tournament is no match of its own.
std::vector<std::string> RoomModes() {
    std::vector<std::string> ids;
    for (const ModeDef& mode : ModeCatalog::Modes())
        if (mode.Available && mode.Players > 1 && mode.Kind != GameModeKind::Tournament) ids.push_back(mode.Id);
    return ids;
}

BackendOptions Options() {
    BackendOptions options;
    options.DataPath = Files::PersistentFolder();
    options.ForceOffline = OnlineServices::ForceOffline;
    options.SimulateWorld = OnlineServices::SimulateWorld;
    options.Slot = GuestAccount::Slot();
    options.LocalPlayerName = [] { return GuestAccount::HasProfile() ? GuestAccount::DisplayName() : std::string(); };
    options.LocalPlayerLevel = &PlayerLevel::Level;
    options.RandomName = [](SeededRandom& random) { return PlayerNames::Random(random); };
    options.RandomMetadata = &PretendedPlayers::Look;
    options.MockScore = &PretendedPlayers::Score;
    options.MockKnownPlayerName = &PretendedPlayers::BotName;
    options.MockKnownPlayerMetadata = &PretendedPlayers::BotLook;
    options.MockLobbyModes = RoomModes();
    options.MockRoomJoiners = CommandLine::Has("-norbleshotrooms") ? 1 : 3;
    options.MockSimulationSpeed = std::max(OnlineServices::MockSpeed, SlowestWorld);
    options.Log = [](std::string_view line) { Log::Info(fmt::format("[Quorbel] {}", line)); };
    options.LogWarning = [](std::string_view line) { Log::Warning(fmt::format("[Quorbel] {}", line)); };
    return options;
}

std::unique_ptr<IBackendProvider> MakeServer() {
    auto server = std::make_unique<ApiBackend>();
    server->SignInEnded().Add([] { UiToasts::ShowKey("account.session_ended"); });
    return server;
}
} // namespace

bool OnlineServices::ForceOffline = false;
bool OnlineServices::SimulateWorld = false;
float OnlineServices::MockSpeed = 1;

void OnlineServices::ApplyCommandLine() {
    const std::optional<std::string> address = CommandLine::Value("-api");
    const bool isCapture = CommandLine::Value("-norbleshot") || CommandLine::Value("-modeshots");
    const bool isAlone = isCapture && !address;
    ForceOffline |= isAlone || CommandLine::Has("-offline");
    SimulateWorld |= isAlone || CommandLine::Has("-mockworld") || CommandLine::Has("-mocklinks");
    if (isCapture || CommandLine::Has("-fastmock")) MockSpeed = FastWorld;
    ApiClient::Configure(address.value_or(""), CommandLine::Has("-noapi"));
}

Task<> OnlineServices::StartAsync() {
    if (std::exchange(isStarted, true)) co_return;
    if (!ForceOffline && ApiClient::Enabled()) Backend::RegisterOnlineProvider(&MakeServer);
    co_await Backend::InitializeAsync(Options());
    const std::string& why = Backend::LastError();
    Log::Info(fmt::format("[Quorbel] Çevrimiçi servis: {} ({}{}{})", Backend::ProviderName(), NameOf(Backend::Status()),
                          why.empty() ? "" : ", ", why));
}

void OnlineServices::ResetStatics() {
    isStarted = ForceOffline = SimulateWorld = false;
    MockSpeed = 1;
}
