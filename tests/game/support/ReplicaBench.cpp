/*
 * Builds a second copy of a host's match, feeds it through a delayed queue and notes where the two
 * disagree. Listen hooks into the host's events, while Frame samples the bodies in each frame and
 * the full state at intervals. Each of these becomes a closure in the queue that changes the
 * replica once it is due. A state travels together with the scores and the description the host
 * had when it was written, so the delay itself does not count as a difference.
 */
#include "tests/game/support/ReplicaBench.h"

#include "engine/base/Clock.h"
#include "engine/scene/Scene.h"
#include "game/core/Pushable.h"
#include "game/net/NetCodec.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr double StateInterval = 0.125; // seconds

struct BodyState {
    NorbleState State;
    NorbleMotion Motion;
    bool Behind, NoCollide;
    int Team;
};
struct PropState {
    bool Active, Falling;
    Vec2 Position, Velocity;
};
} // namespace

// The host must outlive this object, because Frame and the destructor both reach into it.
ReplicaBench::ReplicaBench(MatchBench& played, float lateness, Describe compared)
    : host(&played), delay(lateness), describe(std::move(compared)), root(&SceneObject::Create("Replica")) {
    game = &MinigameFactory::Create(host->Mode, *root);
    game->Replica = true;
    game->Attach(World);
    game->Build();
    // The bodies are created in the host's order, since Twin, PostBodies and the score check pair
    // them by index.
    for (const NorbleBody* original : host->Norbles) {
        NorbleBody& body = SceneObject::Create("Norble", root).Add<NorbleBody>();
        body.SetupHeadless(original->NameKey);
        body.ApplyClass(original->Class, original->ClassLevel);
        body.Team = original->Team;
        body.Puppet = true;
        World.Add(body);
        Norbles.push_back(&body);
    }
    round = &root->Add<RoundManager>();
    round->Replica = true;
    round->Init(*game, Norbles, nullptr, nullptr, nullptr);
    Listen();
}

ReplicaBench::~ReplicaBench() {
    // The sender holds a pointer to this object, so the host must not call it any more.
    host->Game().NetEventSender = nullptr;
    root->Destroy();
    Scene::EndFrame();
}

void ReplicaBench::Post(std::function<void()> arrive) {
    wire.push_back({Clock::UnscaledTime() + delay, std::move(arrive)});
}

// Translates a body of the host into the replica's body with the same index, or null when the
// host's list does not contain it.
NorbleBody* ReplicaBench::Twin(const NorbleBody* body) const {
    const auto found = std::find(host->Norbles.begin(), host->Norbles.end(), body);
    return found != host->Norbles.end() ? Norbles[static_cast<std::size_t>(found - host->Norbles.begin())] : nullptr;
}

// Keeps the order, which matters for a ranking, and the length: an unknown body leaves a null
// entry.
NorbleList ReplicaBench::Twins(const NorbleList& list) const {
    NorbleList twins;
    for (const NorbleBody* body : list) twins.push_back(Twin(body));
    return twins;
}

// The hooks run during the host's frame, but their closures run later. They therefore carry copies
// and bodies of the replica instead of the host's references.
void ReplicaBench::Listen() {
    const Ref<const Referable> owner(round);
    RoundManager& told = host->Round();
    host->Game().NetEventSender = [this](const NetWriter& event) {
        Post([this, bytes = event.ToArray()] {
            NetReader reader(bytes);
            game->NetEvent(reader);
            // Bytes left over mean that the mode's writer and reader disagree about the layout of
            // the event.
            if (!reader.AtEnd()) Differ(fmt::format("{} bytes of an event left over", reader.Remaining()));
            ++Events;
        });
    };
    told.PhaseChanged.Add(owner, [this](RoundPhase phase) {
        // Other phases need no message of their own, because PostState carries the phase. The
        // ending also needs the ranking and the winners, which are taken at this moment.
        if (phase != RoundPhase::Ending) return;
        Post([this, ranking = Twins(host->Round().Ranking()), winners = Twins(host->Round().Winners())] {
            round->NetApplyEnding(ranking, winners);
        });
    });
    told.NorbleEliminated.Add(owner, [this](NorbleBody& body, std::string_view you, std::string_view other) {
        // The keys come as views, which may no longer be valid when the message arrives, so they
        // are copied into strings.
        Post([this, twin = Twin(&body), youKey = std::string(you), otherKey = std::string(other)] {
            round->NetEliminate(twin, youKey, otherKey, false);
        });
    });
    told.NorbleFell.Add(
        owner, [this](NorbleBody& body, float) { Post([this, twin = Twin(&body)] { round->NetFall(twin, false); }); });
}

// Copies everything by value, because the host will have moved on by the time the closure runs.
void ReplicaBench::PostBodies() {
    std::vector<BodyState> bodies;
    for (const NorbleBody* body : host->Norbles)
        bodies.push_back({body->State, body->NetMotion(), body->FallBehind, body->NoCollide, body->Team});
    std::vector<PropState> props;
    for (const Pushable* prop : host->World.Pushables)
        props.push_back({prop->Active, prop->Falling(), prop->Position, prop->Velocity});
    Post([this, bodies = std::move(bodies), props = std::move(props)] {
        for (std::size_t index = 0; index < bodies.size(); ++index) {
            NorbleBody& body = *Norbles[index];
            const BodyState& state = bodies[index];
            body.FallBehind = state.Behind;
            body.NoCollide = state.NoCollide;
            body.Team = state.Team;
            body.NetApplyState(state.State);
            body.NetApplyMotion(state.Motion);
        }
        // Props are paired by their place in both lists, and the shorter list sets the limit: with
        // five on the host and three here, the last two are ignored.
        for (std::size_t index = 0; index < std::min(props.size(), World.Pushables.size()); ++index)
            World.Pushables[index]->NetApply(props[index].Active, props[index].Falling, props[index].Position,
                                             props[index].Velocity);
    });
}

void ReplicaBench::PostState() {
    NetWriter state;
    host->Game().NetWrite(state);
    std::vector<int> scores;
    for (const NorbleBody* body : host->Norbles) scores.push_back(host->Game().Score(*body));
    const RoundManager& told = host->Round();
    // Scores and description are taken in the same frame as the bytes. Asking the host on arrival
    // would compare the replica with a later moment of the match.
    Post([this, bytes = state.ToArray(), scores, shown = describe ? describe(host->Game()) : std::string(),
          phase = told.Phase(), phaseTime = told.PhaseTime(), timeLeft = told.TimeLeft(), playTime = told.PlayTime(),
          timeUp = told.IsTimeUp(), action = told.LastTimeUpAction()] {
        // The state is read before the phase is applied, so Differ labels a difference with the
        // phase and time the replica had before this message.
        ReadState(bytes, scores, shown);
        round->NetApplyState(phase, phaseTime, timeLeft, playTime, timeUp, action);
    });
}

// Reads the mode's state into the replica and then checks that all bytes were used, that the
// scores match and, if there is a describer, that both copies give the same text.
void ReplicaBench::ReadState(std::vector<std::uint8_t> bytes, const std::vector<int>& scores,
                             const std::string& shown) {
    ++States;
    NetReader reader(bytes);
    game->NetRead(reader);
    if (!reader.AtEnd()) Differ(fmt::format("{} bytes of a state left over", reader.Remaining()));
    for (std::size_t index = 0; index < scores.size(); ++index)
        if (const int score = game->Score(*Norbles[index]); score != scores[index])
            Differ(fmt::format("body {} has {} points instead of {}", index, score, scores[index]));
    if (!describe) return;
    if (const std::string own = describe(*game); own != shown) Differ(own + "\n  instead of\n" + shown);
}

void ReplicaBench::Differ(std::string text) {
    // A lasting mismatch would turn up again with each state, about eight times a second, so only
    // the first five are kept.
    if (Differences.size() < 5)
        Differences.push_back(fmt::format("{:.2f} s into phase {}: {}", round->PhaseTime(),
                                          static_cast<int>(round->Phase()), std::move(text)));
}

// The host goes first, so the samples show its newest frame. Messages that are due are applied
// before the replica ticks, so that they take effect in this same frame.
bool ReplicaBench::Frame() {
    host->Frame();
    const float scale = Clock::Scale(); // only the host's slow motion counts; the replica changes the scale below
    PostBodies();
    // The next state is planned from the current time, not from the planned one, so a long frame
    // is not followed by a burst of states.
    if (Clock::UnscaledTime() >= nextState) {
        nextState = Clock::UnscaledTime() + StateInterval;
        PostState();
    }
    while (!wire.empty() && wire.front().Due <= Clock::UnscaledTime()) {
        // The message leaves the queue before it runs, so its closure is free to post another one.
        const Message message = std::move(wire.front());
        wire.pop_front();
        message.Arrive();
    }
    // A long frame is cut short: after 0.2 s the bodies advance by 0.05 s and the round by at most
    // 0.1 s of unscaled time.
    const float dt = std::min(Clock::Delta(), 0.05f);
    for (NorbleBody* body : Norbles) {
        body->PuppetTick(dt);
        body->SyncTransform();
    }
    World.TickZonesOnly(dt);
    for (Pushable* prop : World.Pushables) prop->PuppetTick(dt);
    round->Tick(dt, std::min(Clock::UnscaledDelta(), 0.1f));
    Clock::SetScale(scale);
    return round->Phase() != RoundPhase::Results;
}
