#pragma once

class UiPopup;

// Another name for the player.
namespace NamePickerPopup {
UiPopup& Open();
}
