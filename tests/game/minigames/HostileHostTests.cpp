#include "tests/game/support/ReplicaFuzz.h"

#include <gtest/gtest.h>

namespace {
class HostileHost : public testing::TestWithParam<GameModeKind> {};

TEST_P(HostileHost, CannotHurtAClient) { EXPECT_EQ(FuzzReplica(GetParam()), ""); }

INSTANTIATE_TEST_SUITE_P(Modes, HostileHost,
                         testing::Values(GameModeKind::Sumo, GameModeKind::DropGrab, GameModeKind::Race,
                                         GameModeKind::HotPotato, GameModeKind::KingOfHill, GameModeKind::HexFall,
                                         GameModeKind::Soccer));
} // namespace
