#pragma once

#include "engine/base/Color.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"
#include "game/core/AbilityKind.h"

#include <memory>

class AbilityZone;
class Material;

// Draws a black hole or an ink pool on the floor. Fades out when its zone has ended.
class AbilityZoneView final : public Component {
public:
    AbilityZoneView();
    ~AbilityZoneView() override;

    void Init(const AbilityZone& shown);
    void Update() override;

private:
    struct Layer {
        Ref<SceneObject> Quad;
        std::unique_ptr<Material> Look;
        Color Tint;

        void Show(float size, float turn, float alpha);
    };
    void Show();
    void SwirlSparks() const;
    void SplashInk() const;

    Ref<const AbilityZone> zone;
    AbilityKind kind{};
    float radius = 0, life = 0, age = 0;
    Layer floor, glow; // layers of the picture; the glow lies lowest, and only black holes have it
    float spin = 0, untilParticle = 0;
};
