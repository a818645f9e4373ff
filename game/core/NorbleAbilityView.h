#pragma once

#include "engine/scene/Component.h"
#include "game/core/AbilityKind.h"
#include "game/look/NorbleStyle.h"
#include "game/ui/effects/UiAnim.h"

#include <memory>

class Material;
class NorbleAbility;
class NorbleBody;
class NorbleRenderer;

// Changes a creature's look while its ability is active: another surface, a bubble around it, or sparks behind it.
class NorbleAbilityView final : public Component {
public:
    NorbleAbilityView();
    ~NorbleAbilityView() override;

    // Call this again after every change of class.
    void Bind(NorbleBody& owner);
    // The shield's bubble swells for a moment and disappears.
    void PopBubble();
    // The style for an iron body or a water jet, based on the creature's normal style.
    static NorbleStyle Override(NorbleStyle style, AbilityKind kind);

    void LateUpdate() override;

private:
    void ChangeStyle(bool isActive, AbilityKind kind);
    void UpdateBubble(const NorbleAbility& ability, bool isAlive, float dt);
    void Trail(const NorbleAbility& ability);
    void GoldTrail(Vec3 center, Vec3 way);
    void MeteorTrail(Vec3 center, Vec3 way, bool isCharging);
    void WaterTrail(Vec3 center, Vec3 way);
    // Draws repeating rings on the ground that grow from one radius to another, in multiples of the body's radius.
    void Pulse(float every, float from, float to, float thickness, float life, Color color);

    Ref<NorbleBody> body;
    Ref<NorbleRenderer> visual;
    Ref<SceneObject> bubble;
    std::unique_ptr<Material> bubbleLook;
    UiSpring bubbleSize;
    bool isPopped = false, isStyled = false;
    NorbleStyle restStyle;                             // the creature's normal style, restored when the ability ends
    float untilParticle = 0, untilRing = 0, clock = 0; // animation timers in seconds
};
