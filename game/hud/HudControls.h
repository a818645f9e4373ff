#pragma once

#include "game/hud/HudPieces.h"

class NorbleAbility;
class UiJellyBody;
struct NorbleClassDef;

// The buttons for the right thumb: dash, and the ability of the player's creature.
class HudControls {
public:
    explicit HudControls(RectTransform& root);

    UiButton& DashButton() const { return *dash; }
    UiButton& AbilityButton() const { return *ability; }

    void SetVisible(bool on);
    void SetAbility(const NorbleClassDef* owner);
    void SetAbilityState(const NorbleAbility* state);
    void SetDashCooldown(float share);
    void Tick(float dt, float clock);

private:
    void BuildDash(RectTransform& root);
    void BuildAbility(RectTransform& root);
    void ShowAbility();

    UiButton *dash = nullptr, *ability = nullptr;
    Image *speedLines = nullptr, *dashCooldown = nullptr;
    Label* dashLabel = nullptr;
    Image *abilityIcon = nullptr, *abilityCooldown = nullptr, *abilityActive = nullptr, *abilityGlow = nullptr;
    Label *abilitySeconds = nullptr, *abilityName = nullptr;

    const NorbleClassDef* shownClass = nullptr;
    bool visible = true, abilityWasReady = true;
    float lastDashCooldown = 0, abilityFlash = 0; // abilityFlash: runs from 1 to 0 after the ability becomes ready
    int shownSeconds = 0;
};
