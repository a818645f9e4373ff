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

// The match HUD as rules, round and director speak to it. This one shows nothing.
class HudView {
public:
    static constexpr Color AccentColor{1, 0.82f, 0.22f}, WarningColor{1, 0.6f, 0.22f}, DangerColor{1, 0.32f, 0.38f};
    using TextSource = std::function<std::string()>; // asked again when the language changes

    HudView() = default;
    HudView(const HudView&) = delete;
    HudView& operator=(const HudView&) = delete;
    virtual ~HudView() = default;

    virtual void SetTitleKey(std::string_view /*key*/) {}
    virtual void HideTitle(float /*delay*/) {}
    virtual void ShowObjective(std::string_view /*key*/, UiIcon /*icon*/) {}
    virtual void HideObjective(float /*delay*/) {}
    virtual void SetTimerVisible(bool /*visible*/) {}
    virtual void SetTimer(float /*seconds*/, bool /*danger*/) {}
    virtual void SetRemainingVisible(bool /*visible*/) {}
    virtual void SetRemaining(int /*alive*/, int /*total*/) {}
    virtual void ShowMessageKey(std::string_view /*key*/, float /*duration*/, Color /*color*/) {}
    virtual void ShowMessage(std::string_view /*text*/, float /*duration*/, Color /*color*/) {}
    virtual void AddFeed(std::string_view /*line*/) {}
    virtual void ClearFeed() {}
    virtual void ShowSpectate(bool /*shown*/) {}
    virtual void ShowEliminated() {}
    virtual void ShowResults(TextSource /*title*/, TextSource /*subtitle*/, bool /*playerWon*/) {}
    virtual void HideResults() {}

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
