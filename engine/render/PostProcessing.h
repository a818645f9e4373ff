#pragma once

#include "engine/base/Color.h"
#include "engine/render/CurrentComponent.h"

// Effects on the picture of the scene, applied before the canvases are drawn on top. All values may change in every
// frame. Without this component the picture is shown as it is.
class PostProcessing final : public CurrentComponent<PostProcessing> {
public:
    // The bloom, which makes light above the threshold glow. Scatter is how far the glow spreads: 0 stays close, 1
    // fills the picture.
    struct {
        bool Active = false;
        float Threshold = 1.0f, Intensity = 0.0f, Scatter = 0.7f;
    } Bloom;

    // The tone curve, which compresses bright light softly. Without it, everything brighter than white is cut off.
    struct {
        bool Active = false;
    } ToneCurve;

    struct {
        bool Active = false;
        float Exposure = 0.0f; // brightness in stops: each one doubles it
        // In percent, from -100 to 100; 0 leaves contrast or saturation as it is.
        float Contrast = 0.0f, Saturation = 0.0f;
        Color Filter;
    } Grading;

    // The effect that shifts red and blue apart toward the edges of the picture.
    struct {
        bool Active = false;
        float Intensity = 0.0f; // strength of the colour shift, from 0 to 1
    } Aberration;

    struct {
        bool Active = false;
        float Intensity = 0.0f, Smoothness = 0.2f; // strength and softness of the tinted edges, both from 0 to 1
        Color Tint = Color::Black;
    } Vignette;
};
