#pragma once

#include "engine/scene/Component.h"

// Marks the place where the player listens. Its position has no effect, because sounds are not positional.
class AudioListener final : public Component {};
