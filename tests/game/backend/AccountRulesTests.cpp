/*
 * Checks names and passwords on both sides of each limit.
 */
#include "game/backend/AccountRules.h"

#include <gtest/gtest.h>
#include <string>

TEST(AccountRules, AcceptOnlyValidUsernamesAndPasswords) {
    // Spaces around a name don't count, and 20 characters are the most.
    for (const std::string name : {"abc", "  Deniz-01 ", "9_._", "abcdefghijklmnopqrst"})
        EXPECT_TRUE(AccountRules::UsernameOk(name)) << name;
    for (const std::string name : {"", "ab", "_abc", "abcdefghijklmnopqrstu", "çam", "a b c"})
        EXPECT_FALSE(AccountRules::UsernameOk(name)) << name;
    // Letters and digits of other scripts count too; 8 characters are enough, while 65 are too
    // many.
    for (const std::string password : {"jelly123", "şifre٣٣٣", " 1234567a"})
        EXPECT_TRUE(AccountRules::PasswordOk(password)) << password;
    for (const std::string& password :
         {std::string("jelly12"), std::string("jellyjelly"), std::string("12345678"), "a" + std::string(64, '1')})
        EXPECT_FALSE(AccountRules::PasswordOk(password)) << password;
}
