#include "game/net/session/JoinRequest.h"

#include "game/net/NetRecord.h"
#include "game/net/session/NetSession.h"

namespace {
constexpr int LongestCode = 64;     // limit for ids and codes, in bytes
constexpr int LongestTicket = 2048; // in bytes; the server signs tickets, so they are long
} // namespace

void JoinRequest::Describe(NetFields& field) {
    field.UShort(Version);
    if (Version != NetSession::ProtocolVersion) return;
    Player.Describe(field);
    if (field.HasMore()) field.String(Room, LongestCode);
    if (field.HasMore()) field.String(Ticket, LongestTicket);
    if (field.HasMore()) field.String(Match, LongestCode);
}
