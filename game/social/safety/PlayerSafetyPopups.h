#pragma once

#include "game/online/PublicLook.h"

#include <string>

class NorbleAvatar;
class RectTransform;
class UiButton;
class UiPopup;
struct UiPlace;

// Another player whom one sees on a screen: "friends", "leaderboard", "room" or "match".
struct MetPlayer {
    std::string PlayerId, Name;
    std::string Where;
    PublicLook Look; // so that one sees whom it is about
};

// Here the player reports others, and keeps them away from himself.
namespace PlayerSafetyPopups {
// The small round button beside the name of everybody whom PlayerSafety::CanActOn accepts; it is as wide as its place.
UiButton& ActionsButton(RectTransform& parent, MetPlayer player, const UiPlace& place);

UiPopup& OpenActions(const MetPlayer& player);
UiPopup& OpenReport(const MetPlayer& player);
UiPopup& OpenBlockedList();

NorbleAvatar& AddFace(RectTransform& body, const MetPlayer& player, const UiPlace& place);
} // namespace PlayerSafetyPopups
