/*
 * Runs FuzzReplica once for each mode id that rooms offer; ModeCatalog must know each id, as the
 * found entry is dereferenced at once.
 */
#include "game/online/rooms/RoomSession.h"
#include "game/player/ModeCatalog.h"
#include "tests/game/support/ReplicaFuzz.h"

#include <gtest/gtest.h>

namespace {
class HostileHost : public testing::TestWithParam<std::string> {};

TEST_P(HostileHost, CannotHurtAClient) { EXPECT_EQ(FuzzReplica(ModeCatalog::Find(GetParam())->Kind), ""); }

INSTANTIATE_TEST_SUITE_P(Modes, HostileHost, testing::ValuesIn(RoomSession::RoomModeIds()));
} // namespace
