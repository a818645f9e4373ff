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

// Another player's device, in the same test as the game's own session: it joins that, or hosts it.
class NetGuest {
public:
    explicit NetGuest(std::string name = "Ada");
    ~NetGuest(); // leaves with a goodbye

    bool Join(int port); // with the request below; false when it was refused
    int Host();          // lets everybody in; returns its port
    // To the host, or to every client.
    void Say(MessageName name, const NetWriter& message, NetDelivery delivery = NetDelivery::Reliable);
    // The latest of that name; none when none came.
    const std::vector<std::uint8_t>* Last(MessageName name) const;

    JoinRequest Request;
    std::map<MessageName, std::vector<std::vector<std::uint8_t>>> Heard;
    std::optional<std::string> End; // why the line ended
    std::vector<std::uint64_t> Clients;
    Transport Line; // last: its callbacks use the others
};
