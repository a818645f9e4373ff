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

// The scoreboard as the round fills it.
class MatchScoreboard {
public:
    virtual ~MatchScoreboard() = default;
    virtual void Configure(Minigame& /*game*/, const std::vector<NorbleBody*>& /*participants*/,
                           NorbleBody* /*player*/) {}
    virtual void Refresh(Minigame& /*game*/, const std::vector<NorbleBody*>& /*participants*/,
                         const std::vector<NorbleBody*>& /*eliminated*/) {}
    virtual void Hide() {}
};

// Texts that stand or rise in the world.
class WorldLabels {
public:
    virtual ~WorldLabels() = default;
    virtual void Pop(Vec3 /*point*/, std::string_view /*text*/, Color /*color*/, float /*size*/) {}
    virtual void Tag(int /*id*/, Vec3 /*point*/, std::string_view /*text*/, Color /*color*/, float /*size*/) {}
    virtual void Clear() {}
};

// The stick under the finger that steers. Places and radius are pixels.
class JoystickView {
public:
    virtual ~JoystickView() = default;
    virtual void ShowIdle() {}
    virtual void ShowActive(Vec2 /*base*/, Vec2 /*knob*/, float /*radius*/, bool /*thin*/) {}
};

// The match HUD as rules, round and director speak to it. This one shows nothing: MatchHud does.
// Callers say how things are, as often as they like; what moves, moves by itself.
class HudView {
public:
    static constexpr Color AccentColor{1, 0.82f, 0.22f}, WarningColor{1, 0.6f, 0.22f}, DangerColor{1, 0.32f, 0.38f};
    using TextSource = std::function<std::string()>; // asked again when the language changes

    HudView() = default;
    HudView(const HudView&) = delete;
    HudView& operator=(const HudView&) = delete;
    virtual ~HudView() = default;

    bool Hidden = false; // nothing of it is seen or touched

    // What its buttons do. Dash and ability act as soon as a finger comes down.
    struct Buttons {
        std::function<void()> Pause, Dash, Ability, Restart, Home, Double;
    } Clicked;

    // The connection as its pill shows it; asked twice a second while it is on.
    struct NetworkFigures {
        int Players = 0;     // in the match, as its host sees them
        float RoundTrip = 0; // milliseconds; 0: not known
        bool operator==(const NetworkFigures&) const = default;
    };
    std::function<NetworkFigures()> Network;

    virtual void SetTitleKey(std::string_view /*key*/) {}
    virtual void ShowTitle() {}
    virtual void HideTitle(float /*delay*/) {}
    virtual void ShowObjective(std::string_view /*key*/, UiIcon /*icon*/) {} // an empty key hides it
    virtual void HideObjective(float /*delay*/) {}
    virtual void SetObjectiveNote(TextSource /*text*/) {} // below the objective; none hides it
    virtual void SetHintKey(std::string_view /*key*/) {}  // how to steer
    virtual void SetTimerVisible(bool /*visible*/) {}
    virtual void SetTimer(float /*seconds*/, bool /*danger*/) {}
    virtual void SetRemainingVisible(bool /*visible*/) {}
    virtual void SetRemaining(int /*alive*/, int /*total*/) {}
    virtual void SetTournamentRound(int /*round*/, int /*rounds*/, bool /*final*/) {} // round 0 hides it
    virtual void SetNetwork(bool /*online*/, bool /*host*/) {}

    virtual void ShowMessageKey(std::string_view /*key*/, float /*duration*/, Color /*color*/) {}
    virtual void ShowMessage(std::string_view /*text*/, float /*duration*/, Color /*color*/) {}
    virtual void AddFeed(std::string_view /*line*/) {}
    virtual void ClearFeed() {}

    virtual void ShowSpectate(bool /*shown*/) {}
    virtual void ShowEliminated() {}
    virtual void SetEliminatedKey(std::string_view /*key*/) {} // empty: the usual text
    // What the bar says to those who watch (nothing: the usual text), and whether it offers to play again.
    virtual void SetSpectateMode(std::string_view /*key*/ = {}, bool /*button*/ = true) {}
    virtual void SetSpectateMode(TextSource /*text*/, bool /*button*/) {}

    virtual void ShowResults(TextSource /*title*/, TextSource /*subtitle*/, bool /*playerWon*/) {}
    virtual void LightWinner() {} // brightens the scene to the right of the results card
    virtual void HideResults() {}
    virtual bool ResultsShown() const { return false; }
    virtual void ShowRewards(const MatchReward* /*reward*/) {} // on the results; none hides them
    virtual void SetRoomResults(bool /*room*/) {}              // home is the room, and nobody plays again alone
    virtual void SetRestartVisible(bool /*visible*/) {}        // here and in the bar of those who watch
    virtual void OfferDouble(bool /*offered*/) {}
    virtual void AllowDouble(bool /*allowed*/) {} // off while an advertisement runs
    virtual void CelebrateDouble(const MatchReward& /*reward*/) {}

    virtual void SetControlsVisible(bool /*visible*/) {}        // off for those who only watch
    virtual void SetAbility(const NorbleClassDef* /*owner*/) {} // none hides its button
    virtual void SetAbilityState(const NorbleAbility* /*ability*/) {}
    virtual void SetDashCooldown(float /*share*/) {} // that is left: 0 is ready

    virtual JoystickView& Joystick() { return noJoystick; }
    virtual MatchScoreboard& Scores() { return noScores; }
    virtual WorldLabels& Labels() { return noLabels; }

private:
    JoystickView noJoystick;
    MatchScoreboard noScores;
    WorldLabels noLabels;
};
