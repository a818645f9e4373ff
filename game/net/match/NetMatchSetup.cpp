/*
 * Fixes the order in which a match setup and its seats travel between host and clients, and finds
 * the seat that a client plays.
 */
#include "game/net/match/NetMatchSetup.h"

#include "game/net/match/NetProtocol.h"

#include <algorithm>

namespace {
constexpr int LongestName = 96, LongestId = 64; // limits for texts, in bytes
}

void NetLineupEntry::Describe(NetFields& field) {
    field.Bool(IsBot);
    field.ULong(ClientId);
    field.String(Name, LongestName);
    field.String(Style, LongestId);
    field.String(Color, LongestId);
    field.Byte(Level, 1);
    field.Byte(LookLevel, 1);
    field.Bool(Variant);
    for (std::string* worn : {&Outfit.Hat, &Outfit.Accessory, &Outfit.Eyes, &Outfit.Mouth, &Outfit.Skin})
        field.String(*worn, LongestId);
    field.Unit(Skill);
}

void NetMatchSetup::Describe(NetFields& field) {
    field.String(ModeId, LongestId);
    field.Int(Seed);
    field.Int(Generation);
    field.List(Entries, NetProtocol::MostSeats);
    // Comes last because it's optional: if a message ends after the entries, Match keeps the value
    // it had.
    if (field.HasMore()) field.String(Match, LongestId);
}

int NetMatchSetup::IndexOfClient(std::uint64_t clientId) const {
    // Bots can have id 0 too, so without the IsBot test a bot in seat 0 would be taken for the
    // host's own player.
    const auto seat = std::find_if(Entries.begin(), Entries.end(), [clientId](const NetLineupEntry& entry) {
        return !entry.IsBot && entry.ClientId == clientId;
    });
    return seat != Entries.end() ? static_cast<int>(seat - Entries.begin()) : -1;
}
