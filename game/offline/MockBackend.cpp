/*
 * Ties the offline services together: each gets a reference to this object, through which they
 * share settings, file storage, the current player and the simulated response time. Initializing
 * stores the options, reloads the configuration and, the first time, signs in. After that, Tick
 * passes the elapsed time on to friends and lobbies.
 */
#include "game/offline/MockBackend.h"

#include "engine/base/Random.h"
#include "engine/base/Unicode.h"
#include "game/backend/BackendError.h"
#include "game/offline/MockAuth.h"
#include "game/offline/MockCloudSave.h"
#include "game/offline/MockFriends.h"
#include "game/offline/MockLeaderboards.h"
#include "game/offline/MockLobby.h"
#include "game/offline/MockRemoteConfig.h"

#include <fmt/format.h>

namespace {
// Latency divides by the speed, so this floor keeps a setting of 0 from causing a division by
// zero.
constexpr float SlowestWorld = 0.05f;
constexpr float ShortestWait = 0.001f; // simulated response times shorter than this are skipped, in seconds

constexpr std::string_view Manners[] = {"Bubbly", "Jelly", "Wobbly", "Glossy", "Squishy", "Shiny", "Bouncy", "Sparkly"};
constexpr std::string_view Nicknames[] = {"Fistik", "Pudding", "Mochi", "Gummy", "Lokum", "Nova", "Pebble", "Comet"};

// Calls one of the game's generators for names and looks. Returns an empty text if there is none or it fails.
std::string Ask(const std::function<std::string(SeededRandom&)>& maker, SeededRandom& random) {
    try {
        if (maker) return maker(random);
    } catch (...) {
    }
    return {};
}
} // namespace

// The services get their reference while this object is still being built. Options and Store are
// declared before them and so already exist.
MockBackend::MockBackend()
    : auth(std::make_unique<MockAuth>(*this)),
      cloud(std::make_unique<MockCloudSave>(*this)),
      boards(std::make_unique<MockLeaderboards>(*this)),
      friends(std::make_unique<MockFriends>(*this)),
      lobby(std::make_unique<MockLobby>(*this)),
      config(std::make_unique<MockRemoteConfig>(*this)) {}

MockBackend::~MockBackend() = default;

std::string MockBackend::Name() const { return Options.SimulateWorld ? "Mock (world)" : "Offline"; }
IAuthService& MockBackend::Auth() { return *auth; }
ICloudSaveService& MockBackend::CloudSave() { return *cloud; }
ILeaderboardService& MockBackend::Leaderboards() { return *boards; }
IFriendsService& MockBackend::Friends() { return *friends; }
ILobbyService& MockBackend::Lobbies() { return *lobby; }
IRemoteConfigService& MockBackend::Config() { return *config; }

Task<bool> MockBackend::InitializeAsync(BackendOptions options) {
    Options = std::move(options);
    config->Reload();
    // The flag is set before the wait, so a second call during it doesn't sign in again. Later
    // calls only replace the options and reload the configuration.
    if (!std::exchange(initialized, true)) co_await auth->SignInAnonymouslyAsync();
    co_return true;
}

void MockBackend::Tick(float seconds) {
    friends->Tick(seconds);
    lobby->Tick(seconds);
}

std::string MockBackend::PlayerId() const { return auth->IsSignedIn() ? auth->Account()->PlayerId : std::string(); }

std::string MockBackend::RequirePlayerId() const {
    if (!auth->IsSignedIn()) throw BackendException(BackendErrorCode::NotSignedIn, "not signed in");
    return auth->Account()->PlayerId;
}

void MockBackend::RequireWorld(std::string_view what) const {
    if (!Options.SimulateWorld)
        throw BackendException(BackendErrorCode::Offline, fmt::format("{} needs a connection", what));
}

void MockBackend::ForgetAccount() { friends->Forget(); }

// Limits in the wrong order are evened out: 0.4 and 0.1 become 0.4 and 0.4. With limits of 0.2 and
// 0.6, a scale of 1.5 and a speed of 2, the wait is 0.15 to 0.45 seconds.
Task<> MockBackend::Latency(float scale) const {
    const float shortest = std::max(Options.MockLatencyMin, 0.0f);
    const float longest = std::max(Options.MockLatencyMax, shortest);
    const float wait = Random::Range(shortest, longest) * scale / Speed();
    return wait > ShortestWait ? Delay(wait) : Finished();
}

float MockBackend::Speed() const { return std::max(Options.MockSimulationSpeed, SlowestWorld); }

// The fallback draws in separate statements because their order decides the result: swapping them
// would change the name that a seed gives.
std::string MockBackend::RandomName(SeededRandom& random) const {
    if (std::string name = Ask(Options.RandomName, random); !name.empty()) return name;
    const std::string_view manner = Manners[random.Next(std::size(Manners))];
    const std::string_view nickname = Nicknames[random.Next(std::size(Nicknames))];
    return fmt::format("{} {}{}", manner, nickname, random.Next(10, 99));
}

std::string MockBackend::RandomMetadata(SeededRandom& random) const {
    const std::string look = Ask(Options.RandomMetadata, random);
    return look.empty() ? "{}" : look;
}

// Unlike std::hash, this gives the same number on every run. Starting at 23, "ab" gives 23 * 31 +
// 97 = 810, then 810 * 31 + 98 = 25208. Unsigned arithmetic lets long texts wrap around, and the
// result can be negative.
int MockBackend::StableHash(std::string_view text) {
    std::uint32_t hash = 23;
    for (const char16_t unit : Unicode::Units(text)) hash = hash * 31 + unit;
    return static_cast<int>(hash);
}

std::string MockBackend::KnownName(std::string_view playerId) const {
    return Options.MockKnownPlayerName ? Options.MockKnownPlayerName(playerId) : std::string();
}
std::string MockBackend::KnownMetadata(std::string_view playerId) const {
    return Options.MockKnownPlayerMetadata ? Options.MockKnownPlayerMetadata(playerId) : std::string();
}
