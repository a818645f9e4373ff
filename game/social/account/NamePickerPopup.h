#pragma once

class UiPopup;

// Lets the player change their name.
namespace NamePickerPopup {
UiPopup& Open();
}
