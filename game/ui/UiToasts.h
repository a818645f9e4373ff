#pragma once

#include "engine/base/Math.h"
#include "game/ui/art/PillStyle.h"
#include "game/ui/text/Loc.h"

#include <string_view>
#include <vector>

enum class UiIcon;
class RectTransform;

enum class ToastKind { Info, Success, Warning, Error, Reward };

// Toasts: short messages that slide in, stay a moment and leave. At most three are visible, the newest first. They
// stack down from the top of the screen, or up from the bottom while a popup is open. Toasts that the popup would cover
// wait until it closes.
namespace UiToasts {
inline constexpr int MaxVisible = 3;
inline constexpr float Height = 66, Spacing = 12; // height of a toast and gap between two, in layout units
inline constexpr float UsualTop = 300, UsualBottom = 44;
inline constexpr float UsualDuration = 2.6f; // seconds that a toast stays

extern float TopOffset, BottomOffset; // distance of the first toast from the screen's edge

// Shows a toast. The text is shown as it is, so it is safe for text that other players wrote.
void Show(std::string_view text, ToastKind kind = ToastKind::Info, float duration = UsualDuration);
void ShowKey(std::string_view key, ToastKind kind = ToastKind::Info, std::vector<LocArg> args = {});
void Clear();

void Hold(bool on); // hides all toasts; each Hold(true) needs its Hold(false)
bool Held();
bool DockedAtBottom();
float SlotY(int slot);                  // height of a toast's place, relative to the layer's top edge
bool Covers(const RectTransform& rect); // whether a visible toast lies over the rectangle

const UiArt::PillStyle& BadgeStyle(ToastKind kind);
UiIcon IconOf(ToastKind kind);

void Tick(float dt);
void ResetStatics();
} // namespace UiToasts
