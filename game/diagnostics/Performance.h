#pragma once

#include "engine/base/Event.h"

#include <string>
#include <string_view>

class SceneObject;

enum class QualityTier { Low, Medium, High };

// How much picture this device gets: found out at the start, chosen by the player, or lowered when it can't keep up.
namespace Performance {
inline constexpr std::string_view QualityKey = "Quorbel.Quality"; // "auto", "low", "medium" or "high"
inline constexpr std::string_view BatteryKey = "Quorbel.BatterySaver";

// Once, when the program starts. The frame rate is watched from an object below the parent.
void Init(SceneObject& parent);

QualityTier Tier(); // in force
QualityTier Detected();
std::string Setting();
void SetSetting(std::string_view value);
bool IsAuto();
bool BatterySaver();
void SetBatterySaver(bool on);

// What the tier in force means.
float RenderScale(); // pixels of the scene per pixel of the picture and axis
int Msaa();          // samples a pixel
bool PostProcessing();
bool Shadows();
bool SoftShadows();
float ParticleBudget(); // share of the particles that effects may use
bool AmbientParticles();
bool HalfRateSoftBody(); // jelly moves every other frame
inline bool ScreenEffects() { return true; }
int TargetFrameRate();

// Finds the tier anew from the settings, and applies it when something changed.
void Refresh();
void Apply();
// An automatic tier goes down by one, since the device shows only so many frames a second.
void StepDown(float framesPerSecond);
// "High · 100% · MSAA 4x · ..." for the settings.
std::string Describe();

extern Event<> Changed; // after every Apply
void ResetStatics();
} // namespace Performance
