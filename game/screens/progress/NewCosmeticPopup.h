#pragma once

class UiPopup;
struct CosmeticDef;

// Something to wear was won. One can put it on at once.
namespace NewCosmeticPopup {
UiPopup& Open(const CosmeticDef& item); // its Closed is free for the caller
} // namespace NewCosmeticPopup
