#pragma once

#include "engine/scene/Component.h"

// Small motion that never stops: weak devices go without.
namespace UiFx {
bool IdleAllowed();
// Of a frame, in real seconds: menus move while the game stands still. After a hitch nothing jumps.
float FrameTime(float most = 0.05f);
void ResetStatics();
} // namespace UiFx

// Marks what sticks out of its card on purpose, and all below it.
class UiOverhang final : public Component {};
