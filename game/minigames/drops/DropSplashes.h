#pragma once

#include "game/minigames/drops/DropField.h"

// The small splashes around drops.
namespace DropSplashes {
void Collected(const DropField::Drop& drop);
void Landed(const DropField::Drop& drop);
void DriedUp(const DropField::Drop& drop);
void FellIntoWater(const DropField::Drop& drop);
} // namespace DropSplashes
