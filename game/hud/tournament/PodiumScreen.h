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

// The screen over the podium: who won, the player's place, and the rewards.
class PodiumScreen final : public Component {
public:
    // Opens the screen. `reward` may be null.
    static PodiumScreen& Create(SceneObject& parent, const Tournament& tournament, const MatchReward* reward);

    std::function<void()> Again, Leave; // callbacks of the buttons to play again and to leave

    // The part of the screen between the texts at the top and the bar at the bottom, as fractions of the screen's
    // height, counted from the bottom. None if it is too small to be useful.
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
    std::optional<HudConfetti> confetti; // confetti over the screen, only if the player won
    float time = 0;                      // seconds since the screen opened
};
