#pragma once

#include "engine/scene/Component.h"
#include "game/hud/HudControls.h"
#include "game/hud/HudFeed.h"
#include "game/hud/HudHeadline.h"
#include "game/hud/HudJoystick.h"
#include "game/hud/HudLabels.h"
#include "game/hud/HudObjective.h"
#include "game/hud/HudResults.h"
#include "game/hud/HudScoreboard.h"
#include "game/hud/HudShout.h"
#include "game/hud/HudSpectate.h"
#include "game/hud/HudStatus.h"
#include "game/hud/HudView.h"

class CanvasGroup;

// The HUD of a match. It is created once and lives as long as the game. Each part keeps its own state and animates
// itself. The HUD fades out behind popups, and its animations stop while the match is paused.
class MatchHud final : public Component, public HudView {
public:
    static MatchHud& Create(SceneObject& parent);
    MatchHud();

    void SetTitleKey(std::string_view key) override { headline.SetTitleKey(key); }
    void ShowTitle() override { headline.ShowTitle(); }
    void HideTitle(float delay) override { headline.HideTitle(delay); }
    void ShowObjective(std::string_view key, UiIcon icon) override { objective.Show(key, icon); }
    void HideObjective(float delay) override { objective.Hide(delay); }
    void SetObjectiveNote(TextSource text) override { objective.SetNote(std::move(text)); }
    void SetHintKey(std::string_view key) override;
    void SetTimerVisible(bool visible) override { headline.SetTimerVisible(visible); }
    void SetTimer(float seconds, bool danger) override { headline.SetTimer(seconds, danger); }
    void SetRemainingVisible(bool visible) override { headline.SetRemainingVisible(visible); }
    void SetRemaining(int alive, int total) override { headline.SetRemaining(alive, total); }
    void SetTournamentRound(int round, int rounds, bool final) override {
        status.SetTournamentRound(round, rounds, final);
    }
    void SetNetwork(bool online, bool host) override { status.SetNetwork(online, host); }

    void ShowMessageKey(std::string_view key, float duration, Color color) override;
    void ShowMessage(std::string_view text, float duration, Color color) override { shout.Show(text, duration, color); }
    void AddFeed(std::string_view line) override { feed.Add(line); }
    void ClearFeed() override { feed.Clear(); }

    void ShowSpectate(bool shown) override;
    void ShowEliminated() override;
    void SetEliminatedKey(std::string_view key) override { spectate.SetEliminatedKey(key); }
    void SetSpectateMode(std::string_view key, bool button) override;
    void SetSpectateMode(TextSource text, bool button) override;

    void ShowResults(TextSource title, TextSource subtitle, bool playerWon) override;
    void HideResults() override;
    bool ResultsShown() const override { return results.IsShown(); }
    void ShowRewards(const MatchReward* reward) override { results.ShowRewards(reward); }
    void SetRoomResults(bool room) override;
    void SetRestartVisible(bool visible) override;
    void OfferDouble(bool offered) override { results.OfferDouble(offered); }
    void AllowDouble(bool allowed) override;
    void CelebrateDouble(const MatchReward& reward) override { results.CelebrateDouble(reward); }

    void SetControlsVisible(bool visible) override;
    void EndPlay() override;
    void SetAbility(const NorbleClassDef* owner) override { controls.SetAbility(owner); }
    void SetAbilityState(const NorbleAbility* ability) override { controls.SetAbilityState(ability); }
    void SetDashCooldown(float share) override { controls.SetDashCooldown(share); }

    JoystickView& Joystick() override { return joystick; }
    MatchScoreboard& Scores() override { return scores; }
    WorldLabels& Labels() override { return labels; }

    void Update() override;
    void LateUpdate() override;

private:
    void Wire(UiButton& button, std::function<void()> Buttons::* action);
    void Fade(float dt);
    void ShowControls();
    void FitHint();
    void ShowRestart();

    RectTransform& root; // area of the HUD: the screen without notches; parts created later are drawn on top
    CanvasGroup& fade;
    HudJoystick joystick;
    HudHeadline headline;
    UiButton& pause;
    HudStatus status;
    HudFeed feed;
    HudPieces::Pill hintPlate;
    Label& hint;
    HudControls controls;
    HudLabels labels;
    HudScoreboard scores;
    HudObjective objective;
    HudShout shout;
    HudSpectate spectate;
    HudResults results;

    float clock = 0; // time of the endless idle animations, in seconds
    std::string shownHint;
    bool restartAllowed = true, restartOffered = true, isRoom = false;
    bool controlsAllowed = true;
    bool isDone = false; // whether play is over for this player, until the next round
};
