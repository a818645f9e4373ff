#pragma once

#include "game/look/SdfCanvas.h"
#include "tools/art/Drawing.h"

// Turns flat drawings into puffy toys: every part bulges and is lit by the sun, and the whole gets an ink outline.
namespace ToyPainter {
SdfCanvas Paint(const Drawing& drawing);
}
