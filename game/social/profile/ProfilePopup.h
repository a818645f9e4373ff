#pragma once

class UiPopup;

// Shows the player's own creature, name, statistics and friend code.
namespace ProfilePopup {
UiPopup& Open();
}
