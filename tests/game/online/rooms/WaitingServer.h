/*
 * Accepts whoever connects, remembers them as players and sends the whole list again whenever
 * somebody connects, is seated or leaves. Lobby states go out when the test calls Tell. A message
 * that cannot be sent throws, so a test does not wait for something that never left.
 */
#pragma once

#include "engine/net/Transport.h"
#include "game/net/session/JoinRequest.h"
#include "game/net/session/NetSession.h"
#include "game/online/rooms/ServerLobby.h"

#include <algorithm>
#include <fmt/format.h>

// A game server, controlled by the test, on which players wait for a match.
class WaitingServer {
public:
    WaitingServer() {
        // Runs before Connected. The player is added here, but the list is sent from Connected,
        // when the newcomer can be reached too.
        transport.Approve = [this](std::uint64_t client, Transport::Bytes request) -> Result<> {
            NetReader reader(request);
            Joined = NetRecord::Read<JoinRequest>(reader);
            // The id comes from the transport and replaces whatever the request contained, so
            // Leave can find the player by it.
            Joined.Player.ClientId = client;
            players.push_back(Joined.Player);
            return {};
        };
        transport.Connected = [this](std::uint64_t) { TellPlayers(); };
        // Port 0 lets the system choose a free port, which Address then reports.
        if (const Result<> listening = transport.Listen(0); !listening) throw std::runtime_error(listening.Error());
    }

    std::string Address() const { return fmt::format("127.0.0.1:{}", transport.Port()); }

    // Adds a player without a connection; the others merely see the name in their list.
    void Seat(NetPeer player) {
        players.push_back(std::move(player));
        TellPlayers();
    }
    // Removes the player from the list but does not cut the connection.
    void Leave(std::uint64_t clientId) {
        std::erase_if(players, [=](const NetPeer& player) { return player.ClientId == clientId; });
        TellPlayers();
    }
    void Tell(const ServerLobby& lobby) {
        NetWriter message;
        NetRecord::Write(message, lobby);
        Send(ServerLobby::Message, message);
    }
    void Close() { transport.Close(); }

    JoinRequest Joined; // the latest request to join

private:
    struct PlayerList {
        std::vector<NetPeer> Players;
        void Describe(NetFields& field) { field.List(Players); }
    };
    void TellPlayers() {
        NetWriter message;
        NetRecord::Write(message, PlayerList{players});
        Send(NetSession::PeersMessage, message);
    }
    void Send(const char* name, const NetWriter& message) {
        if (!transport.SendToClients(name, message.Bytes(), NetDelivery::Reliable))
            throw std::runtime_error("not sent");
    }

    Transport transport;
    std::vector<NetPeer> players;
};
