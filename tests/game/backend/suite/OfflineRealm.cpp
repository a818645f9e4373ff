/*
 * Plays the other people of the suites without a server, on a simulated world. Most answers come
 * from letting time pass, with the clock frozen and moved by hand so that a long wait takes hardly
 * any real time. Where the simulation decides by chance, the realm picks a player whose choice is
 * known beforehand.
 */
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "game/backend/FriendCodes.h"
#include "game/offline/MockBackend.h"
#include "game/offline/MockLobby.h"
#include "tests/game/backend/suite/Realm.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
// Without a server. All other players are simulated by the device.
class OfflineRealm final : public Realm {
public:
    OfflineRealm() { Clock::FreezeUtc(Clock::UtcMilliseconds()); }

    // Moves the clock and the game together in steps of a quarter second: Pass(12) plays 48 frames
    // and adds 250 milliseconds before each.
    void Pass(float seconds) override {
        constexpr float Step = 0.25f;
        for (; seconds > 0; seconds -= Step) {
            Clock::FreezeUtc(Clock::UtcMilliseconds() + static_cast<std::int64_t>(Step * 1000));
            Realm::Frame(Step);
        }
    }

    // Registers the name with a second backend in another slot, then copies the account's file
    // into this world's store. This world's player stays signed in as before.
    void TakeUsername(const std::string& username, const std::string& password) override {
        MockBackend other;
        BackendOptions options = Options();
        options.Slot = "other";
        // Result is taken without playing frames, which relies on the latency of zero set in
        // Options.
        other.InitializeAsync(options).Result();
        other.Auth().LinkUsernamePasswordAsync(username, password).Result();
        const std::string name = fmt::format("accounts/{}.json", username);
        ASSERT_TRUE(Files::WriteNow(World().Store.PathOf(name), *Files::Read(other.Store.PathOf(name)).Text));
    }

    std::string FriendCode() override { return FriendCodes::FromPlayerId(NewPlayer()); }
    void AnswerRequests() override { Pass(12); }
    void AskForFriendship() override { Pass(300); }

    std::string OpenRoom(bool forEverybody) override { return forEverybody ? "PBAQ2M" : "PBEQ6M"; }
    void FillRoom() override { Pass(10); }
    // Tries new players until one answers as wanted. The choice depends on the id and the seat, so
    // the invitation must use the same seat. The draws must keep the order of the simulation: the
    // second one accepts below 0.75.
    std::string Invitee(int seat, bool accepts) override {
        for (;;) {
            std::string id = NewPlayer();
            SeededRandom random(MockBackend::StableHash(id) + seat);
            random.NextDouble(); // the first random number sets the time of the answer
            if ((random.NextDouble() < 0.75) == accepts) return id;
        }
    }
    void AnswerInvites() override { Pass(15); }
    void InvitePlayer() override { dynamic_cast<MockLobby&>(Backend().Lobbies()).QueueInvite(); }

    void Configure(const std::string& key, const std::string& value) override {
        // Replaces the whole file with a single line; settings it does not name keep their
        // defaults.
        ASSERT_TRUE(Files::WriteNow(World().Store.PathOf("remote_config.txt"), fmt::format("{} = {}", key, value)));
    }

private:
    std::unique_ptr<IBackendProvider> MakeProvider() override { return std::make_unique<MockBackend>(); }
    BackendOptions Options() override {
        BackendOptions options = Realm::Options();
        options.SimulateWorld = true;
        options.MockLatencyMin = options.MockLatencyMax = 0;
        options.MockLobbyModes = {"sumo", "race"};
        return options;
    }
    void Frame() override { Realm::Frame(1 / 60.0f); }

    MockBackend& World() { return dynamic_cast<MockBackend&>(Backend()); }
    // Counts up, so every call gives an id not used before in this realm.
    std::string NewPlayer() { return fmt::format("player {}", ++people); }

    int people = 0;
};
} // namespace

std::unique_ptr<Realm> Realm::Offline() { return std::make_unique<OfflineRealm>(); }
