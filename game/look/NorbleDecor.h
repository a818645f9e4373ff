#pragma once

#include "engine/base/Color.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

#include <memory>

class Material;
class NorbleRenderer;

// Decorations that a creature gets at higher levels: star eyes, a glowing ring on the ground with rising sparks, and
// twinkles on its jelly.
class NorbleDecor final : public Component {
public:
    // Adds the decorations to the creature's object, or updates them.
    static NorbleDecor& Apply(NorbleRenderer& visual, int level, Color accent);
    NorbleDecor();
    ~NorbleDecor() override;

    void Set(int newLevel, Color newAccent);
    void LateUpdate() override;

private:
    void ShowAura(bool isActive);
    void RaiseMotes(float dt, float size);
    void Twinkle(float dt, float size);

    Ref<NorbleRenderer> visual;
    Ref<SceneObject> aura;
    std::unique_ptr<Material> auraLook;
    Color accent;
    int level = 0;
    float clock = 0, untilMote = 0, untilTwinkle = 0; // animation timers in seconds
};
