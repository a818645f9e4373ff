/*
 * Records messages of a real match, damages them and feeds them to a replica of the same mode
 * until the time is up. Record collects the samples, Spoil picks and damages one, and FuzzReplica
 * passes it to the mode's reader for events or states. A reader may reject a message with
 * NetReadError, but any other exception leaves the function. Between messages the replica plays
 * frames, and Check looks for numbers that are not finite and for a ranking of the wrong length.
 */
#include "tests/game/support/ReplicaFuzz.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/scene/Scene.h"
#include "game/core/Obstacle.h"
#include "game/core/Pushable.h"
#include "game/net/NetCodec.h"
#include "tests/game/support/MatchBench.h"

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <fmt/format.h>

namespace {
using Bytes = std::vector<std::uint8_t>;

// IsEvent decides whether NetEvent or NetRead gets the bytes.
struct Sample {
    Bytes Message;
    bool IsEvent;
};

// Records valid states and events from the first part of a match.
std::vector<Sample> Record(GameModeKind mode) {
    std::vector<Sample> samples;
    MatchBench host({.Mode = mode});
    host.Game().NetEventSender = [&](const NetWriter& event) { samples.push_back({event.ToArray(), true}); };
    for (int frame = 0; frame < 1500; ++frame) {
        host.Frame();
        // Events are recorded whenever they occur, states only in every 30th frame. Frames 0 to
        // 1470 give 50 states, so Spoil always has something to pick from.
        if (frame % 30 != 0) continue;
        NetWriter state;
        host.Game().NetWrite(state);
        samples.push_back({state.ToArray(), false});
    }
    // The sender refers to the local list, so it has to go before the function returns.
    host.Game().NetEventSender = nullptr;
    return samples;
}

Sample Spoil(const std::vector<Sample>& samples) {
    const auto byte = [] { return static_cast<std::uint8_t>(Random::Range(0, 256)); };
    Sample sample = samples[static_cast<std::size_t>(Random::Range(0, static_cast<int>(samples.size())))];
    const int length = static_cast<int>(sample.Message.size());
    // Range leaves out its upper end, so the first two cases get a quarter of the draws each and
    // changed bytes get the other half.
    switch (Random::Range(0, 4)) {
    case 0: // random bytes, often with a valid event type in front
        // Up to 399 bytes that have nothing to do with the sample. A coin toss decides whether
        // they are read as an event or as a state.
        sample = {Bytes(static_cast<std::size_t>(Random::Range(0, 400))), Random::Range(0, 2) == 0};
        for (std::uint8_t& at : sample.Message) at = byte();
        if (!sample.Message.empty()) sample.Message[0] = static_cast<std::uint8_t>(Random::Range(0, 8));
        break;
    case 1: // a truncated message
        // The + 1 allows the full length too, in which case the message stays valid.
        sample.Message.resize(static_cast<std::size_t>(Random::Range(0, length + 1)));
        break;
    default: // a few changed bytes, some of them with extreme values
        // Makes one to seven changes, which may hit the same byte twice. An empty message has no
        // byte to change and stays empty.
        for (int change = Random::Range(1, 8); length > 0 && change > 0; --change)
            sample.Message[static_cast<std::size_t>(Random::Range(0, length))] =
                Random::Range(0, 3) == 0 ? std::uint8_t{0xFF} : byte();
    }
    return sample;
}

std::string Check(const MatchBench& client) {
    for (const NorbleBody* body : client.Norbles) {
        // One test of a sum covers all its parts: NaN and infinity survive an addition, and
        // infinity minus infinity gives NaN.
        const Vec2 sum = body->Position + body->Velocity;
        if (!std::isfinite(sum.x + sum.y + body->Radius + body->EffectiveMass())) return "a body is nowhere";
    }
    for (const Pushable* prop : client.World.Pushables)
        if (!std::isfinite(prop->Position.x + prop->Position.y)) return "a prop is nowhere";
    for (const Obstacle* obstacle : client.World.Obstacles)
        if (!std::isfinite(obstacle->A.x + obstacle->A.y + obstacle->B.x + obstacle->B.y))
            return "an obstacle is nowhere";
    // However damaged the state is, the ranking must have as many entries as there are bodies.
    NorbleList ranking;
    client.Game().BuildRanking(client.Norbles, client.Round().Eliminated(), ranking);
    return ranking.size() == client.Norbles.size() ? "" : "the ranking lost someone";
}
} // namespace

std::string FuzzReplica(GameModeKind mode) {
    const char* wanted = std::getenv("QUORBEL_FUZZ_SECONDS");
    // A value of 0, or text that does not start with a number, gives no time at all, and the loop
    // is never entered.
    const std::chrono::duration<double> budget(wanted ? std::atof(wanted) : 1.0);
    const std::vector<Sample> samples = Record(mode);

    MatchBench client({.Mode = mode, .WithPlayer = true, .WithBots = false});
    client.Game().Replica = client.Round().Replica = true;
    for (NorbleBody* body : client.Norbles) body->Puppet = true;
    const auto start = std::chrono::steady_clock::now();
    for (int message = 0; std::chrono::steady_clock::now() - start < budget; ++message) {
        // The round starts over every 2000 messages, so a match that has ended does not stay that
        // way. With a frame for every eighth message, 13 frames fall into the countdown and the
        // other 237 come after the switch to Playing.
        if (message % 2000 == 0) client.Round().NetApplyState(RoundPhase::Countdown, 0, 0, 0, false, {});
        if (message % 2000 == 100) client.Round().NetApplyState(RoundPhase::Playing, 0, 60, 0, false, {});
        const Sample sample = Spoil(samples);
        NetReader reader(sample.Message);
        try {
            if (sample.IsEvent)
                client.Game().NetEvent(reader);
            else
                client.Game().NetRead(reader);
        } catch (const NetReadError&) {
        }
        // Up to eight damaged messages pile up before a frame has to cope with them. The number in
        // the result is that of the last one, so an earlier one may be the cause.
        if (message % 8 != 0) continue;
        client.Frame();
        // Nobody reads this state. Writing it shows whether the writer copes with the values that
        // the damaged messages left behind.
        NetWriter state;
        client.Game().NetWrite(state);
        if (const std::string broken = Check(client); !broken.empty())
            return fmt::format("{} after message {}", broken, message);
    }
    return "";
}
