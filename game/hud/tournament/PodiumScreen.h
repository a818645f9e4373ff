#pragma once

#include "engine/scene/Component.h"
#include "game/hud/HudConfetti.h"
#include "game/ui/Ui.h"

#include <array>
#include <functional>
#include <optional>

class CanvasGroup;
class Tournament;
class UiButton;
struct MatchReward;
struct TournamentEntry;

// Over the podium: who won, how the player did, and what it paid.
class PodiumScreen final : public Component {
public:
    // The reward may be none.
    static PodiumScreen& Create(SceneObject& parent, const Tournament& tournament, const MatchReward* reward);

    std::function<void()> Again, Leave; // what its buttons do

    // What it leaves free, as shares of the screen's height from the bottom. None when that is too little.
    struct Band {
        float Bottom, Top;
    };
    std::optional<Band> FreeBand() const;

    void Update() override;

private:
    void Build(const Tournament& tournament, const MatchReward* reward);
    void BuildHead(const Tournament& tournament);
    void BuildBar(const Tournament& tournament, const MatchReward* reward);
    void AddPlace(RectTransform& panel, std::size_t place, const TournamentEntry* entry);
    void AddRewards(RectTransform& panel, const MatchReward* reward);

    Ref<CanvasGroup> group;
    RectTransform *root = nullptr, *rays = nullptr, *ribbon = nullptr, *line = nullptr, *bar = nullptr;
    Image* crown = nullptr;
    std::array<RectTransform*, 3> places{};
    UiButton *again = nullptr, *leave = nullptr;
    std::optional<HudConfetti> confetti; // for a winner
    float time = 0;                      // seconds
};
