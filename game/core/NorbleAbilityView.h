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

// What a creature's ability does to its look while it lasts: another surface, a bubble around it, sparks behind it.
class NorbleAbilityView final : public Component {
public:
    NorbleAbilityView();
    ~NorbleAbilityView() override;

    // Again after every change of class.
    void Bind(NorbleBody& owner);
    // It bulges for a moment and is gone.
    void PopBubble();
    // A body of steel, or one that turns to water.
    static NorbleStyle Override(NorbleStyle style, AbilityKind kind);

    void LateUpdate() override;

private:
    void ChangeStyle(bool isActive, AbilityKind kind);
    void UpdateBubble(const NorbleAbility& ability, bool isAlive, float dt);
    void Trail(const NorbleAbility& ability);
    void GoldTrail(Vec3 center, Vec3 way);
    void MeteorTrail(Vec3 center, Vec3 way, bool isCharging);
    void WaterTrail(Vec3 center, Vec3 way);
    // Rings that follow each other on the ground, from and to so many body radii.
    void Pulse(float every, float from, float to, float thickness, float life, Color color);

    Ref<NorbleBody> body;
    Ref<NorbleRenderer> visual;
    Ref<SceneObject> bubble;
    std::unique_ptr<Material> bubbleLook;
    UiSpring bubbleSize;
    bool isPopped = false, isStyled = false;
    NorbleStyle restStyle;                             // what it looks like without its ability
    float untilParticle = 0, untilRing = 0, clock = 0; // seconds
};
