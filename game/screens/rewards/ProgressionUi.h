#pragma once

#include "engine/base/Task.h"
#include "game/player/progress/RewardDef.h"
#include "game/ui/Ui.h"

#include <functional>
#include <string>

class MainMenu;

// Shared widgets for rewards, and the celebration when the player gets some.
namespace ProgressionUi {
inline constexpr Color TicketTint{1, 0.8f, 0.96f}; // colour of the ticket icon when it stands for season points

// Converts the centre of a widget to a position on the menu's flight layer, where icons fly above everything.
Vec2 FlightPoint(const MainMenu& menu, const RectTransform& rect);
Sprite* FlightSprite(RewardKind kind);

UiArt::PillStyle StyleOf(const RewardDef& reward);
// Creates a picture of the reward that fills the place.
RectTransform& Art(RectTransform& parent, const RewardDef& reward, const UiPlace& place);
// Loads and paints the picture in the background, so that the first one of this size appears without a delay.
Task<> PrepareArt(const MainMenu& menu, RewardDef reward, float size);
// Creates a pill with the reward's icon and amount.
Label& Chip(std::string name, RectTransform& parent, const RewardDef& reward, float fontSize, const UiPlace& place);
// Creates a flat card whose corners have the given radius.
RectTransform& Plate(std::string name, RectTransform& parent, const UiArt::PillStyle& style, float radius,
                     const UiPlace& place);
UiArt::PillStyle NodeStyle(bool reached); // returns the look of a tier's disc on the season track
// Dims a card and puts a check mark on it.
RectTransform& ClaimedOverlay(RectTransform& card, Vec2 size, float radius);

// Celebrates a reward that was already credited to the player: icons fly from the point to the counters, and new items
// and creatures are presented. Calls `done` when everything has finished.
void Celebrate(MainMenu* menu, const RewardDef::Granted& granted, Vec2 from, std::function<void()> done = {});
} // namespace ProgressionUi
