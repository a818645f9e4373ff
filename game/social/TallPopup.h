#pragma once

// The tallest popup that leaves room for toasts below it, even on phones. It is raised above the centre of the screen.
namespace TallPopup {
inline constexpr float Height = 630, Rise = 34; // the popup's height, and how far it is raised, in layout units
}
