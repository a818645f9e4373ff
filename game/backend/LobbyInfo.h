#pragma once

#include "game/backend/TextMap.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct LobbyMember {
    std::string PlayerId;
    bool IsHost = false;
    TextMap Data; // the member's look and whether they are ready

    std::string Get(std::string_view key, std::string_view fallback = {}) const { return Data.Get(key, fallback); }
    bool operator==(const LobbyMember&) const = default;
};

struct LobbySeat {
    static constexpr std::string_view Member = "member", Open = "open", Bot = "bot", Locked = "locked",
                                      Invited = "invited";
    int Index = 0;
    std::string State{Open};
    std::string PlayerId; // the player on this seat, if any
    std::string InviteId;
    std::string InviteePlayerId;
    std::string InviteeName;
    std::int64_t InviteExpiresUtc = 0;

    bool operator==(const LobbySeat&) const = default;
};

// An invited player's answer, as reported to the host of the room.
struct LobbyNotice {
    std::string Name;
    std::string Outcome; // the player's answer: "accepted" or "declined"
    std::int64_t AtUtc = 0;

    bool operator==(const LobbyNotice&) const = default;
};

// A room where players gather before a match.
struct LobbyInfo {
    std::string Id;
    std::string Code; // the code that other players enter to join the room
    std::string Name;
    std::string HostId;
    int MaxPlayers = 0;
    bool IsPrivate = false;
    std::vector<LobbyMember> Members;
    TextMap Data;
    std::int64_t UpdatedUtc = 0;
    int LevelMin = 0;
    int LevelMax = 0;
    std::string Fill = "mode"; // how free places are filled: "mode" as the game mode says, "slots" as the seats say
    std::vector<LobbySeat> Seats;
    std::vector<LobbyNotice> Notices; // answers to invitations, oldest first

    bool HasSeats() const { return !Seats.empty(); }
    const LobbySeat* Seat(int index) const;
    int BotSeats() const;
    std::string Get(std::string_view key, std::string_view fallback = {}) const { return Data.Get(key, fallback); }
    const LobbyMember* Find(std::string_view playerId) const;
    bool IsHostedBy(std::string_view playerId) const { return !playerId.empty() && HostId == playerId; }
    bool operator==(const LobbyInfo&) const = default;
};
