#pragma once

#include <functional>
#include <string>

// The player's web browser.
namespace Browser {
// Shows a page (https or http). False, with a line in the log, when that can't be.
bool Open(const std::string& address);

// Who opens pages: the window layer, or a test that wants to know which.
void OpenWith(std::function<bool(const std::string&)> opener);
void ResetStatics();
} // namespace Browser
