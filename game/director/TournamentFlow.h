#pragma once

#include "engine/base/Ref.h"
#include "game/director/MatchReport.h"

#include <functional>
#include <memory>

class PodiumScreen;
class PodiumStage;
class RoundManager;
class Stage;
class Tournament;
class TournamentDirector;
enum class GameModeKind;
struct ModeDef;

// Runs a tournament: the island where it begins, each of its rounds, the podium and the way back to the menu. It
// outlives the single rounds.
class TournamentFlow {
public:
    explicit TournamentFlow(Stage& stage);
    ~TournamentFlow();
    std::function<void()> Leave; // takes the player back to the menu

    // Starts a tournament at once, without a screen wipe.
    void Start();
    void End();
    void ShowPreview(); // for pictures: shows a podium with the player on top, without a tournament
    void Abort();       // stops the tournament but leaves it on screen

    bool IsRunning() const { return tournament != nullptr; } // whether a tournament runs; still true on the podium
    bool RewardsAtStake() const;
    bool CoversMatch() const; // whether a tournament screen hides the match, which then stands still
    TournamentDirector* Lead() const { return lead.get(); }
    class Tournament* Current() const { return tournament.get(); }
    PodiumScreen* Screen() const { return screen.Get(); }

    void Tick(float dt); // advances the tournament by unscaled seconds, which slow motion doesn't affect

private:
    RoundManager* StartRound(GameModeKind kind, bool playerPlays);
    void BuildIntro();
    void ShowPodium();
    void BuildPodium();
    void PlayAgain();

    Stage& stage;
    MatchReport report;
    std::unique_ptr<class Tournament> tournament;
    std::unique_ptr<TournamentDirector> lead;
    Ref<PodiumStage> podium;
    Ref<PodiumScreen> screen;
};
