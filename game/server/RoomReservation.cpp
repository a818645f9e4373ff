/*
 * Turns the reservation from a heartbeat answer into the server's held room, and opens the server
 * again afterwards. ApplyReservation checks the offer and hands it to Take, which stores it, makes
 * its code the one NetSession requires, and kicks connected peers who don't belong. EndReservation
 * undoes this and fires Ended last, when listeners already see an open server.
 */
#include "game/server/RoomReservation.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Unicode.h"
#include "game/backend/rest/ApiJson.h"
#include "game/net/match/NetLineup.h"
#include "game/net/session/NetSession.h"
#include "game/player/ModeCatalog.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr std::size_t LongestName = 64; // longest id or code in bytes; longer ones would not fit into network messages

std::string EpochNote(int epoch) { return epoch > 0 ? fmt::format(" #{}", epoch) : std::string(); }
} // namespace

void RoomReservation::ApplyReservation(const JsonValue& offer, bool inLobby, bool countsDown, int maxPlayers) {
    if (!offer.IsObject()) {
        if (inLobby) EndReservation();
        return;
    }
    const std::string match = ApiJson::String(offer, "id");
    const std::string code = Unicode::ToUpper(Unicode::Trim(ApiJson::String(offer, "room")));
    if (match.empty() || code.empty() || std::max(match.size(), code.size()) > LongestName) return;
    // The same offer may come again: for the held match it changes nothing, so Since keeps its
    // first value. The id of a finished match can't bring its room back.
    if (IsFor(match) || NetSession::IsFinishedMatch(match) || !(inLobby || countsDown)) return;
    // Counts are limited to the server's size: with maxPlayers 8, 12 expected players become 8,
    // and 0 become 1.
    const bool fills = ApiJson::String(offer, "fill") == "slots";
    Take({.Match = match,
          .Code = code,
          .Mode = &NetLineup::Playable(ModeCatalog::Find(ApiJson::String(offer, "mode"))),
          .Epoch = ApiJson::Int(offer, "epoch"),
          .Expected = std::clamp(ApiJson::Int(offer, "expected", 1), 1, maxPlayers),
          .Bots = fills ? std::clamp(ApiJson::Int(offer, "bots"), 0, maxPlayers) : -1,
          .Since = Clock::RealTime()});
}

void RoomReservation::Take(Room room) {
    held = std::move(room);
    NetSession::RequiredRoom = held->Code;
    Log::Info(fmt::format("[Quorbel] Sunucu: oda {} için ayrıldı ({}, {} oyuncu bekleniyor, {}, maç {}{})", held->Code,
                          held->Mode->Id, held->Expected,
                          held->Bots < 0 ? std::string("botlar moda göre") : fmt::format("{} bot", held->Bots),
                          held->Match, EpochNote(held->Epoch)));
    // Peers may have connected before the room was set, so they are checked now. Even the right
    // code doesn't help a peer whose own match is already finished.
    for (const NetPeer& peer : NetSession::RemotePeers()) {
        if (!Unicode::EqualsIgnoringCase(NetSession::RoomOf(peer.ClientId), held->Code))
            NetSession::Kick(peer.ClientId, "room");
        else if (NetSession::IsFinishedMatch(NetSession::MatchOf(peer.ClientId)))
            NetSession::Kick(peer.ClientId, "room_over");
    }
}

void RoomReservation::EndReservation() {
    if (!held) return;
    Log::Info(fmt::format("[Quorbel] Sunucu: oda {} bitti (maç {}), sunucu yeniden açık", held->Code, held->Match));
    // Copy the id before the reset, which destroys the room that owns it.
    done = held->Match;
    NetSession::FinishMatch(done);
    held.reset();
    NetSession::RequiredRoom.clear();
    Ended();
}
