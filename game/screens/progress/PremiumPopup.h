#pragma once

#include <functional>

class UiPopup;

// The popup that offers the season's premium track. It shows some of its rewards and the price.
namespace PremiumPopup {
UiPopup& Open(std::function<void()> buy);
}
