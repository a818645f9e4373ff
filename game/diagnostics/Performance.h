#pragma once

#include "engine/base/Event.h"

#include <string>
#include <string_view>

class SceneObject;

enum class QualityTier { Low, Medium, High };

// Graphics quality. The level is detected at the start, set by the player, or lowered automatically if the frame rate
// is too low.
namespace Performance {
// Settings key; values are "auto", "low", "medium" and "high".
inline constexpr std::string_view QualityKey = "Quorbel.Quality";
inline constexpr std::string_view BatteryKey = "Quorbel.BatterySaver";

// Call once, when the program starts. Creates an object below `parent` that watches the frame rate.
void Init(SceneObject& parent);

QualityTier Tier(); // the graphics quality level in use
QualityTier Detected();
std::string Setting();
void SetSetting(std::string_view value);
bool IsAuto();
bool BatterySaver();
void SetBatterySaver(bool on);

// Rendering limits of the current graphics quality level.
float RenderScale(); // rendered resolution relative to the screen's, per axis
int Msaa();          // samples per pixel for multisampling
bool PostProcessing();
bool Shadows();
bool SoftShadows();
float ParticleBudget(); // share of an effect's particles to draw, 0..1
bool AmbientParticles();
bool HalfRateSoftBody(); // whether jelly bodies are simulated only every other frame
inline bool ScreenEffects() { return true; }
int TargetFrameRate();

// Chooses the quality level from the settings again, and applies it if it has changed.
void Refresh();
void Apply();
// Lowers an automatic quality level by one. The frame rate is for the log.
void StepDown(float framesPerSecond);
// A summary for the settings page: "High · 100% · MSAA 4x · ...".
std::string Describe();

extern Event<> Changed; // raised after the graphics quality level was applied
void ResetStatics();
} // namespace Performance
