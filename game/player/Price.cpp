/*
 * Picks a price's icon: the gem for Kristal, otherwise the drop.
 */
#include "game/player/Price.h"

#include "game/ui/art/UiIcon.h"

UiIcon Price::Icon() const { return Currency == ::Currency::Kristal ? UiIcon::Gem : UiIcon::Drop; }
