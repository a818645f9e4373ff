#pragma once

#include "game/online/PublicLook.h"

#include <string>

class NorbleAvatar;
class RectTransform;
class UiButton;
class UiPopup;
struct UiPlace;

// Another player, and the screen on which they appear: "friends", "leaderboard", "room" or "match".
struct MetPlayer {
    std::string PlayerId, Name;
    std::string Where;
    PublicLook Look; // the popups show it, so that the player recognizes whom they are about
};

// Popups to report and block other players.
namespace PlayerSafetyPopups {
// The small round button next to a player's name. Add it only for players that PlayerSafety::CanActOn accepts. Its
// diameter is the width of its place.
UiButton& ActionsButton(RectTransform& parent, MetPlayer player, const UiPlace& place);

UiPopup& OpenActions(const MetPlayer& player);
UiPopup& OpenReport(const MetPlayer& player);
UiPopup& OpenBlockedList();

NorbleAvatar& AddFace(RectTransform& body, const MetPlayer& player, const UiPlace& place);
} // namespace PlayerSafetyPopups
