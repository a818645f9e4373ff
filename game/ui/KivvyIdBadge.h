#pragma once

class RectTransform;
struct UiPlace;

// The badge of the player's account: a small purple pill. Its width follows from the place's height.
namespace KivvyIdBadge {
RectTransform& Create(RectTransform& parent, const UiPlace& place);
}
