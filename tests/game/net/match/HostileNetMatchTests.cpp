/*
 * Feeds randomly damaged copies of real messages to a server and a client in a running match, once
 * for each room mode. An undisturbed stretch of play first records the messages, then the copies
 * are spoiled and delivered until the time is up. Now and then a frame is run, after which the
 * creatures must still have finite numbers.
 */
#include "engine/base/Random.h"
#include "game/online/rooms/RoomSession.h"
#include "tests/game/support/NetMatchBench.h"
#include "tests/game/support/Spoil.h"

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <gtest/gtest.h>

namespace {
using Bytes = std::vector<std::uint8_t>;

// Adds the values up, because a NaN or an infinity in one of them keeps the sum from being finite.
bool IsSound(const NetMatchBench::Side& side) {
    for (const NorbleBody* body : side.Played->Norbles) {
        const Vec2 sum = body->Position + body->Velocity + body->MoveInput + body->Facing;
        if (!std::isfinite(sum.x + sum.y + body->Radius)) return false;
    }
    return true;
}

class HostileNetMatch : public testing::TestWithParam<std::string> {};

// Sends damaged messages for half a second, or for QUORBEL_FUZZ_SECONDS. Run this with the sanitizers too.
TEST_P(HostileNetMatch, HurtsNobody) {
    NetMatchBench net({.Mode = GetParam(), .Clients = 2});
    net.Run(12);
    const char* wanted = std::getenv("QUORBEL_FUZZ_SECONDS");
    const std::chrono::duration<double> budget(wanted ? std::atof(wanted) : 0.5);
    const auto start = std::chrono::steady_clock::now();
    const auto recorded = net.Recorded; // a copy of the undamaged messages; more are recorded during the test
    for (int round = 0; std::chrono::steady_clock::now() - start < budget; ++round) {
        for (const auto& [name, messages] : recorded) {
            const Bytes message = Spoil(messages[static_cast<std::size_t>(Random::Range(0, std::ssize(messages)))]);
            const bool isRareSetup = name == NetProtocol::Setup && round % 50 != 0; // rarely: each builds an island
            if (isRareSetup || (name == NetProtocol::Leave)) continue;
            // Both sides hear the same damaged bytes, whichever of them the message was meant for.
            net.Server.Link.Hear(1, name, message);
            net.Client(0).Link.Hear(0, name, message);
        }
        // Three of four rounds run no frame, so damaged messages pile up before the match deals
        // with them.
        if (round % 4 != 0) continue;
        net.Frame();
        ASSERT_TRUE(IsSound(net.Server)) << "after round " << round;
        ASSERT_TRUE(IsSound(net.Client(0))) << "after round " << round;
    }
}

INSTANTIATE_TEST_SUITE_P(Modes, HostileNetMatch, testing::ValuesIn(RoomSession::RoomModeIds()));
} // namespace
