// Who goes out of play, who comes back, who left, and whom it is credited to.

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/hud/HudView.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/scene/CameraRig.h"
#include "game/scene/Ground.h"
#include "game/scene/MatchFeedback.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float CreditTime = 3; // seconds for which a hit counts as the cause of a fall
constexpr float RespawnGhostTime = 1.4f;

bool Holds(const NorbleList& list, const NorbleBody* body) {
    return std::find(list.begin(), list.end(), body) != list.end();
}
} // namespace

std::string RoundManager::FeedLine(const NorbleBody& norble, std::string_view youKey, std::string_view otherKey) const {
    if (otherKey.empty())
        return norble.IsPlayer ? Loc::Get("feed.you_fell") : Loc::Format("feed.fell", {norble.DisplayName()});
    if (norble.IsPlayer && !youKey.empty()) return Loc::Get(youKey);
    return Loc::Format(otherKey, {norble.DisplayName()});
}

NorbleBody* RoundManager::KnockoutCrediter(const NorbleBody* norble) const {
    if (!norble || Clock::Time() - norble->LastHitTime > CreditTime) return nullptr;
    return norble->LastHitter.Get();
}

void RoundManager::CreditKnockout(NorbleBody& norble) {
    if (phase != RoundPhase::Playing || norble.IsPlayer) return;
    const NorbleBody* hitter = KnockoutCrediter(&norble);
    if (!hitter || !hitter->IsPlayer) return;
    norble.LastHitter = nullptr; // one hit is credited once
    Progression::Count(Stat::Knockouts);
}

void RoundManager::Eliminate(NorbleBody* norble) { Eliminate(norble, {}, {}); }

void RoundManager::Eliminate(NorbleBody* norble, const std::string& feedLine) {
    if (!TakeOut(norble, feedLine)) return;
    NorbleEliminated(*norble, {}, {});
}

void RoundManager::Eliminate(NorbleBody* norble, std::string_view youKey, std::string_view otherKey) {
    if (!norble || !TakeOut(norble, FeedLine(*norble, youKey, otherKey))) return;
    NorbleEliminated(*norble, youKey, otherKey);
}

bool RoundManager::TakeOut(NorbleBody* norble, const std::string& feedLine) {
    if (Replica || !norble || Holds(eliminated, norble)) return false;
    ShowElimination(*norble, feedLine);
    CreditKnockout(*norble);
    FeelElimination(*norble);
    return true;
}

void RoundManager::ShowElimination(NorbleBody& norble, const std::string& feedLine) {
    eliminated.push_back(&norble);
    hud->AddFeed(feedLine);
    rig->Shake(0.2f);
    MatchFeedback::Eliminated(norble, norble.IsPlayer);
}

void RoundManager::FeelElimination(const NorbleBody& norble) {
    if (!norble.IsPlayer) return;
    Haptics::Impact(true);
    if (phase == RoundPhase::Playing && AliveCount() > 1) hud->ShowEliminated();
}

void RoundManager::ShowFall(NorbleBody& norble) {
    MatchFeedback::Fell(norble, norble.IsPlayer);
    hud->AddFeed(FeedLine(norble, {}, {}));
}

void RoundManager::FeelFall(const NorbleBody& norble) {
    if (!norble.IsPlayer) return;
    Haptics::Impact(true);
    rig->Shake(0.15f);
}

void RoundManager::FallAndRespawn(NorbleBody* norble, float delay) {
    if (Replica || !norble || !norble->Collides()) return;
    norble->BeginFall();
    respawns.push_back({norble, delay + NorbleBody::FallDuration});
    ShowFall(*norble);
    CreditKnockout(*norble);
    FeelFall(*norble);
    NorbleFell(*norble, delay);
}

void RoundManager::TickRespawns(float dt) {
    for (std::size_t index = respawns.size(); index-- > 0;) {
        PendingRespawn& pending = respawns[index];
        pending.Timer -= dt;
        NorbleBody& norble = *pending.Norble;
        if (pending.Timer > 0 || norble.State != NorbleState::Gone) continue; // still falling
        respawns.erase(respawns.begin() + static_cast<std::ptrdiff_t>(index));
        norble.Respawn(game->GetRespawnPoint(norble), RespawnGhostTime);
        Sfx::PlayAt(SfxId::Respawn, Ground::ToWorld(norble.Position, 0.5f), norble.IsPlayer ? 0.9f : 0.5f,
                    Sfx::Vary(60));
        norble.ControlEnabled = true;
    }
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
    norble->LastHitter = nullptr; // nobody is credited for a leaver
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
    ShowElimination(*norble, FeedLine(*norble, youKey, otherKey));
    if (creditMe) Progression::Count(Stat::Knockouts);
    FeelElimination(*norble);
}

void RoundManager::NetFall(NorbleBody* norble, bool creditMe) {
    if (!Replica || !norble) return;
    ShowFall(*norble);
    if (creditMe) Progression::Count(Stat::Knockouts);
    FeelFall(*norble);
}
