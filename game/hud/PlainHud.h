#pragma once

#include "engine/scene/Component.h"
#include "game/hud/HudView.h"

#include <array>

class Image;
class Label;
class RectTransform;

// The match in plain words, and the two buttons that it can't do without.
class PlainHud final : public Component, public HudView, public JoystickView {
public:
    static PlainHud& Create(SceneObject& parent);
    PlainHud();

    std::function<void()> PlayAgain, UseAbility;

    void SetTitleKey(std::string_view key) override;
    void HideTitle(float delay) override;
    void ShowObjective(std::string_view key, UiIcon icon) override;
    void HideObjective(float delay) override;
    void SetTimerVisible(bool visible) override;
    void SetTimer(float seconds, bool danger) override;
    void ShowMessageKey(std::string_view key, float duration, Color color) override;
    void ShowMessage(std::string_view text, float duration, Color color) override;
    void AddFeed(std::string_view line) override;
    void ClearFeed() override;
    void ShowResults(TextSource title, TextSource subtitle, bool playerWon) override;
    void HideResults() override;
    void SetAbility(const NorbleClassDef* owner) override;
    void SetAbilityState(const NorbleAbility* ability) override;
    JoystickView& Joystick() override { return *this; }
    void ShowIdle() override;
    void ShowActive(Vec2 base, Vec2 knob, float radius, bool thin) override;

    void Update() override;

private:
    // A text that appears with a bounce and fades when its time is over.
    struct Note {
        Label* Text = nullptr;
        float Age = 0, Left = 0; // seconds
        void Show(std::string_view text, float seconds);
        void Tick(float dt);
    };

    RectTransform& Place(Label& label, Vec2 anchor, Vec2 position);
    void BuildResults();
    void BuildAbility();

    RectTransform* canvas;
    Image* objectivePlate;
    Note title, objective, message;
    std::array<Note, 4> feed; // the newest first
    Label* timer;
    int shownSeconds = -1;
    SceneObject *results = nullptr, *ability = nullptr;
    Label *resultTitle = nullptr, *resultSubtitle = nullptr;
    Image *abilityIcon = nullptr, *abilityCooldown = nullptr, *stickBase = nullptr, *stickKnob = nullptr;
};
