// Shows events from the host on this device: eliminations, feed lines, effects and sounds.

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/core/AbilityFx.h"
#include "game/core/AbilityZone.h"
#include "game/core/Match.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleWorld.h"
#include "game/hud/HudView.h"
#include "game/look/NorbleRenderer.h"
#include "game/net/match/NetEvents.h"
#include "game/net/match/NetMatchClient.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/MatchFeedback.h"
#include "game/scene/RingEffect.h"
#include "game/ui/text/Loc.h"

#include <algorithm>

namespace {
using NetProtocol::Ev;

// An impact of exactly 2.5 leaves the victim's memory as it was, because the test in Play for a
// hit is strictly greater.
constexpr float CreditImpact = 2.5f; // from this impact on, a victim remembers its attacker
// Both limits are exclusive. The ring is tested inside the branch for shown impacts, so RingImpact
// has to stay the larger of the two: a strength of 5 gives the impact effect alone, 7 gives the
// effect and the ring.
constexpr float ShownImpact = 4, RingImpact = 6;

// Returns the text key from the host if the game has such a text, else nothing, because a host could send anything.
std::string Known(const std::string& key) { return Loc::Has(key) ? key : std::string(); }
} // namespace

// The first test is needed because both lookups can give null: without it, a seat without a
// creature would count as the player whenever there is no local player.
bool NetMatchClient::IsPlayer(int seat) const { return Norble(seat) && Norble(seat) == Player(); }

// Reads the generation and the kind in the order in which the host's BeginEvent writes them, then
// leaves the rest of the message to the handler of that group. An event from another generation is
// dropped before its kind is looked at, and a byte that matches no case does nothing.
void NetMatchClient::ReadEvent(NetReader& message) {
    if (message.ReadInt() != setup.Generation) return;
    const auto kind = static_cast<Ev>(message.ReadByte());
    switch (kind) {
    case Ev::Eliminated:
    case Ev::Fell:
    case Ev::Ending:
    case Ev::BotTakeover:
        return PlayLoss(kind, message);
    case Ev::DashStarted:
    case Ev::FallStarted:
    case Ev::Vanished:
    case Ev::Respawned:
    case Ev::Ability:
    case Ev::MeteorLaunched:
    case Ev::Zone:
        return PlayMove(kind, message);
    case Ev::Impact:
    case Ev::Hit:
    case Ev::ShieldBlocked:
    case Ev::WallImpact:
    case Ev::ObstacleImpact:
        return PlayContact(kind, message);
    // The payload is a message inside the message. It gets a reader of its own, so the game mode
    // starts at the first byte of what its counterpart on the host wrote.
    case Ev::Game: {
        const auto event = NetRecord::Read<NetEvents::Game>(message);
        NetReader payload(event.Payload);
        match->Game()->NetEvent(payload);
    }
    }
}

// The last branch has no test of its own and takes what is left as a bot takeover. A new kind that
// ReadEvent sends here needs its own branch before it, or its bytes would be read as the wrong
// record.
void NetMatchClient::PlayLoss(Ev kind, NetReader& message) {
    RoundManager& round = *match->Round();
    if (kind == Ev::Eliminated) {
        const auto event = NetRecord::Read<NetEvents::Eliminated>(message);
        round.NetEliminate(Norble(event.Body), Known(event.YouKey), Known(event.OtherKey), IsPlayer(event.Crediter));
    } else if (kind == Ev::Fell) {
        const auto event = NetRecord::Read<NetEvents::Fell>(message);
        round.NetFall(Norble(event.Body), IsPlayer(event.Crediter));
    } else if (kind == Ev::Ending) {
        Play(NetRecord::Read<NetEvents::Ending>(message));
    } else if (const NorbleBody* body = Norble(NetRecord::Read<NetEvents::BotTakeover>(message).Body)) {
        round.Hud().AddFeed(Loc::Format("net.feed_bot_takeover", {body->DisplayName()}));
    }
}

// Shows the end of a round. Players that are missing in the host's ranking come last.
void NetMatchClient::Play(const NetEvents::Ending& ending) {
    // Turns seats into creatures in the order given. Seats without a creature are dropped and a
    // repeated seat counts once, at its first place, so seats 2, 0, 2 give two creatures.
    const auto bodies = [this](const std::vector<int>& seats) {
        NorbleList list;
        for (const int seat : seats)
            if (NorbleBody* body = Norble(seat); body && std::ranges::find(list, body) == list.end())
                list.push_back(body);
        return list;
    };
    NorbleList ranking = bodies(ending.Ranking);
    // Completes the ranking so that it holds every creature of the match, whatever the host sent.
    // If the host names only the third and the first of four creatures, the second and the fourth
    // follow in that order.
    for (NorbleBody* body : match->Norbles)
        if (std::ranges::find(ranking, body) == ranking.end()) ranking.push_back(body);
    // The seat is -1 if nobody won. The host logs the same kind of line in TellEnding, so the
    // results on both devices can be compared.
    Log::Info(NetProtocol::ResultLine(ending.Winners.empty() ? -1 : ending.Winners.front()));
    match->Round()->NetApplyEnding(ranking, bodies(ending.Winners));
}

void NetMatchClient::PlayMove(Ev kind, NetReader& message) {
    // Replaces the whole target: SinceEvent becomes 0 and the other fields return to their
    // defaults, so Valid is false and the old position is forgotten. The seat is used as an index
    // unchecked, so callers must first make sure that Norble finds a creature there.
    const auto told = [this](int seat) { // after an event, ignore older snapshots of that creature
        targets[static_cast<std::size_t>(seat)] = {.SinceEvent = 0};
    };
    if (kind == Ev::DashStarted) {
        const auto event = NetRecord::Read<NetEvents::DashStarted>(message);
        if (!Norble(event.Body)) return;
        Norble(event.Body)->NetDash(event.Direction);
        // In the player's statistics, count only dashes that the player asked for; some abilities dash too.
        if (IsPlayer(event.Body) && std::exchange(asksToDash, false)) Progression::Count(Stat::Dashes);
        targets[static_cast<std::size_t>(event.Body)].Facing = event.Direction;
    } else if (kind == Ev::FallStarted) {
        const auto event = NetRecord::Read<NetEvents::FallStarted>(message);
        NorbleBody* body = Norble(event.Body);
        // A creature that isn't active, for example because it is falling already, must not start
        // a second fall.
        if (!body || body->State != NorbleState::Active) return;
        told(event.Body);
        // The host's values are set before BeginFall, so that the fall starts where the host saw
        // it and not at the smoothed position on this device.
        body->FallBehind = event.Behind;
        body->Position = event.Position;
        body->Velocity = event.Velocity;
        body->BeginFall();
    } else if (kind == Ev::Vanished) {
        const int seat = NetRecord::Read<NetEvents::Vanished>(message).Body;
        if (!Norble(seat)) return;
        told(seat);
        Norble(seat)->Vanish();
    } else if (kind == Ev::Respawned) {
        const auto event = NetRecord::Read<NetEvents::Respawned>(message);
        if (!Norble(event.Body)) return;
        told(event.Body);
        Target& target = targets[static_cast<std::size_t>(event.Body)];
        Norble(event.Body)->Respawn(event.Position, event.Ghost);
        target.Position = event.Position;
        // The event carries no facing, so it is read from the creature, and only after Respawn has
        // run. With a position and a facing the target can be valid again at once, while
        // SinceEvent stays 0 from the reset above.
        target.Facing = Norble(event.Body)->Facing;
        target.Valid = true;
    } else if (kind == Ev::Ability) {
        const auto event = NetRecord::Read<NetEvents::Ability>(message);
        NorbleBody* body = Norble(event.Body);
        if (!body || !body->Ability) return;
        body->Ability->NetActivated(event.Aim);
        // Counted when the host confirms the use, not when the player asks for it, so refused
        // requests don't reach the statistics.
        if (IsPlayer(event.Body)) Progression::Count(Stat::Abilities);
    } else if (kind == Ev::MeteorLaunched) {
        NorbleBody* body = Norble(NetRecord::Read<NetEvents::MeteorLaunched>(message).Body);
        // The second half of a meteor: the host sends an Ability event while it is still charging
        // and this one once it no longer is.
        if (body && body->Ability) body->Ability->NetLaunched();
    } else {
        Play(NetRecord::Read<NetEvents::Zone>(message));
    }
}

void NetMatchClient::Play(const NetEvents::Zone& zone) {
    // Limit for the black holes and ink pools that a host can create; more than any real match has.
    constexpr std::size_t MostZones = 64;
    // At the limit the new zone is dropped and the existing ones stay. The owner isn't checked
    // below, so a zone is also created when the host sends seat -1 for no owner.
    if (world->Zones.size() >= MostZones) return;
    world->AddZone(std::make_unique<AbilityZone>(zone.Ability, Norble(zone.Owner), zone.Center, zone.Radius, zone.Power,
                                                 zone.Extra, zone.Life));
}

void NetMatchClient::PlayContact(Ev kind, NetReader& message) {
    if (kind == Ev::Impact) return Play(NetRecord::Read<NetEvents::Impact>(message));
    if (kind == Ev::Hit) return Play(NetRecord::Read<NetEvents::Hit>(message));
    if (kind == Ev::ShieldBlocked) {
        const auto event = NetRecord::Read<NetEvents::ShieldBlocked>(message);
        NorbleBody *holder = Norble(event.Holder), *attacker = Norble(event.Attacker);
        // Only the holder is required, because the effect is placed on it by reference. The
        // attacker is handed on as a pointer and may be null.
        if (!holder) return;
        AbilityFx::ShieldPop(*holder, attacker);
        MatchFeedback::ShieldBlocked(Rig(), holder, attacker, IsPlayer(event.Holder) || IsPlayer(event.Attacker));
    } else if (kind == Ev::WallImpact) {
        const auto event = NetRecord::Read<NetEvents::WallImpact>(message);
        NorbleBody* body = Norble(event.Body);
        if (!body) return;
        if (body->Visual) body->Visual->OnBump(-Normalized(body->Velocity), event.Strength, false);
        MatchFeedback::WallImpact(Rig(), body, event.Strength, IsPlayer(event.Body));
    } else {
        const auto event = NetRecord::Read<NetEvents::ObstacleImpact>(message);
        NorbleBody* body = Norble(event.Body);
        // Outward points from the obstacle to the creature, so the minus sign gives the direction
        // towards what was hit.
        if (body && body->Visual) body->Visual->OnBump(-event.Outward, event.Strength, false);
    }
}

void NetMatchClient::Play(const NetEvents::Impact& impact) const {
    NorbleBody *a = Norble(impact.A), *b = Norble(impact.B);
    if (!a || !b) return;
    // The normal points from A to B, as the host builds it from their positions. Each creature
    // therefore gets the direction towards the other one.
    if (a->Visual) a->Visual->OnBump(impact.Normal, impact.Strength, false);
    if (b->Visual) b->Visual->OnBump(-impact.Normal, impact.Strength, false);
    if (impact.Strength > ShownImpact && a->Visual && b->Visual) {
        // The point on A's edge that faces B. With A at (2, 0), a radius of 0.5 and a normal of
        // (1, 0) it is (2.5, 0). The position is the one on this device, so the effect fits what
        // the player sees.
        const Vec2 point = a->Position + impact.Normal * a->Radius;
        FxKit::Impact(Ground::ToWorld(point, a->Radius * 0.45f), Ground::Dir(impact.Normal),
                      a->Visual->Style().AccentColor, b->Visual->Style().AccentColor, impact.Strength);
        if (impact.Strength > RingImpact)
            RingEffect::Spawn(Ground::ToWorld(point, 0.04f), 0.2f, 0.8f + 0.06f * impact.Strength, 0.14f, 0.35f,
                              Color::White.WithAlpha(0.75f), impact.Burst ? 6 : 0, SortOrder::Effects);
    }
    // Stands outside the strength test, so weaker impacts and creatures without a visual reach the
    // feedback too.
    MatchFeedback::NorbleImpact(Rig(), a, b, impact.Strength, impact.Burst, IsPlayer(impact.A) || IsPlayer(impact.B));
}

void NetMatchClient::Play(const NetEvents::Hit& hit) const {
    NorbleBody *hitter = Norble(hit.Hitter), *victim = Norble(hit.Victim);
    if (!victim) return;
    // Keeps the same memory of the last hit on this device, timed with the local clock because the
    // event carries no time. This comes before the test for the hitter, so a hitter that isn't
    // found replaces the earlier one with null.
    if (hit.Strength > CreditImpact) {
        victim->LastHitter = hitter;
        victim->LastHitTime = Clock::Time();
    }
    if (!hitter) return;
    if (hit.Strength > ShownImpact) {
        const NorbleAbility* ability = hitter->Ability.get();
        // The event doesn't say whether a meteor caused the hit, so this is judged by the hitter's
        // ability at the moment the event arrives.
        const bool isMeteor = ability && ability->Kind == AbilityKind::Meteor && ability->Active();
        AbilityFx::OnHit(*hitter, isMeteor, Ground::ToWorld((hitter->Position + victim->Position) * 0.5f, 0.4f));
    }
    // Independent of the strength limits above: a burst is shown even for a weak hit. It flies
    // away from the hitter.
    if (hit.Burst && victim->Visual)
        victim->Visual->Burst(Normalized(victim->Position - hitter->Position), hit.Strength);
}
