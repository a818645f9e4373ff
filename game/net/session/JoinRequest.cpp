#include "game/net/session/JoinRequest.h"

#include "game/net/NetRecord.h"
#include "game/net/session/NetSession.h"

namespace {
constexpr int LongestCode = 64;     // limit for the ids and codes in a request, in bytes
constexpr int LongestTicket = 2048; // limit for the ticket in bytes; tickets are long because the server signs them
} // namespace

void JoinRequest::Describe(NetFields& field) {
    field.UShort(Version);
    if (Version != NetSession::ProtocolVersion) return;
    Player.Describe(field);
    if (field.HasMore()) field.String(Room, LongestCode);
    if (field.HasMore()) field.String(Ticket, LongestTicket);
    if (field.HasMore()) field.String(Match, LongestCode);
}
