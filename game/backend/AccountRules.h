#pragma once

#include <string_view>

// Which usernames and passwords are valid.
namespace AccountRules {
bool UsernameOk(std::string_view username);
bool PasswordOk(std::string_view password);
} // namespace AccountRules
