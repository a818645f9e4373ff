/*
 * Turns a player into message fields, a name for the screen, and a text map of name and look.
 */
#include "game/net/session/NetPeer.h"

#include "game/net/NetRecord.h"
#include "game/online/PlayerSafety.h"
#include "game/online/PublicLook.h"

namespace {
constexpr int LongestText = 64; // limit for texts about a player, in bytes
}

// IsLocal isn't among the fields, so ReadPeers sets it on each client by comparing ids.
void NetPeer::Describe(NetFields& field) {
    field.ULong(ClientId);
    for (std::string* text : {&PlayerId, &Name, &Style, &Color}) field.String(*text, LongestText);
    field.UShort(Level, 1);
    for (std::string* worn : {&Outfit.Hat, &Outfit.Accessory, &Outfit.Eyes, &Outfit.Mouth, &Outfit.Skin})
        field.String(*worn, LongestText);
    field.Bool(IsHost);
}

std::string NetPeer::DisplayName() const { return PlayerSafety::DisplayName(Name, PlayerId); }

TextMap NetPeer::ToMap() const {
    // The name goes in as chosen, without passing through DisplayName.
    TextMap map{{"name", Name}};
    PublicLook{Style, Color, Level, Outfit}.Write(map);
    return map;
}
