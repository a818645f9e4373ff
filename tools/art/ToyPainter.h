#pragma once

#include "game/look/SdfCanvas.h"
#include "tools/art/Drawing.h"

// Turns flat drawings into puffy toys: every part bulges and catches the sun, and a line of ink runs around them all.
namespace ToyPainter {
SdfCanvas Paint(const Drawing& drawing);
}
