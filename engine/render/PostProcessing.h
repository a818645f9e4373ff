#pragma once

#include "engine/base/Color.h"
#include "engine/render/CurrentComponent.h"

// What happens to the picture of the scene before the canvases are laid over it.
// Everything may change every frame. Without one the picture is shown as it is.
class PostProcessing final : public CurrentComponent<PostProcessing> {
public:
    // Light above the threshold glows. Scatter is how far: 0 stays close, 1 fills the picture.
    struct {
        bool Active = false;
        float Threshold = 1.0f, Intensity = 0.0f, Scatter = 0.7f;
    } Bloom;

    // Rolls bright light off softly; without it, it is cut at white.
    struct {
        bool Active = false;
    } ToneCurve;

    struct {
        bool Active = false;
        float Exposure = 0.0f;                    // stops
        float Contrast = 0.0f, Saturation = 0.0f; // percent, -100 to 100
        Color Filter;
    } Grading;

    // Colours part toward the edges.
    struct {
        bool Active = false;
        float Intensity = 0.0f; // 0 to 1
    } Aberration;

    struct {
        bool Active = false;
        float Intensity = 0.0f, Smoothness = 0.2f; // 0 to 1
        Color Tint = Color::Black;
    } Vignette;
};
