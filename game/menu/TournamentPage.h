#pragma once

#include "game/menu/MenuPage.h"

struct TournamentStage;

// Explains the tournament before the player joins: its rounds, the possible games, and the rewards.
class TournamentPage final : public MenuPage {
public:
    static constexpr std::string_view PageName = "TournamentPage";
    void Update() override;

private:
    std::string_view TitleKey() const override { return "events.tournament.title"; }
    Vec2 DesignSize() const override { return {1480, 700}; }
    void Build(RectTransform& frame, Vec2 size) override;
    void AddHero(RectTransform& frame);
    void AddRound(RectTransform& card, int number, float width);
    void AddPool(RectTransform& row, const TournamentStage& stage, float lift);
    void AddReward(RectTransform& card, int place);

    Ref<RectTransform> rays;
    float clock = 0; // seconds
};
