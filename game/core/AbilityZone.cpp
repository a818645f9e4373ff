#include "game/core/AbilityZone.h"

#include "game/core/NorbleAbility.h"
#include "game/core/NorbleBody.h"

#include <algorithm>

AbilityZone::AbilityZone(AbilityKind kind, NorbleBody* owner, Vec2 center, float radius, float power, float extra,
                         float life)
    : Kind(kind),
      Owner(owner),
      Center(center),
      Radius(radius),
      Power(power),
      Extra(extra),
      Life(std::max(life, 0.1f)) {}

void AbilityZone::Affect(NorbleBody& body, float step) const {
    if (!body.Collides() || body.Intangible()) return;
    const Vec2 inward = Center - body.Position;
    const float distance = glm::length(inward);

    if (Kind == AbilityKind::InkPool) {
        if (distance > Radius + 0.3f * body.Radius) return;
        if (Owner == &body) {
            body.ZoneSpeed = std::max(body.ZoneSpeed, Extra);
            return;
        }
        body.ZoneSpeed = std::min(body.ZoneSpeed, Power);
        body.ZoneAccel = std::min(body.ZoneAccel, 0.6f);
        body.ZoneNoDash = true;
        return;
    }

    if (Owner == &body || distance < 0.001f || distance > Radius) return;
    const float falloff = 1 - 0.45f * std::min(distance / Radius, 1.0f);
    const float iron = body.Ability && body.Ability->Iron() ? 0.5f : 1.0f;
    const float counter = Owner ? Owner->CounterFactor(body) : 1.0f;
    const float pull = falloff * Power * Strength() * iron * counter;
    body.Velocity += inward / distance * (pull * step);
    if (distance < 0.7f) body.Velocity *= 1 / (1 + 4 * step);
    body.ZoneControl = std::min(body.ZoneControl, 0.4f);
    body.ZoneNoDash = true;
}
