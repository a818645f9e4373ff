// Part of RoundManager: eliminations, falls with a respawn, players who leave, and who is credited for a knockout.

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/core/RoundView.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float CreditTime = 3; // a hit counts as the cause of a fall for this many seconds
constexpr float RespawnGhostTime = 1.4f;

bool Holds(const NorbleList& list, const NorbleBody* body) {
    return std::find(list.begin(), list.end(), body) != list.end();
}
} // namespace

int RoundManager::AliveCount() const {
    return static_cast<int>(std::count_if(norbles.begin(), norbles.end(), [](auto* n) { return n->Collides(); }));
}

int RoundManager::Competitors() const {
    int count = 0;
    for (std::size_t index = 0; index < norbles.size(); ++index) {
        if (IsForfeited(norbles[index])) continue;
        const bool teamCounted =
            game->Scoring() == MinigameScoring::Team
            && std::any_of(norbles.begin(), norbles.begin() + static_cast<std::ptrdiff_t>(index), [&](auto* earlier) {
                   return !IsForfeited(earlier) && earlier->Team == norbles[index]->Team;
               });
        count += !teamCounted;
    }
    return count;
}

NorbleBody* RoundManager::KnockoutCrediter(const NorbleBody* norble) const {
    if (!norble || Clock::Time() - norble->LastHitTime > CreditTime) return nullptr;
    return norble->LastHitter.Get();
}

void RoundManager::CreditKnockout(NorbleBody& norble) {
    if (phase != RoundPhase::Playing || norble.IsPlayer) return;
    const NorbleBody* hitter = KnockoutCrediter(&norble);
    if (!hitter || !hitter->IsPlayer) return;
    norble.LastHitter = nullptr; // so that each hit is credited with only one knockout
    Progression::Count(Stat::Knockouts);
}

void RoundManager::Eliminate(NorbleBody* norble) { Eliminate(norble, {}, {}); }

void RoundManager::Eliminate(NorbleBody* norble, const std::string& feedLine) {
    if (!TakeOut(norble, feedLine)) return;
    NorbleEliminated(*norble, {}, {});
}

void RoundManager::Eliminate(NorbleBody* norble, std::string_view youKey, std::string_view otherKey) {
    if (!norble || !TakeOut(norble, RoundView::FeedLine(*norble, youKey, otherKey))) return;
    NorbleEliminated(*norble, youKey, otherKey);
}

bool RoundManager::TakeOut(NorbleBody* norble, std::string_view feedLine) {
    if (Replica || !norble || Holds(eliminated, norble)) return false;
    eliminated.push_back(norble);
    view->ShowElimination(*norble, feedLine);
    CreditKnockout(*norble);
    return true;
}

void RoundManager::FallAndRespawn(NorbleBody* norble, float delay) {
    if (Replica || !norble || !norble->Collides()) return;
    norble->BeginFall();
    respawns.push_back({norble, delay + NorbleBody::FallDuration});
    view->ShowFall(*norble);
    CreditKnockout(*norble);
    NorbleFell(*norble, delay);
}

void RoundManager::TickRespawns(float dt) {
    for (std::size_t index = respawns.size(); index-- > 0;) {
        PendingRespawn& pending = respawns[index];
        pending.Timer -= dt;
        NorbleBody& norble = *pending.Norble;
        // Wait with the respawn until the creature has finished falling.
        if (pending.Timer > 0 || norble.State != NorbleState::Gone) continue;
        respawns.erase(respawns.begin() + static_cast<std::ptrdiff_t>(index));
        Return(norble, RespawnGhostTime);
    }
}

void RoundManager::Return(NorbleBody& norble, float ghostSeconds) {
    norble.Respawn(game->GetRespawnPoint(norble), ghostSeconds);
    norble.ControlEnabled = true;
    view->ShowRespawn(norble);
}

void RoundManager::ReturnWinners() {
    for (const PendingRespawn& pending : respawns)
        if (Holds(winners, pending.Norble)) Return(*pending.Norble, 0);
    respawns.clear();
}

float RoundManager::RespawnLeft(const NorbleBody* norble) const {
    for (const PendingRespawn& pending : respawns)
        if (pending.Norble == norble) return pending.Timer;
    return -1;
}

bool RoundManager::IsForfeited(const NorbleBody* norble) const { return norble && Holds(forfeited, norble); }

void RoundManager::Forfeit(NorbleBody* norble) {
    if (Replica || !norble || IsForfeited(norble)) return;
    forfeited.push_back(norble);
    std::erase_if(respawns, [norble](const PendingRespawn& pending) { return pending.Norble == norble; });
    norble->LastHitter = nullptr; // so that nobody gets a knockout for a player who left
    norble->ControlEnabled = false;
    norble->MoveInput = Vec2(0.0f);
    if (phase == RoundPhase::Ending || phase == RoundPhase::Results) return;

    norble->Vanish();
    Eliminate(norble, {}, "net.feed_left");
    Log::Info(fmt::format("[Quorbel] Oyuncu maçtan ayrıldı (hükmen): {}, kalan {}", norble->NameKey, Competitors()));
    if (Competitors() > 1) return;
    forfeitEnd = true;
    EndPlay();
}

void RoundManager::NetEliminate(NorbleBody* norble, std::string_view youKey, std::string_view otherKey, bool creditMe) {
    if (!Replica || !norble || Holds(eliminated, norble)) return;
    eliminated.push_back(norble);
    view->ShowElimination(*norble, RoundView::FeedLine(*norble, youKey, otherKey));
    if (creditMe) Progression::Count(Stat::Knockouts);
}

void RoundManager::NetFall(NorbleBody* norble, bool creditMe) {
    if (!Replica || !norble) return;
    view->ShowFall(*norble);
    if (creditMe) Progression::Count(Stat::Knockouts);
}
