#pragma once

class UiPopup;

// The player's own card: his creature, his name, what he has done so far, and his friend code.
namespace ProfilePopup {
UiPopup& Open();
}
