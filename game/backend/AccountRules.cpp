#include "game/backend/AccountRules.h"

#include "engine/base/Unicode.h"

#include <algorithm>

bool AccountRules::UsernameOk(std::string_view username) {
    const std::string name = Unicode::ToLower(Unicode::Trim(username));
    const auto isPlain = [](char letter) {
        return (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9');
    };
    return name.size() >= 3 && name.size() <= 20 && isPlain(name.front())
           && std::ranges::all_of(
               name, [&](char letter) { return isPlain(letter) || letter == '-' || letter == '.' || letter == '_'; });
}

bool AccountRules::PasswordOk(std::string_view password) {
    const int length = Unicode::UnitCount(password);
    bool hasLetter = false, hasDigit = false;
    for (const char32_t point : Unicode::Points(password)) {
        hasLetter |= Unicode::IsLetter(point);
        hasDigit |= Unicode::IsDigit(point);
    }
    return length >= 8 && length <= 64 && hasLetter && hasDigit;
}
