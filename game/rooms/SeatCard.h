#pragma once

#include "engine/base/Math.h"

#include <string>

class RectTransform;
struct BotProfile;
struct LobbySeat;
struct RoomMember;

// Draws one seat of a room: a member, a bot, a lock, an invitation or a free place. In a room without seats `seat` is
// null, and the members fill the places in order.
namespace SeatCard {
inline constexpr Vec2 Size{218, 214};

// A text that changes whenever the seat must be drawn again.
std::string Describe(const LobbySeat* seat, const RoomMember* member);
void Build(RectTransform& slot, const LobbySeat* seat, const RoomMember* member);
// The bot shown on a seat. A seat always has the same one.
const BotProfile& BotOn(int seat);
void PopIn(RectTransform& slot, float delay); // scales the seat in after a delay in seconds
} // namespace SeatCard
