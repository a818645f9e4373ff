#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

class SceneObject;

// Particle effects: drops, mist, sparks and confetti, and the bursts made of them for events of the match. They do
// nothing before Init.
namespace FxKit {
void Init(SceneObject& parent);
bool Ready();

// Emit a single particle. Life in seconds.
void Drop(Vec3 position, Vec3 velocity, float size, float life, Color color);
void Spark(Vec3 position, Vec3 velocity, float size, float life, Color color);
void Puff(Vec3 position, Vec3 velocity, float size, float life, Color color);

void Impact(Vec3 position, Vec3 normal, Color a, Color b, float strength);
void Splash(Vec3 position, float strength, Color tint); // shows a splash on the water's surface below the position
void DashBurst(Vec3 position, Vec3 direction, Color color);
void RingSplash(Vec3 center, float radius); // shows splashes around a round object that sinks
void Confetti(Vec3 center, float radius, int count);
void Clear();

// Returns the colour, made lighter or darker at random by up to this fraction.
Color Vary(Color color, float amount);
void ResetStatics();
} // namespace FxKit
