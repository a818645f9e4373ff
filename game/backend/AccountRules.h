#pragma once

#include <string_view>

// What a username and a password must look like.
namespace AccountRules {
bool UsernameOk(std::string_view username);
bool PasswordOk(std::string_view password);
} // namespace AccountRules
