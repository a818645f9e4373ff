#pragma once

// The tallest card that leaves room for toasts below it, also on phones: so far above the middle.
namespace TallPopup {
inline constexpr float Height = 630, Rise = 34; // layout units
}
