#pragma once

#include "engine/scene/Component.h"

namespace UiFx {
// Whether small endless animations run. Slow devices go without them.
bool IdleAllowed();
// Length of the last frame in real seconds, so that menus keep moving while the game is paused. It is capped, so that
// nothing jumps after a hitch.
float FrameTime(float most = 0.05f);
void ResetStatics();
} // namespace UiFx

// Marks a widget that sticks out of its card on purpose, so that the layout audit accepts it and its children.
class UiOverhang final : public Component {};
