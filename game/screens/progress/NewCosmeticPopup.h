#pragma once

class UiPopup;
struct CosmeticDef;

// Shows a cosmetic item that the player has won, with a button to wear it at once.
namespace NewCosmeticPopup {
UiPopup& Open(const CosmeticDef& item); // the caller may set the popup's Closed callback
} // namespace NewCosmeticPopup
