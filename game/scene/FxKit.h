#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

// Particles, and the rings that run over ground and water.
namespace FxKit {
struct Output {
    virtual ~Output() = default;
    virtual void Drop(Vec3 position, Vec3 velocity, float size, float life, Color color) = 0;
    virtual void Spark(Vec3 position, Vec3 velocity, float size, float life, Color color) = 0;
    virtual void Puff(Vec3 position, Vec3 velocity, float size, float life, Color color) = 0;
    virtual void Impact(Vec3 position, Vec3 normal, Color a, Color b, float strength) = 0;
    virtual void Splash(Vec3 position, float strength, Color tint) = 0;
    virtual void DashBurst(Vec3 position, Vec3 direction, Color color) = 0;
    virtual void RingSplash(Vec3 center, float radius) = 0;
    virtual void Confetti(Vec3 center, float radius, int count) = 0;
    virtual void Ring(Vec3 position, float startRadius, float endRadius, float thickness, float life, Color color,
                      int dots, int order) = 0;
    virtual void Clear() = 0;
};
void Attach(Output* output);
bool Ready(); // someone draws them

void Drop(Vec3 position, Vec3 velocity, float size, float life, Color color);
void Spark(Vec3 position, Vec3 velocity, float size, float life, Color color);
void Puff(Vec3 position, Vec3 velocity, float size, float life, Color color);
void Impact(Vec3 position, Vec3 normal, Color a, Color b, float strength);
void Splash(Vec3 position, float strength, Color tint);
void DashBurst(Vec3 position, Vec3 direction, Color color);
void RingSplash(Vec3 center, float radius);
void Confetti(Vec3 center, float radius, int count);
void Clear();
void ResetStatics();
} // namespace FxKit

namespace RingEffect {
void Spawn(Vec3 position, float startRadius, float endRadius, float thickness, float life, Color color, int dots,
           int order);
}
