#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <span>
#include <vector>

struct LeaderboardEntry;

// The first three of a board, on blocks that grow out of the ground.
class LeaderboardPodium final : public Component {
public:
    static LeaderboardPodium& Create(RectTransform& parent);
    void Show(std::span<const LeaderboardEntry> entries); // the best first; only three have room
    void Clear();

    void Update() override;

private:
    void AddStand(const LeaderboardEntry& entry, float x, float height);

    std::vector<Ref<RectTransform>> stands; // from left to right
    Ref<RectTransform> area;
    float clock = 0; // seconds since they were shown
};
