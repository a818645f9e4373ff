#pragma once

#include "engine/base/Task.h"
#include "game/player/progress/RewardDef.h"
#include "game/ui/Ui.h"

#include <functional>
#include <string>

class MainMenu;

// How rewards look, and how they are celebrated, wherever the player gets some.
namespace ProgressionUi {
inline constexpr Color TicketTint{1, 0.8f, 0.96f}; // of the ticket that stands for season points

// A place on the layer over the menu, for flights that begin there.
Vec2 FlightPoint(const MainMenu& menu, const RectTransform& rect);
Sprite* FlightSprite(RewardKind kind);

UiArt::PillStyle StyleOf(const RewardDef& reward);
// Its picture, as large as the place.
RectTransform& Art(RectTransform& parent, const RewardDef& reward, const UiPlace& place);
// Reads and paints it while the menu is there, so that the first one of that size takes no time.
Task<> PrepareArt(const MainMenu& menu, RewardDef reward, float size);
// Icon and amount on a pill.
Label& Chip(std::string name, RectTransform& parent, const RewardDef& reward, float fontSize, const UiPlace& place);
// A card with small corners.
RectTransform& Plate(std::string name, RectTransform& parent, const UiArt::PillStyle& style, float radius,
                     const UiPlace& place);
UiArt::PillStyle NodeStyle(bool reached); // of a step on the season's track
// Dims a card and puts a check mark on it.
RectTransform& ClaimedOverlay(RectTransform& card, Vec2 size, float radius);

// Shows what the player already has been given: it flies from the point into the counters, and new things get their
// moment. Done is called when all of it is over.
void Celebrate(MainMenu* menu, const RewardDef::Granted& granted, Vec2 from, std::function<void()> done = {});
} // namespace ProgressionUi
