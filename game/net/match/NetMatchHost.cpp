/*
 * Runs the host's side of a networked match: it turns messages from clients into input for their
 * creatures and decides when snapshots and round states go out. Handlers on the link only store
 * the latest wishes in the players map, except for dashes, abilities and leaving, which act at
 * once. ApplyInputs then copies the wishes to the creatures each frame, and Tick sends the
 * results. A client's entry lives until TakeOver removes it, and from then on its messages find no
 * player and have no effect.
 */
#include "game/net/match/NetMatchHost.h"

#include "game/core/Match.h"
#include "game/core/Plane.h"
#include "game/net/match/NetEvents.h"
#include "game/net/match/NetLink.h"

#include <algorithm>

namespace {
constexpr float LongestSilence = 1.5f; // seconds without input from a client after which its creature stops

// The skill of a bot that takes over for a player; it grows with that player's level.
constexpr float BasicSkill = 0.5f, SkillPerLevel = 0.02f, MostSkill = 0.8f;
} // namespace

NetMatchHost::NetMatchHost(NetMatchSetup lineup, Match& played, NorbleWorld& place, NetLink& carrier)
    : setup(std::move(lineup)), match(&played), link(&carrier), world(&place) {
    // A seat is an index into both lists, so the loop stops at the end of the shorter one. Bots
    // and the host's own player get no entry, because no client steers them.
    for (std::size_t seat = 0; seat < std::min(setup.Entries.size(), match->Norbles.size()); ++seat) {
        const NetLineupEntry& entry = setup.Entries[seat];
        if (entry.IsBot || entry.ClientId == link->LocalId()) continue;
        match->Norbles[seat]->Remote = true;
        players.emplace(entry.ClientId, RemotePlayer{match->Norbles[seat]});
    }
    ListenToRound();
    ListenToWorld(place);
    ListenToBodies();
    ListenToClients();
    match->Round()->HoldCountdown = !players.empty();

    // Sent last, when the handlers are in place, so that a client's Ready can't arrive before
    // anyone listens for it.
    NetRecord::Write(writer, setup);
    link->SendToClients(NetProtocol::Setup, writer, NetDelivery::ReliableFragmented);
}

NetMatchHost::~NetMatchHost() {
    // This callback and the handlers on the link hold a bare pointer to this object, so they have
    // to be removed before it is gone.
    match->Game()->NetEventSender = nullptr;
    for (const char* name : {NetProtocol::Ready, NetProtocol::Input, NetProtocol::Act, NetProtocol::Leave})
        link->Unregister(name);
}

std::map<std::uint64_t, NorbleBody*> NetMatchHost::PeerNorbles() const {
    std::map<std::uint64_t, NorbleBody*> norbles;
    for (const auto& [client, player] : players) norbles.emplace(client, player.Body);
    return norbles;
}

// Receiving messages from clients

void NetMatchHost::ListenToClients() {
    link->Register(NetProtocol::Ready, [this](std::uint64_t client, NetReader& message) {
        RemotePlayer* player = Find(client);
        if (message.ReadInt() != setup.Generation || !player) return;
        player->Ready = true;
        stateChanged = true;
    });
    link->Register(NetProtocol::Input, [this](std::uint64_t client, NetReader& message) {
        const auto input = NetRecord::Read<NetInput>(message);
        RemotePlayer* player = Find(client);
        // Inputs that arrive late or twice are ignored. They don't reset the silence either, so
        // only news from the client keeps its creature moving.
        if (!player || NetProtocol::IsOld(input.Number, player->LastInput)) return;
        player->LastInput = input.Number;
        player->Move = Plane::AtMostUnit(input.Move);
        player->Thin = input.Thin;
        player->Silence = 0;
    });
    link->Register(NetProtocol::Act, [this](std::uint64_t client, NetReader& message) {
        const auto act = NetRecord::Read<NetAct>(message);
        if (RemotePlayer* player = Find(client)) Act(*player, act);
    });
    link->Register(NetProtocol::Leave, [this](std::uint64_t client, NetReader& message) {
        if (message.ReadInt() == setup.Generation) TakeOver(client);
    });
}

NetMatchHost::RemotePlayer* NetMatchHost::Find(std::uint64_t client) {
    const auto player = players.find(client);
    return player != players.end() ? &player->second : nullptr;
}

void NetMatchHost::Act(RemotePlayer& player, const NetAct& act) {
    if (act.Kind == static_cast<int>(NetProtocol::ActKind::Dash)) player.Body->TryDash(act.Aim);
    // The body itself decides whether the wish is granted. A kind that is neither of the two does
    // nothing.
    if (act.Kind == static_cast<int>(NetProtocol::ActKind::Ability)) player.Body->TryAbility(act.Aim);
}

void NetMatchHost::ApplyInputs(float dt) {
    // Finds players who have left, also those who were lost while the island was being built.
    std::vector<std::uint64_t> lost;
    // The clients are collected first because TakeOver removes entries from the map, which would
    // break a loop that is still running over it.
    for (const auto& [client, player] : players)
        if (!link->Find(client)) lost.push_back(client);
    for (const std::uint64_t client : lost) TakeOver(client);

    for (auto& [client, player] : players) {
        player.Silence += dt;
        // Until the limit the last known input goes on, which bridges lost messages: after 1
        // second of silence the creature still moves, after 1.6 seconds it stands still. The
        // player keeps the seat and steers again with the next input.
        const bool steers = player.Body->CanAct() && player.Silence <= LongestSilence;
        player.Body->MoveInput = steers ? player.Move : Vec2(0.0f);
        player.Body->WantsThin = steers && player.Thin;
    }
    ReleaseCountdown(dt);
}

void NetMatchHost::ReleaseCountdown(float dt) {
    RoundManager& round = *match->Round();
    if (!round.HoldCountdown) return;
    holdTimer -= dt;
    // Also true when no players are left, so the countdown doesn't wait for someone who has gone.
    // A client that never reports Ready delays it only until holdTimer runs out.
    const bool allReady = std::ranges::all_of(players, [](const auto& entry) { return entry.second.Ready; });
    if (!allReady && holdTimer > 0) return;
    round.HoldCountdown = false;
    stateChanged = true;
}

void NetMatchHost::TakeOver(std::uint64_t client) {
    // Taking the entry out first makes a second call harmless, for example when a client sends
    // Leave and its connection then ends.
    const auto left = players.extract(client);
    if (!left) return;
    NorbleBody& body = *left.mapped().Body;
    body.Remote = false;
    body.MoveInput = Vec2(0.0f);
    body.WantsThin = false;
    if (ForfeitOnLeave) {
        match->Round()->Forfeit(&body);
        PlayerForfeited(body);
        return;
    }
    const int seat = IndexOf(&body);
    const int level = setup.Entries[static_cast<std::size_t>(seat)].LookLevel;
    // Level 10 gives 0.5 + 0.02 * 10 = 0.7. From level 15 on the limit of 0.8 applies.
    const float skill = BasicSkill + SkillPerLevel * static_cast<float>(level);
    match->Bots.push_back(match->MakeBot(body, std::min(skill, MostSkill)));
    Tell(NetEvents::BotTakeover{seat});
    BotTookOver(body);
}

// Sending snapshots and states to the clients

void NetMatchHost::Tick(float dt) {
    snapshotTimer -= dt;
    if (snapshotTimer <= 0) {
        snapshotTimer = NetProtocol::SnapshotInterval;
        SendSnapshot();
    }
    stateTimer -= dt;
    // A change is sent in the next Tick without waiting for the timer. Several changes in one
    // frame share one message, and the flag starts as true, so the first Tick sends a state.
    if (stateTimer <= 0 || stateChanged) {
        stateChanged = false;
        stateTimer = NetProtocol::StateInterval;
        SendRoundState();
    }
}

void NetMatchHost::SendEnd() {
    writer.Reset();
    writer.WriteInt(setup.Generation);
    link->SendToClients(NetProtocol::End, writer, NetDelivery::Reliable);
}
