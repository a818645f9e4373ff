#pragma once

class Label;
class RectTransform;
struct LeaderboardEntry;
struct UiPlace;

// A row of a leaderboard: rank, creature, name and crowns.
namespace LeaderboardRowView {
RectTransform& Create(RectTransform& parent, const LeaderboardEntry& entry);

// Shows a number with the thousands separator of the player's language.
void ShowNumber(Label& label, int number);
// Adds the button to report or block a player, unless the entry is the player's own or a bot's.
void AddSafety(RectTransform& parent, const LeaderboardEntry& entry, const UiPlace& place);
} // namespace LeaderboardRowView
