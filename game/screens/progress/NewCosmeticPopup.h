#pragma once

class UiPopup;
struct CosmeticDef;

// The popup that shows a cosmetic item that the player has won, with a button to wear it at once.
namespace NewCosmeticPopup {
UiPopup& Open(const CosmeticDef& item); // opens the popup; the caller may set its Closed callback
} // namespace NewCosmeticPopup
