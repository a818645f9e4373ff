#pragma once

// The tallest popup that leaves room for toasts below it, even on phones. It is raised above the centre of the screen.
namespace TallPopup {
inline constexpr float Height = 630, Rise = 34; // layout units
}
