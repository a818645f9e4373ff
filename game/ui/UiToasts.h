#pragma once

#include "engine/base/Math.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcon.h"
#include "game/ui/text/Loc.h"

#include <string_view>
#include <vector>

enum class ToastKind { Info, Success, Warning, Error, Reward };

// Short messages that slide in, stay a moment and leave. Three at most, the newest first: from the top of the screen
// downward, or from its bottom upward while a popup is open. Those that a popup would hide wait until it is gone.
namespace UiToasts {
inline constexpr int MaxVisible = 3;
inline constexpr float Height = 66, Spacing = 12; // layout units
inline constexpr float UsualTop = 300, UsualBottom = 44;
inline constexpr float UsualDuration = 2.6f; // seconds

extern float TopOffset, BottomOffset; // of the first one, from the screen's edges

// The text is shown as it is, whoever wrote it.
void Show(std::string_view text, ToastKind kind = ToastKind::Info, float duration = UsualDuration);
void ShowKey(std::string_view key, ToastKind kind = ToastKind::Info, std::vector<LocArg> args = {});
void Clear();

void Hold(bool on); // as often off as on
bool Held();
bool DockedAtBottom();
float SlotY(int slot); // from the layer's upper edge

const UiArt::PillStyle& BadgeStyle(ToastKind kind);
UiIcon IconOf(ToastKind kind);

void Tick(float dt);
void ResetStatics();
} // namespace UiToasts
