#pragma once

#include "engine/scene/Component.h"

// Marks where one listens. Sounds are flat, so it matters only that there is one.
class AudioListener final : public Component {};
