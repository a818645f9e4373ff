#pragma once

#include <functional>
#include <string>

// Opens pages in the player's web browser.
namespace Browser {
// Opens an http or https page. Returns false and logs a warning when that fails.
bool Open(const std::string& address);

// Sets the function that opens pages: the window layer's, or one of a test that checks the address.
void OpenWith(std::function<bool(const std::string&)> opener);
void ResetStatics();
} // namespace Browser
