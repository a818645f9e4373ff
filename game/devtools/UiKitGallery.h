#pragma once

class UiPopup;

// Every kind of widget in one place, to be pressed and looked at. Nothing in there touches the player's data.
namespace UiKitGallery {
enum Tab { Buttons, Controls, Feedback };
inline constexpr int TabCount = 3;

UiPopup& Open(int tab = Buttons); // the open one, whatever its tab, when there is one
bool IsOpen();
void ResetStatics();
} // namespace UiKitGallery
