#pragma once

#include "engine/base/Color.h"
#include "engine/render/CurrentComponent.h"

// Effects on the picture of the scene, applied before the canvases are drawn on top. All values may change in every
// frame. Without this component the picture is shown as it is.
class PostProcessing final : public CurrentComponent<PostProcessing> {
public:
    // Makes light above the threshold glow. Scatter is how far the glow spreads: 0 stays close, 1 fills the picture.
    struct {
        bool Active = false;
        float Threshold = 1.0f, Intensity = 0.0f, Scatter = 0.7f;
    } Bloom;

    // Compresses bright light softly. Without it, everything brighter than white is cut off.
    struct {
        bool Active = false;
    } ToneCurve;

    struct {
        bool Active = false;
        float Exposure = 0.0f;                    // in stops: each one doubles the brightness
        float Contrast = 0.0f, Saturation = 0.0f; // in percent, from -100 to 100; 0 changes nothing
        Color Filter;
    } Grading;

    // Shifts red and blue apart toward the edges of the picture.
    struct {
        bool Active = false;
        float Intensity = 0.0f; // strength of the effect, from 0 to 1
    } Aberration;

    struct {
        bool Active = false;
        float Intensity = 0.0f, Smoothness = 0.2f; // both from 0 to 1
        Color Tint = Color::Black;
    } Vignette;
};
