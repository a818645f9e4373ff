#pragma once

#include "engine/base/Math.h"

#include <string>

class RectTransform;
struct BotProfile;
struct LobbySeat;
struct RoomMember;

// What one sees of a seat: who sits there, a bot, a lock, an invitation, or a place for somebody. A room without seats
// has none; its members take the places in their order.
namespace SeatCard {
inline constexpr Vec2 Size{218, 214};

std::string Describe(const LobbySeat* seat, const RoomMember* member); // another text: it looks different
void Build(RectTransform& slot, const LobbySeat* seat, const RoomMember* member);
// Who sits on a bot's seat: always the same one.
const BotProfile& BotOn(int seat);
void PopIn(RectTransform& slot, float delay); // seconds
} // namespace SeatCard
