#pragma once

#include "engine/base/Color.h"

class SceneObject;

// Short effects over the whole picture.
namespace ScreenFx {
struct Output {
    virtual ~Output() = default;
    virtual void Flash(Color color, float alpha, float seconds) = 0;
    virtual void Pulse(Color color, float alpha, float seconds) = 0;
    virtual void SpeedLines(float strength, float seconds) = 0;
    virtual void SetDanger(float level) = 0;
    virtual void Punch(float strength) = 0;
    virtual void ClearAll() = 0;
};
void Attach(Output* output);
void Init(SceneObject& parent); // creates the layer that draws the effects, unless it exists already

void Flash(Color color, float alpha, float seconds = 0.2f);
void Pulse(Color color, float alpha, float seconds = 0.45f);
void SpeedLines(float strength, float seconds = 0.32f);
void SetDanger(float level);
void Punch(float strength);
void ClearAll();
void ResetStatics();
} // namespace ScreenFx
