#pragma once

#include "engine/render/Environment.h"

// Trades looks for speed. Changes take effect in the next frame.
struct RenderQuality {
    float Scale = 1.0f; // resolution of the scene relative to the window's, per axis; canvases always have the full one
    int Samples = 4;    // samples per pixel: 1, 2 or 4
    // Smooths edges in the finished picture of the scene. This is rougher than several samples per pixel, but much
    // cheaper on devices that draw with the CPU.
    bool SmoothsEdges = false;
    ShadowKind Shadows = ShadowKind::Soft;
    float ShadowDistance = 45.0f; // in units from the camera; 0 for no shadows
    // Resolution of the shadows. The shadow map has half as many texels per side, or a quarter for soft shadows.
    int ShadowSize = 2048;
    bool HalfFloats = true; // 16 bits per channel where supported, else 8; allows light brighter than white
    bool PostProcessing = true;
    bool CopiesPicture = true; // copies the solid objects for materials that show what is behind them, see Camera
    bool VerticalSync = true;

    // The settings in use.
    static RenderQuality& Current();
    static void ResetStatics();
};
