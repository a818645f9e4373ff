#pragma once

class UiPopup;

// A popup with every kind of widget, for trying them out. It never changes the player's data.
namespace UiKitGallery {
enum Tab { Buttons, Controls, Feedback };
inline constexpr int TabCount = 3;

UiPopup& Open(int tab = Buttons); // returns the gallery that is already open, if any, and leaves its tab as it is
bool IsOpen();
void ResetStatics();
} // namespace UiKitGallery
