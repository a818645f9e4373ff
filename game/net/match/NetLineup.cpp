/*
 * Decides the seats of a network match and turns them into creatures. Build gathers entries for
 * the host, the other players and bots, and Spawn later creates one creature per entry. Snapshots
 * match bodies by their place in the list, so the host and all clients must spawn from the same
 * entries in the same order. Build may pick a random seed, so its result has to be shared, not
 * built anew on each device.
 */
#include "game/net/match/NetLineup.h"

#include "engine/base/Random.h"
#include "game/core/BotRoster.h"
#include "game/core/Match.h"
#include "game/net/match/NetLink.h"
#include "game/net/match/NetProtocol.h"
#include "game/net/session/NetPeer.h"
#include "game/online/PlayerSafety.h"
#include "game/player/ModeCatalog.h"
#include "game/player/cosmetics/SkinCatalog.h"

#include <algorithm>
#include <limits>

namespace {
constexpr int UsualPlayers = 8, FewestPlayers = 2;
constexpr int LevelsPerLook = 6, MostLooks = 9; // for players beyond these looks, only the level is known

NetLineupEntry EntryOf(const Seat& seat) {
    return {.IsBot = seat.Driver == SeatDriver::Bot,
            .Name = seat.NameKey,
            .Style = seat.Class,
            .Color = seat.Color,
            .Level = seat.Level,
            .LookLevel = seat.LookLevel,
            .Variant = seat.Variant,
            .Outfit = seat.Outfit,
            .Skill = seat.Skill};
}

bool IsOfRoster(std::string_view nameKey) {
    return std::ranges::any_of(BotRoster::All(), [&](const BotProfile& bot) { return bot.NameKey == nameKey; });
}

// Returns the text key of a bot's name. All other names are used literally.
std::string NameKeyOf(const NetLineupEntry& entry, const NetLink& link) {
    // Only names in the roster count as text keys, even for bots.
    if (entry.IsBot && IsOfRoster(entry.Name)) return entry.Name;
    // A player who has already left has no peer; the name is then passed on with an empty player
    // ID.
    const NetPeer* peer = entry.IsBot ? nullptr : link.Find(entry.ClientId);
    return "=" + PlayerSafety::DisplayName(entry.Name, peer ? std::string_view(peer->PlayerId) : std::string_view());
}
} // namespace

const ModeDef& NetLineup::Playable(const ModeDef* wanted) {
    // The first mode is the fallback, so the catalog must not be empty.
    return wanted && wanted->SupportsQuickPlay() ? *wanted : ModeCatalog::Modes().front();
}

NetLineupEntry NetLineup::LocalEntry(bool equal) {
    // The leading :: picks the helper for seats above; without it, only NetLineup::EntryOf, which
    // takes a peer, would be found.
    NetLineupEntry entry = ::EntryOf(Seat::OfPlayer(equal));
    entry.Name = PlayerSafety::SafeOwnName();
    return entry;
}

NetLineupEntry NetLineup::EntryOf(const NetPeer& peer, bool equal) {
    NetLineupEntry entry;
    if (peer.IsLocal) {
        entry = LocalEntry(equal);
    } else {
        // Levels 0 to 5 give look 1, level 13 gives 13 / 6 + 1 = 3, and levels from 48 on give
        // look 9.
        const int look = std::clamp(peer.Level / LevelsPerLook, 0, MostLooks - 1) + 1;
        // Style and color come from another device, so IDs missing from the catalog are replaced
        // by defaults. In modes with equal stats, the level is 1 but the look still shows the
        // player's progress.
        entry = {.Name = peer.Name,
                 .Style = SkinCatalog::FindStyle(peer.Style) ? peer.Style : std::string(SkinCatalog::DefaultStyle),
                 .Color = SkinCatalog::FindColor(peer.Color) ? peer.Color : SkinCatalog::Colors().front().Id,
                 .Level = equal ? 1 : look,
                 .LookLevel = look,
                 .Outfit = peer.Outfit};
    }
    // Set for local and remote players alike, since Spawn finds the device's own seat by this ID.
    entry.ClientId = peer.ClientId;
    entry.Skill = 0.7f;
    if (entry.Name.empty()) entry.Name = "Norble";
    return entry;
}

NetMatchSetup NetLineup::Build(const ModeDef& mode, int seed, int bots, const std::vector<NetPeer>& peers,
                               bool dedicated) {
    const bool equal = mode.NormalizedStats;
    NetMatchSetup setup{.ModeId = mode.Id,
                        .Seed = seed != 0 ? seed : Random::Range(1, std::numeric_limits<int>::max())};
    const auto host = std::ranges::find_if(peers, &NetPeer::IsHost);
    // Without a host among the peers, the local player takes the first seat, except on a dedicated
    // server, where nobody local plays.
    if (host != peers.end())
        setup.Entries.push_back(EntryOf(*host, equal));
    else if (!dedicated)
        setup.Entries.push_back(LocalEntry(equal));

    std::vector<NetLineupEntry> others;
    for (const NetPeer& peer : peers)
        if (!peer.IsHost) others.push_back(EntryOf(peer, equal));
    // A negative number of bots asks for the mode's own size, or 8 seats if the mode names fewer
    // than 2 players. Otherwise the bots are added to the players: 3 bots, a host and 2 others
    // want 6 seats.
    const auto wanted = bots < 0 ? (mode.Players < FewestPlayers ? UsualPlayers : mode.Players)
                                 : bots + static_cast<int>(others.size() + setup.Entries.size());
    // A single player with 0 bots wants 1 seat but gets 2, so a bot still joins. Players beyond
    // the last seat are left out.
    const auto seats = static_cast<std::size_t>(std::clamp(wanted, FewestPlayers, NetProtocol::MostSeats));
    for (NetLineupEntry& entry : others)
        if (setup.Entries.size() < seats) setup.Entries.push_back(std::move(entry));
    if (setup.Entries.size() == seats) return setup;
    for (const BotProfile& profile : BotRoster::TakeLineup(static_cast<int>(seats - setup.Entries.size())))
        if (setup.Entries.size() < seats) setup.Entries.push_back(::EntryOf(Seat::OfVaryingBot(profile, equal)));
    return setup;
}

void NetLineup::Spawn(Match& match, const NetMatchSetup& setup, const NetLink& link, bool hosting) {
    const int own = setup.IndexOfClient(link.LocalId());
    for (int index = 0; const NetLineupEntry& entry : setup.Entries) {
        // The index must advance for every entry, so it is counted in the comparison itself.
        const bool isPlayer = index++ == own;
        // Bots think only on the host. On a client nobody drives them, and their movement comes
        // from the host's snapshots.
        const SeatDriver bot = hosting ? SeatDriver::Bot : SeatDriver::Nobody;
        match.SpawnNorble({.NameKey = isPlayer ? "name.you" : NameKeyOf(entry, link),
                           .Class = entry.Style,
                           .Color = entry.Color,
                           .Level = entry.Level,
                           .LookLevel = entry.LookLevel,
                           .Variant = entry.Variant,
                           .Outfit = entry.Outfit,
                           .Driver = isPlayer      ? SeatDriver::Player
                                     : entry.IsBot ? bot
                                                   : SeatDriver::Remote,
                           .Skill = entry.Skill});
    }
}
