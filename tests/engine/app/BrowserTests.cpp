/*
 * Hands good and bad addresses to Browser::Open and records what reaches the registered opener,
 * which also decides the result for an accepted address.
 */
#include "engine/app/Browser.h"

#include "engine/base/Statics.h"

#include <gtest/gtest.h>

namespace {
TEST(Browser, OpensOnlyWebAddresses) {
    std::vector<std::string> opened;
    EXPECT_FALSE(Browser::Open("https://quorbel.example")) << "without a window";
    Browser::OpenWith([&](const std::string& address) {
        opened.push_back(address);
        return true;
    });
    EXPECT_TRUE(Browser::Open("https://quorbel.example/privacy?lang=tr"));
    for (const char* address : {"", "file:///etc/passwd", "intent://run", "--help", " https://quorbel.example"})
        EXPECT_FALSE(Browser::Open(address)) << address;
    // Comparing the whole list also proves that the refused addresses did not reach the opener.
    EXPECT_EQ(opened, std::vector<std::string>{"https://quorbel.example/privacy?lang=tr"});
    Statics::ResetAll();
}
} // namespace
