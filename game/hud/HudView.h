#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class Minigame;
class NorbleAbility;
class NorbleBody;
struct MatchReward;
struct NorbleClassDef;
enum class UiIcon;

// The scoreboard, as the round updates it. This base class shows nothing.
class MatchScoreboard {
public:
    virtual ~MatchScoreboard() = default;
    virtual void Configure(Minigame& /*game*/, const std::vector<NorbleBody*>& /*participants*/,
                           NorbleBody* /*player*/) {}
    virtual void Refresh(Minigame& /*game*/, const std::vector<NorbleBody*>& /*participants*/,
                         const std::vector<NorbleBody*>& /*eliminated*/) {}
    virtual void Hide() {}
};

// Texts over points of the arena: Pop() shows one that rises and fades, Tag() one that stays.
class WorldLabels {
public:
    virtual ~WorldLabels() = default;
    virtual void Pop(Vec3 /*point*/, std::string_view /*text*/, Color /*color*/, float /*size*/) {}
    virtual void Tag(int /*id*/, Vec3 /*point*/, std::string_view /*text*/, Color /*color*/, float /*size*/) {}
    virtual void Clear() {}
};

// The on-screen joystick. Positions and radius are in pixels.
class JoystickView {
public:
    virtual ~JoystickView() = default;
    virtual void ShowIdle() {}
    virtual void ShowActive(Vec2 /*base*/, Vec2 /*knob*/, float /*radius*/, bool /*thin*/) {}
};

// The interface through which game rules, round and director control the match HUD. This base class shows nothing, for
// matches without a screen; MatchHud is the real one. Callers may report the current state as often as they like:
// animations run by themselves.
class HudView {
public:
    static constexpr Color AccentColor{1, 0.82f, 0.22f}, WarningColor{1, 0.6f, 0.22f}, DangerColor{1, 0.32f, 0.38f};
    // A function that returns a text in the player's language. It is called again when the language changes.
    using TextSource = std::function<std::string()>;

    HudView() = default;
    HudView(const HudView&) = delete;
    HudView& operator=(const HudView&) = delete;
    virtual ~HudView() = default;

    bool Hidden = false; // if true, the whole HUD is invisible and ignores touches

    // Callbacks of the HUD's buttons. Dash and ability react to the press, not to the release.
    struct Buttons {
        std::function<void()> Pause, Dash, Ability, Restart, Home, Double;
    } Clicked;

    // Data for the network pill, requested twice a second while the pill is visible.
    struct NetworkFigures {
        int Players = 0;     // number of players in the match; only the host shows it
        float RoundTrip = 0; // time to the server and back, in milliseconds; 0: unknown
        bool operator==(const NetworkFigures&) const = default;
    };
    std::function<NetworkFigures()> Network;

    virtual void SetTitleKey(std::string_view /*key*/) {}
    virtual void ShowTitle() {}
    virtual void HideTitle(float /*delay*/) {}
    // Shows the goal of the game; an empty key hides it.
    virtual void ShowObjective(std::string_view /*key*/, UiIcon /*icon*/) {}
    virtual void HideObjective(float /*delay*/) {}
    virtual void SetObjectiveNote(TextSource /*text*/) {} // sets a line below the objective; null hides it
    virtual void SetHintKey(std::string_view /*key*/) {}  // sets the text that explains the controls
    virtual void SetTimerVisible(bool /*visible*/) {}
    virtual void SetTimer(float /*seconds*/, bool /*danger*/) {}
    virtual void SetRemainingVisible(bool /*visible*/) {}
    virtual void SetRemaining(int /*alive*/, int /*total*/) {}
    // Shows the round in a pill; round 0 hides it.
    virtual void SetTournamentRound(int /*round*/, int /*rounds*/, bool /*final*/) {}
    virtual void SetNetwork(bool /*online*/, bool /*host*/) {}

    virtual void ShowMessageKey(std::string_view /*key*/, float /*duration*/, Color /*color*/) {}
    virtual void ShowMessage(std::string_view /*text*/, float /*duration*/, Color /*color*/) {}
    virtual void AddFeed(std::string_view /*line*/) {}
    virtual void ClearFeed() {}

    virtual void ShowSpectate(bool /*shown*/) {}
    virtual void ShowEliminated() {}
    // Sets the text of the banner for eliminated players; empty: the default text.
    virtual void SetEliminatedKey(std::string_view /*key*/) {}
    // Sets the text of the bar for spectators (empty: the default text), and whether it has a Play Again button.
    virtual void SetSpectateMode(std::string_view /*key*/ = {}, bool /*button*/ = true) {}
    virtual void SetSpectateMode(TextSource /*text*/, bool /*button*/) {}

    virtual void ShowResults(TextSource /*title*/, TextSource /*subtitle*/, bool /*playerWon*/) {}
    virtual void HideResults() {}
    virtual bool ResultsShown() const { return false; }
    virtual void ShowRewards(const MatchReward* /*reward*/) {} // shows the rewards on the results card; null hides them
    // Adapts the results to a match in a private room: the home button leads back to the room, and there is no Play
    // Again.
    virtual void SetRoomResults(bool /*room*/) {}
    virtual void SetRestartVisible(bool /*visible*/) {} // shows Play Again on the results and to spectators
    virtual void OfferDouble(bool /*offered*/) {}
    virtual void AllowDouble(bool /*allowed*/) {} // enables the double-reward button; off while an advertisement runs
    virtual void CelebrateDouble(const MatchReward& /*reward*/) {}

    virtual void SetControlsVisible(bool /*visible*/) {} // shows joystick and buttons; spectators do not need them
    virtual void EndPlay() {}                            // hides joystick and buttons until the next round
    // Chooses the ability button's look; null hides the button.
    virtual void SetAbility(const NorbleClassDef* /*owner*/) {}
    virtual void SetAbilityState(const NorbleAbility* /*ability*/) {}
    virtual void SetDashCooldown(float /*share*/) {} // remaining fraction of the dash's cooldown; 0: ready

    virtual JoystickView& Joystick() { return noJoystick; }
    virtual MatchScoreboard& Scores() { return noScores; }
    virtual WorldLabels& Labels() { return noLabels; }

private:
    JoystickView noJoystick;
    MatchScoreboard noScores;
    WorldLabels noLabels;
};
