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

// The director's share of a tournament: the island on which it begins, each of its rounds, the podium, and the way out.
// It lives beside the rounds, which come and go.
class TournamentFlow {
public:
    explicit TournamentFlow(Stage& stage);
    ~TournamentFlow();
    std::function<void()> Leave; // takes the player back to the menu

    // At once, in place of what there was.
    void Start();
    void End();
    void ShowPreview(); // the podium of one that nobody played, with the player on top: for pictures
    void Abort();       // nothing goes on any more, but one still sees it

    bool IsRunning() const { return tournament != nullptr; } // up to the podium, and on it
    bool RewardsAtStake() const;
    bool CoversMatch() const; // its screens do: nobody needs to hear what still happens there
    TournamentDirector* Lead() const { return lead.get(); }
    class Tournament* Book() const { return tournament.get(); }
    PodiumScreen* Screen() const { return screen.Get(); }

    void Tick(float dt); // unscaled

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
