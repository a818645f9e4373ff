#pragma once

#include "engine/base/Task.h"

struct CosmeticLook;

namespace CosmeticCatalog {
// Reads the pictures of what somebody wears on another thread, so that he can be shown without a pause.
Task<> PrepareWorn(CosmeticLook look);
} // namespace CosmeticCatalog
