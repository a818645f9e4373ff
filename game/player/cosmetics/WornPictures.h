#pragma once

#include "engine/base/Task.h"

struct CosmeticLook;

namespace CosmeticCatalog {
// Loads the pictures of an outfit's items on another thread, so that showing them doesn't stall the game.
Task<> PrepareWorn(CosmeticLook look);
} // namespace CosmeticCatalog
