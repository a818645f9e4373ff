#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "game/core/AbilityKind.h"

class NorbleBody;

// An area on the ground that affects bodies for a while: a black hole or an ink pool.
class AbilityZone final : public Referable {
public:
    AbilityZone(AbilityKind kind, NorbleBody* owner, Vec2 center, float radius, float power, float extra, float life);

    AbilityKind Kind;
    Ref<NorbleBody> Owner;
    Vec2 Center;
    float Radius, Power, Extra;
    float Life, Age = 0; // duration of the effect and time passed, in seconds

    float T() const { return Clamp01(Age / Life); }
    bool Done() const { return Age >= Life; }
    // Fades in over 0.15 s and out over the last 0.2 s.
    float Strength() const { return Clamp01(Age / 0.15f) * Clamp01((Life - Age) / 0.2f); }

    void Affect(NorbleBody& body, float step) const;
};
