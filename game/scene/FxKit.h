#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

class SceneObject;

// Everything that sprays, glitters and rains: four systems of particles, made once, and bursts by their occasion.
// Before Init nothing happens.
namespace FxKit {
void Init(SceneObject& parent);
bool Ready();

// One particle. Life in seconds.
void Drop(Vec3 position, Vec3 velocity, float size, float life, Color color);
void Spark(Vec3 position, Vec3 velocity, float size, float life, Color color);
void Puff(Vec3 position, Vec3 velocity, float size, float life, Color color);

void Impact(Vec3 position, Vec3 normal, Color a, Color b, float strength);
void Splash(Vec3 position, float strength, Color tint); // on the water below the position
void DashBurst(Vec3 position, Vec3 direction, Color color);
void RingSplash(Vec3 center, float radius); // around something round that sinks
void Confetti(Vec3 center, float radius, int count);
void Clear();

// The colour up to that share darker or lighter.
Color Vary(Color color, float amount);
void ResetStatics();
} // namespace FxKit
