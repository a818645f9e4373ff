#pragma once

#include "engine/render/Environment.h"

// How much the picture may cost. It may change at any time; the next frame follows.
struct RenderQuality {
    float Scale = 1.0f; // pixels of the scene per pixel of the picture and axis; canvases are always sharp
    int Samples = 4;    // a pixel: 1, 2 or 4
    // Of the finished scene: rougher than samples, but a fraction of their price where the processor draws.
    bool SmoothsEdges = false;
    ShadowKind Shadows = ShadowKind::Soft;
    float ShadowDistance = 45.0f; // from the camera; 0 for none
    // How fine shadows are. The shadow picture has half as many texels along an edge, or a quarter for soft ones.
    int ShadowSize = 2048;
    bool HalfFloats = true; // light beyond white; without them, or where the device has none, 8 bits serve
    bool PostProcessing = true;
    bool CopiesPicture = true; // for materials that show what is behind them, see Camera
    bool VerticalSync = true;

    // The one in force.
    static RenderQuality& Current();
    static void ResetStatics();
};
