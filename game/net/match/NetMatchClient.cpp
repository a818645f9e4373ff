#include "game/net/match/NetMatchClient.h"

#include "engine/base/Log.h"
#include "game/core/Match.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"
#include "game/core/Pushable.h"
#include "game/look/NorbleRenderer.h"
#include "game/net/match/NetLink.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
// How fast shown bodies, props and directions approach the host's, per second.
constexpr float BodyRate = 16, PropRate = 14, TurnRate = 25;
constexpr float LongestGuess = 0.25f; // longest time in seconds for which a movement is predicted
constexpr float LargestGap = 3;       // from this distance to the host's position on, things jump there; in units
constexpr float LeastMoveChange = 0.02f;
// Smallest radius of a body, and the largest change of a radius per snapshot.
constexpr float LeastRadius = 0.3f, RadiusStep = 0.05f;
// Snapshots and events are sent over separate channels. An older snapshot that arrives late must not undo an event.
constexpr float OvertakenFor = 0.12f; // seconds after an event in which snapshots may be outdated
} // namespace

using Plane::LengthSquared;

NetMatchClient::NetMatchClient(NetMatchSetup received, Match& played, NorbleWorld& place, NetLink& carrier)
    : setup(std::move(received)), match(&played), world(&place), link(&carrier), targets(played.Norbles.size()) {
    match->Round()->Replica = match->Game()->Replica = true;
    for (NorbleBody* body : match->Norbles) body->Puppet = true;
    if (NorbleBody* player = Player()) {
        const Ref<const Referable> self(this);
        player->DashRequested.Add(self, [this](Vec2 direction) {
            SendAct(NetProtocol::ActKind::Dash, direction);
            asksToDash = true;
            if (Player()->Visual)
                // Poke the creature at once as feedback for the player; the dash itself comes from the host.
                Player()->Visual->Poke(-direction, 0.6f);
        });
        player->AbilityRequested.Add(self, [this](Vec2 aim) { SendAct(NetProtocol::ActKind::Ability, aim); });
    }
    link->Register(NetProtocol::Snapshot, [this](std::uint64_t, NetReader& message) { ReadSnapshot(message); });
    link->Register(NetProtocol::Round, [this](std::uint64_t, NetReader& message) { ReadRound(message); });
    link->Register(NetProtocol::Event, [this](std::uint64_t, NetReader& message) { ReadEvent(message); });
    writer.WriteInt(setup.Generation);
    link->SendToHost(NetProtocol::Ready, writer, NetDelivery::Reliable);
}

NetMatchClient::~NetMatchClient() {
    for (const char* name : {NetProtocol::Snapshot, NetProtocol::Round, NetProtocol::Event}) link->Unregister(name);
}

NorbleBody* NetMatchClient::Norble(int seat) const {
    const bool exists = seat >= 0 && seat < static_cast<int>(match->Norbles.size());
    return exists ? match->Norbles[static_cast<std::size_t>(seat)] : nullptr;
}
NorbleBody* NetMatchClient::Player() const { return match->Player(); }
CameraRig* NetMatchClient::Rig() const { return &match->Round()->Rig(); }

// What the client does in every frame

void NetMatchClient::Tick(float dt) {
    sinceState += dt;
    for (std::size_t seat = 0; seat < targets.size(); ++seat) {
        NorbleBody& body = *match->Norbles[seat];
        targets[seat].SinceEvent += dt;
        body.PuppetTick(dt);
        if (body.State == NorbleState::Gone) continue;
        if (body.State == NorbleState::Active && targets[seat].Valid) {
            Follow(targets[seat], body.Position, body.Velocity, dt, BodyRate);
            body.Facing = Plane::TurnToward(body.Facing, targets[seat].Facing, 1 - std::exp(-TurnRate * dt));
        }
        body.SyncTransform();
    }
    for (std::size_t index = 0; index < std::min(propTargets.size(), world->Pushables.size()); ++index) {
        Pushable& prop = *world->Pushables[index];
        if (!prop.Active || prop.Falling()) continue;
        Follow(propTargets[index], prop.Position, prop.Velocity, dt, PropRate);
        prop.Roll(dt);
        prop.SyncTransform();
    }
    world->TickZonesOnly(dt);
    SendInput(dt);
}

void NetMatchClient::Follow(Target& target, Vec2& position, Vec2& velocity, float dt, float rate) const {
    if (!target.Valid) return;
    target.Age += dt;
    const Vec2 guess = target.Position + target.Velocity * std::min(target.Age, LongestGuess);
    const float share = 1 - std::exp(-rate * dt);
    position = LengthSquared(guess - position) > LargestGap * LargestGap ? guess : glm::mix(position, guess, share);
    velocity = glm::mix(velocity, target.Velocity, share);
}

// Sending the local player's input to the host

void NetMatchClient::SendInput(float dt) {
    const NorbleBody* player = Player();
    if (!player) return;
    inputTimer -= dt;
    const bool changed = player->WantsThin != lastThin
                         || LengthSquared(player->MoveInput - lastMove) > LeastMoveChange * LeastMoveChange;
    if (!changed && inputTimer > 0) return;
    inputTimer = NetProtocol::InputInterval;
    lastMove = player->MoveInput;
    lastThin = player->WantsThin;
    inputNumber = inputNumber % 65535 + 1;
    writer.Reset();
    NetRecord::Write(writer, NetInput{inputNumber, Plane::AtMostUnit(lastMove), lastThin});
    link->SendToHost(NetProtocol::Input, writer, NetDelivery::UnreliableSequenced);
}

void NetMatchClient::SendAct(NetProtocol::ActKind kind, Vec2 aim) {
    writer.Reset();
    NetRecord::Write(writer, NetAct{static_cast<int>(kind), aim});
    link->SendToHost(NetProtocol::Act, writer, NetDelivery::Reliable);
}

void NetMatchClient::SendLeave() {
    writer.Reset();
    writer.WriteInt(setup.Generation);
    link->SendToHost(NetProtocol::Leave, writer, NetDelivery::Reliable);
}

// Receiving snapshots and states from the host

void NetMatchClient::ReadSnapshot(NetReader& message) {
    const auto snapshot = NetRecord::Read<NetSnapshot>(message);
    if (NetProtocol::IsOld(snapshot.Number, lastSnapshot)) return;
    lastSnapshot = snapshot.Number;
    for (std::size_t seat = 0; seat < std::min(snapshot.Bodies.size(), targets.size()); ++seat)
        ApplyBody(seat, snapshot.Bodies[seat]);
    propTargets.resize(std::min(snapshot.Props.size(), world->Pushables.size()));
    for (std::size_t index = 0; index < propTargets.size(); ++index) ApplyProp(index, snapshot.Props[index]);
}

void NetMatchClient::ApplyBody(std::size_t seat, const NetSnapshot::Body& told) {
    NorbleBody& body = *match->Norbles[seat];
    Target& target = targets[seat];
    if (told.State != body.State && target.SinceEvent < OvertakenFor) return;
    body.NetApplyState(told.State);
    if (told.State != NorbleState::Active) {
        target.Valid = false;
        return;
    }
    NorbleMotion motion = told.Motion;
    if (target.Valid) { // move smoothly; without a previous target, the creature appears at the new position at once
        motion.Position = body.Position;
        motion.Velocity = body.Velocity;
        motion.Facing = body.Facing;
    }
    target = {told.Motion.Position, told.Motion.Velocity, told.Motion.Facing, 0, true, target.SinceEvent};
    body.NetApplyMotion(motion);
    body.NoCollide = told.NoCollide;
    if (told.Radius > LeastRadius) body.Radius += Clamp(told.Radius - body.Radius, -RadiusStep, RadiusStep);
    if (body.Ability)
        body.Ability->NetApply(told.AbilityCooldown, told.AbilityActive, told.Shielded, told.Charging, told.Aim);
}

void NetMatchClient::ApplyProp(std::size_t index, const NetSnapshot::Prop& told) {
    Pushable& prop = *world->Pushables[index];
    Target& target = propTargets[index];
    const bool glides = target.Valid && prop.Active;
    target = {.Position = told.Position, .Velocity = told.Velocity, .Valid = true};
    prop.NetApply(told.Active, told.Falling, glides ? prop.Position : told.Position,
                  glides ? prop.Velocity : told.Velocity);
}

void NetMatchClient::ReadRound(NetReader& message) {
    const auto state = NetRecord::Read<NetRoundState>(message);
    if (state.Generation != setup.Generation) return;
    sinceState = 0;
    RoundManager& round = *match->Round();
    round.HoldCountdown = state.Held;
    try {
        match->Game()->NetRead(message);
    } catch (const NetReadError& error) { // the round can go on without the game's state
        if (!std::exchange(missesStates, true))
            Log::Warning(fmt::format("[Quorbel] Oyun durumu okunamadı: {}", error.what()));
    }
    if (state.Phase == RoundPhase::Countdown && round.Phase() != RoundPhase::Countdown)
        targets.assign(targets.size(), {}); // forget the old positions: in a new round, everyone starts somewhere else
    round.NetApplyState(state.Phase, state.PhaseTime, state.TimeLeft, state.PlayTime, state.TimeUp, state.Action);
}
