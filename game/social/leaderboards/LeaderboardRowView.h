#pragma once

class Label;
class RectTransform;
struct LeaderboardEntry;
struct UiPlace;

// A line of a board: place, creature, name and crowns.
namespace LeaderboardRowView {
RectTransform& Create(RectTransform& parent, const LeaderboardEntry& entry);

// As the player's language groups it.
void ShowNumber(Label& label, int number);
// The button beside another player's name, if he is somebody real.
void AddSafety(RectTransform& parent, const LeaderboardEntry& entry, const UiPlace& place);
} // namespace LeaderboardRowView
