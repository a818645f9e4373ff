#pragma once

#include <functional>

class UiPopup;

// Offers the season's premium track: shows some of its rewards and the price.
namespace PremiumPopup {
UiPopup& Open(std::function<void()> buy);
}
