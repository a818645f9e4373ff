// Sends events of the match to the clients, each once, and its state at regular intervals.

#include "engine/base/Log.h"
#include "game/core/AbilityFx.h"
#include "game/core/AbilityZone.h"
#include "game/core/Match.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Obstacle.h"
#include "game/core/Pushable.h"
#include "game/net/match/NetEvents.h"
#include "game/net/match/NetLink.h"
#include "game/net/match/NetMatchHost.h"

#include <algorithm>

namespace {
// Impacts of exactly these strengths are still sent.
constexpr float FeltImpact = 1.5f, FeltWall = 3, FeltObstacle = 2.5f; // weaker impacts aren't sent to clients

// Very short vectors get the fallback, because normalizing a length of zero would divide by zero
// and send invalid numbers to the clients.
Vec2 DirectionOr(Vec2 way, Vec2 otherwise) { return glm::length(way) < 0.01f ? otherwise : glm::normalize(way); }
} // namespace

// The index is the seat by which both sides name a creature. Null and creatures outside this match
// give -1, which is sent as it is where an event may lack someone, such as a knockout that nobody
// is credited with.
int NetMatchHost::IndexOf(const NorbleBody* body) const {
    const auto found = std::ranges::find(match->Norbles, body);
    return body && found != match->Norbles.end() ? static_cast<int>(found - match->Norbles.begin()) : -1;
}

// Starts a message in the writer that all messages of this class share. It has to be filled and
// sent before the next one begins, which Tell does in one go. ReadEvent on the client expects the
// same order of generation and kind.
void NetMatchHost::BeginEvent(NetProtocol::Ev kind) {
    writer.Reset();
    writer.WriteInt(setup.Generation);
    writer.WriteByte(static_cast<int>(kind));
}

// Reliable, because an event is sent only once and no later message repeats it.
void NetMatchHost::SendEvent() { link->SendToClients(NetProtocol::Event, writer, NetDelivery::Reliable); }

void NetMatchHost::ListenToRound() {
    const Ref<const Referable> self(this);
    RoundManager& round = *match->Round();
    round.PhaseChanged.Add(self, [this](RoundPhase phase) {
        // The ending goes out at once, while the new phase waits for the next Tick to be sent with
        // the round state.
        if (phase == RoundPhase::Ending) TellEnding();
        stateChanged = true;
    });
    round.TimeUpHandled.Add(self, [this](TimeUpAction) { stateChanged = true; });
    round.NorbleEliminated.Add(self, [this](NorbleBody& body, std::string_view youKey, std::string_view otherKey) {
        Tell(NetEvents::Eliminated{IndexOf(&body), std::string(youKey), std::string(otherKey),
                                   IndexOf(match->Round()->KnockoutCrediter(&body))});
        stateChanged = true;
    });
    round.NorbleFell.Add(self, [this](NorbleBody& body, float) {
        // The order counts: the crediter is looked up while LastHitter is still set.
        Tell(NetEvents::Fell{IndexOf(&body), IndexOf(match->Round()->KnockoutCrediter(&body))});
        body.LastHitter = nullptr; // so that each hit is credited with only one knockout
    });
    // Wraps the game mode's own bytes in an event. The client unwraps them in ReadEvent and hands
    // them to its game mode.
    match->Game()->NetEventSender = [this](const NetWriter& event) { Tell(NetEvents::Game{event.ToArray()}); };
}

void NetMatchHost::TellEnding() {
    // Keeps the order of the list, because the client rebuilds its ranking from it.
    const auto seats = [this](const NorbleList& norbles) {
        std::vector<int> indices;
        for (const NorbleBody* norble : norbles) indices.push_back(IndexOf(norble));
        return indices;
    };
    const NorbleBody* winner = match->Round()->Winner();
    Log::Info(NetProtocol::ResultLine(IndexOf(winner)));
    Tell(NetEvents::Ending{seats(match->Round()->Ranking()), seats(match->Round()->Winners())});
}

void NetMatchHost::ListenToBodies() {
    const Ref<const Referable> self(this);
    // Covers the creatures that are in the match when this object is created. Each handler reads
    // the creature's values while the event is raised, so the clients get the position and speed
    // from the start of a fall, not from a later frame.
    for (NorbleBody* body : match->Norbles) {
        body->DashStarted.Add(self, [this](NorbleBody& norble, Vec2 direction) {
            Tell(NetEvents::DashStarted{IndexOf(&norble), direction});
        });
        body->FallStarted.Add(self, [this](NorbleBody& norble) {
            Tell(NetEvents::FallStarted{IndexOf(&norble), norble.FallBehind, norble.Position, norble.Velocity});
        });
        body->Vanished.Add(self, [this](NorbleBody& norble) { Tell(NetEvents::Vanished{IndexOf(&norble)}); });
        body->Respawned.Add(self, [this](NorbleBody& norble, Vec2 position) {
            Tell(NetEvents::Respawned{IndexOf(&norble), position, norble.GhostTimer});
        });
    }
    AbilityFx::Activated.Add(self, [this](NorbleBody& body, AbilityKind kind) { TellAbility(body, kind); });
}

// Tells the clients that a creature uses its ability. Skips creatures that don't belong to this match, because the
// event is raised for all.
void NetMatchHost::TellAbility(NorbleBody& body, AbilityKind kind) {
    const int seat = IndexOf(&body);
    if (seat < 0) return;
    const NorbleAbility* ability = body.Ability.get();
    // A meteor is reported in two steps. While it charges, the clients get an Ability event with
    // the aim; when the event is raised and it no longer charges, they get the launch.
    if (kind == AbilityKind::Meteor && ability && !ability->Charging()) return Tell(NetEvents::MeteorLaunched{seat});
    // A creature without an ability object has no aim, so its facing is sent.
    Tell(NetEvents::Ability{seat, ability ? ability->AimDirection() : body.Facing});
}

void NetMatchHost::ListenToWorld(NorbleWorld& place) {
    const Ref<const Referable> self(this);
    place.NorbleImpact.Add(self, [this](NorbleBody& a, NorbleBody& b, float impact, bool burst) {
        if (impact < FeltImpact) return;
        // The direction runs from A to B. If both are at almost the same place, (1, 0) is sent so
        // that the clients still get a usable normal.
        Tell(NetEvents::Impact{IndexOf(&a), IndexOf(&b), DirectionOr(b.Position - a.Position, {1, 0}), impact, burst});
    });
    place.NorbleHit.Add(self, [this](NorbleBody& hitter, NorbleBody& victim, float impact, bool burst) {
        // Not filtered by strength, unlike the impacts: the client applies its own limits and
        // shows a burst even for a weak hit.
        Tell(NetEvents::Hit{IndexOf(&hitter), IndexOf(&victim), impact, burst});
    });
    place.ShieldBlocked.Add(self, [this](NorbleBody& holder, NorbleBody& attacker) {
        Tell(NetEvents::ShieldBlocked{IndexOf(&holder), IndexOf(&attacker)});
    });
    place.WallImpact.Add(self, [this](NorbleBody& body, float impact) {
        if (impact >= FeltWall) Tell(NetEvents::WallImpact{IndexOf(&body), impact});
    });
    place.ObstacleImpact.Add(self, [this](NorbleBody& body, Obstacle& obstacle, float impact) {
        if (impact >= FeltObstacle) TellObstacleImpact(body, obstacle, impact);
    });
    place.ZoneAdded.Add(self, [this](AbilityZone& zone) { TellZone(zone); });
}

void NetMatchHost::TellObstacleImpact(const NorbleBody& body, const Obstacle& obstacle, float impact) {
    // Points from the nearest point of the obstacle to the creature's centre. If the two coincide,
    // there is no such direction and (0, 1) is used.
    const Vec2 outward = DirectionOr(body.Position - obstacle.ClosestPoint(body.Position), {0, 1});
    Tell(NetEvents::ObstacleImpact{IndexOf(&body), impact, outward});
}

void NetMatchHost::TellZone(const AbilityZone& zone) {
    // A zone without an owner is sent with seat -1.
    Tell(NetEvents::Zone{zone.Kind, IndexOf(zone.Owner.Get()), zone.Center, zone.Radius, zone.Power, zone.Extra,
                         zone.Life});
}

void NetMatchHost::SendSnapshot() {
    // Wraps from 65535 to 0, so a plain comparison of two numbers doesn't tell which snapshot is
    // newer.
    snapshot.Number = static_cast<std::uint16_t>(snapshot.Number + 1);
    snapshot.Bodies.clear();
    // No seat is sent with a body; its place in the list is the seat. Skipping a creature here
    // would shift all that follow.
    for (const NorbleBody* body : match->Norbles) {
        NetSnapshot::Body told{
            .State = body->State, .Motion = body->NetMotion(), .NoCollide = body->NoCollide, .Radius = body->Radius};
        if (const NorbleAbility* ability = body->Ability.get()) {
            // Shortest remaining time to send for an active ability, in seconds: a smaller value could arrive as 0.
            constexpr float LeastActive = 0.1f;
            told.Shielded = ability->Shielded();
            told.AbilityCooldown = ability->CooldownLeft();
            // An ability that lasts 4 seconds and has a fraction of 0.5 left is sent as 2 seconds.
            // At a fraction of 0.01 it would be 0.04, which is raised to 0.1 so that the ability
            // still counts as active on the client.
            if (ability->Active())
                told.AbilityActive =
                    std::max(LeastActive, ability->ActiveFraction() * ability->Stats().AbilityDuration);
            told.Charging = ability->Charging();
            told.Aim = ability->AimDirection();
        }
        snapshot.Bodies.push_back(told);
    }
    snapshot.Props.clear();
    // Props are told apart by their place in the list as well, so inactive ones are sent too, with
    // their flag.
    for (const Pushable* prop : world->Pushables)
        snapshot.Props.push_back({prop->Active, prop->Falling(), prop->Position, prop->Velocity});
    writer.Reset();
    NetRecord::Write(writer, snapshot);
    // A lost snapshot isn't sent again, because the next one replaces it completely.
    link->SendToClients(NetProtocol::Snapshot, writer, NetDelivery::UnreliableSequenced);
}

void NetMatchHost::SendRoundState() {
    const RoundManager& round = *match->Round();
    writer.Reset();
    NetRecord::Write(writer, NetRoundState{.Generation = setup.Generation,
                                           .Phase = round.Phase(),
                                           .PhaseTime = round.PhaseTime(),
                                           .TimeLeft = round.TimeLeft(),
                                           .PlayTime = round.PlayTime(),
                                           .TimeUp = round.IsTimeUp(),
                                           .Action = round.LastTimeUpAction(),
                                           .Held = round.HoldCountdown});
    // The game mode adds its data behind the record, in the same message, so a reader has to take
    // the record first.
    match->Game()->NetWrite(writer);
    link->SendToClients(NetProtocol::Round, writer, NetDelivery::ReliableFragmented);
}
