#pragma once

#include "engine/base/Task.h"
#include "engine/scene/Component.h"
#include "game/hud/tournament/StandingsCard.h"

#include <functional>
#include <memory>
#include <optional>

class CanvasGroup;
class GameRoulette;
class NextGamePanel;
class SurvivorRow;
class Tournament;
class TournamentTrack;
class UiButton;
enum class GameModeKind;
struct MatchReward;

// The screens over the arena between the rounds of a tournament: the standings, or the random choice of a game.
class TournamentOverlay final : public Component {
public:
    static TournamentOverlay& Create(SceneObject& parent); // creates the overlay, hidden at first
    TournamentOverlay();
    ~TournamentOverlay() override;

    std::function<void()> Continue, Leave; // callbacks of the buttons to continue and to leave

    // Shows the standings. `reward` is for a player who was just eliminated; everyone else sees the game `next`.
    void ShowStandings(const Tournament& tournament, StandingsMode mode, const MatchReward* reward = nullptr,
                       std::optional<GameModeKind> next = {});
    void ShowRoulette(const Tournament& tournament, GameModeKind game);
    void ShowWait(float progress, float remaining); // shows the time until the next screen; progress from 0 to 1
    void Hide();
    float SinceLanding() const; // seconds since the roulette stopped; negative before

    void Tick(float dt);
    void Disabled() override; // restores toasts and render quality, however the overlay ends

private:
    void Build();
    void BuildButtons();
    void BuildRewards();
    Task<> PreparePictures();
    void Open(bool standings, const UiArt::PillStyle& ribbonStyle);
    void SetTexts(std::function<std::string()> heading, std::function<std::string()> line);
    void SetStandingsTexts(const Tournament& tournament, StandingsMode mode);
    void ShowReward(const MatchReward& reward);
    void Arrange(bool hasNext);
    void MoveStandings(float dt);
    static void DrawFinely(bool fine);

    Ref<CanvasGroup> group;
    RectTransform *root = nullptr, *ribbon = nullptr, *rewards = nullptr, *wait = nullptr;
    Label *title = nullptr, *subtitle = nullptr;
    std::unique_ptr<TournamentTrack> track;
    std::unique_ptr<StandingsCard> card;
    std::unique_ptr<NextGamePanel> next;
    std::unique_ptr<GameRoulette> roulette;
    std::unique_ptr<SurvivorRow> survivors;
    std::unique_ptr<TournamentPieces::StarBursts> bursts;
    std::optional<TournamentPieces::WaitClock> clock;
    UiButton *go = nullptr, *spectate = nullptr, *leave = nullptr;
    float time = 0, fade = 0, fit = 1; // seconds since the overlay opened, its alpha, and the scale of the cards
    bool visible = false, closing = false, holdsToasts = false;
};
