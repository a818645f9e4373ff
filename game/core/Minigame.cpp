#include "game/core/Minigame.h"

#include "engine/base/Random.h"
#include "game/core/NorbleBody.h"
#include "game/core/Plane.h"
#include "game/core/RoundManager.h"
#include "game/net/NetCodec.h"
#include "game/ui/art/UiIcon.h"
#include "game/ui/text/Loc.h"

#include <algorithm>

UiIcon Minigame::ObjectiveIcon() const { return UiIcon::Crown; }

UiIcon Minigame::ScoreIcon() const { return UiIcon::Star; }

Vec2 Minigame::GetRespawnPoint(NorbleBody&) const { return GetSpawnPoint(Random::Range(0, 8), 8); }

TimeUpAction Minigame::OnTimeUp() {
    return Scoring() == MinigameScoring::LastStanding ? TimeUpAction::SuddenDeath : TimeUpAction::Finish;
}

std::string Minigame::ScoreText(const NorbleBody& norble) const { return Loc::Culture().Show(Score(norble)); }

void Minigame::GetCounter(const NorbleList& norbles, int& value, int& total) const {
    total = static_cast<int>(norbles.size());
    value = static_cast<int>(std::count_if(norbles.begin(), norbles.end(), [](auto* n) { return n->Collides(); }));
}

void Minigame::BuildRanking(const NorbleList& norbles, const NorbleList& eliminated, NorbleList& ranking) const {
    const auto better = [this](const NorbleBody* a, const NorbleBody* b) {
        const int scoreA = Score(*a), scoreB = Score(*b);
        if (scoreA != scoreB) return scoreA > scoreB;
        return a->Collides() != b->Collides() ? a->Collides() : Lead(*a) > Lead(*b);
    };
    ranking.clear();
    for (NorbleBody* norble : norbles)
        if (!Contains(eliminated, norble))
            ranking.insert(std::upper_bound(ranking.begin(), ranking.end(), norble, better), norble);
    // Add the eliminated players, the last one first: those who survived longer rank higher.
    ranking.insert(ranking.end(), eliminated.rbegin(), eliminated.rend());
}

void Minigame::GetWinners(const NorbleList& ranking, NorbleList& winners) const {
    winners.clear();
    if (ranking.empty()) return;
    if (Scoring() == MinigameScoring::Score && Score(*ranking.front()) <= 0) return;
    winners.push_back(ranking.front());
}

void Minigame::SendNetEvent(const NetWriter& event) const {
    if (SendsNetEvents()) NetEventSender(event);
}

bool Minigame::Contains(const NorbleList& list, const NorbleBody* body) {
    return std::find(list.begin(), list.end(), body) != list.end();
}

std::string Minigame::NameOf(const NorbleBody& norble) {
    return norble.IsPlayer ? Loc::Get("name.you") : norble.DisplayName();
}

Vec2 Minigame::OnStartCircle(int index, int count, float radius) {
    const float turn = static_cast<float>(index) / static_cast<float>(std::max(count, 1));
    return Plane::OfAngle(turn * Tau - Pi / 2) * radius;
}

int Minigame::IndexOf(const NorbleBody* body) const {
    if (!round) return -1;
    const NorbleList& norbles = round->Norbles();
    const auto found = std::find(norbles.begin(), norbles.end(), body);
    return found != norbles.end() ? static_cast<int>(found - norbles.begin()) : -1;
}

NorbleBody* Minigame::BodyAt(int index) const {
    if (!round || index < 0 || index >= static_cast<int>(round->Norbles().size())) return nullptr;
    return round->Norbles()[static_cast<std::size_t>(index)];
}
