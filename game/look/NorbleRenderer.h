#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "game/look/NorbleStyle.h"

#include <optional>

class NorbleBody;
struct CosmeticLook;

// The drawn jelly look of one creature, told of everything that happens to its body.
class NorbleRenderer : public Component {
public:
    void Init(NorbleBody& owner, const NorbleStyle& initialStyle);

    void ResetVisual() {}
    void DropIn(float /*height*/) {}
    void OnDash(Vec2 /*direction*/) {}
    void OnFallStart() {}
    void OnFallComplete() {}
    void Explode() {}
    void OnBump(Vec2 /*toContact*/, float /*impact*/, bool /*burst*/) {}
    void Poke(Vec2 /*toContact*/, float /*strength*/) {}
    void Hop(float /*speed*/) {}
    void Cheer(float /*seconds*/) {}
    void SetStyle(const NorbleStyle& newStyle) { style = newStyle; }
    void SetOutfit(const CosmeticLook& /*look*/) {}
    void SetTeamColor(std::optional<Color> /*color*/) {}

    const NorbleStyle& Style() const { return style; }
    float VisualRadius() const;

private:
    Ref<NorbleBody> body;
    NorbleStyle style;
};
