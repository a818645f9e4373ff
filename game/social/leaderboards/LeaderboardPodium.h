#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <span>
#include <vector>

struct LeaderboardEntry;

// Shows the first three entries of a leaderboard on blocks that grow out of the ground.
class LeaderboardPodium final : public Component {
public:
    static LeaderboardPodium& Create(RectTransform& parent);
    void Show(std::span<const LeaderboardEntry> entries); // takes entries sorted by rank, and shows the first three
    void Clear();

    void Update() override;

private:
    void AddStand(const LeaderboardEntry& entry, float x, float height);

    std::vector<Ref<RectTransform>> stands; // from left to right
    Ref<RectTransform> area;
    float clock = 0; // seconds since Show was called
};
