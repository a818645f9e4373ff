#pragma once

#include <functional>

class UiPopup;

// What the season's premium track holds, and its price.
namespace PremiumPopup {
UiPopup& Open(std::function<void()> buy);
}
