#pragma once

#include "game/minigames/drops/DropField.h"

// Visual effects: the splashes of drops that are collected, land, dry up or fall into the sea.
namespace DropSplashes {
void Collected(const DropField::Drop& drop);
void Landed(const DropField::Drop& drop);
void DriedUp(const DropField::Drop& drop);
void FellIntoWater(const DropField::Drop& drop);
} // namespace DropSplashes
