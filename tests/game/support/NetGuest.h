#pragma once

#include "engine/net/Transport.h"
#include "game/net/NetCodec.h"
#include "game/net/session/JoinRequest.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

// Runs frames of a millisecond until the condition holds. Returns false after this many seconds of them, which last
// longer on a busy machine.
bool NetFrames(const std::function<bool()>& until, float most = 5);
int FreePort(); // no other test gets it while this program runs

// The device of another player, in the same process as the game under test. It can join the game's session or host one.
class NetGuest {
public:
    explicit NetGuest(std::string name = "Ada");
    ~NetGuest(); // disconnects properly

    bool Join(int port); // sends Request; returns false when it was refused
    int Host();          // accepts every client; returns the port
    // Sends a message to the host, or to every client.
    void Say(MessageName name, const NetWriter& message, NetDelivery delivery = NetDelivery::Reliable);
    // The latest message with this name, or null.
    const std::vector<std::uint8_t>* Last(MessageName name) const;

    JoinRequest Request;
    std::map<MessageName, std::vector<std::vector<std::uint8_t>>> Heard;
    std::optional<std::string> End; // why the connection was closed
    std::vector<std::uint64_t> Clients;
    Transport Line; // must be the last member: its callbacks use the others
};
