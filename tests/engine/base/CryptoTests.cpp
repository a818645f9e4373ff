/*
 * Checks hashes, Base64 and ids against fixed strings or rules, and looks up options in an
 * argument list that the test sets itself.
 */
#include "engine/base/CommandLine.h"
#include "engine/base/Crypto.h"

#include <gtest/gtest.h>

TEST(Crypto, AgreesWithPublishedExamples) {
    EXPECT_EQ(Crypto::Hex(Crypto::Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(Crypto::Hex(Crypto::HmacSha256("Jefe", "what do ya want for nothing?")),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
}

TEST(Crypto, ConvertsToAndFromBase64) {
    for (const char* text : {"", "f", "fo", "foo", "foob"}) EXPECT_EQ(Crypto::FromBase64(Crypto::Base64(text)), text);
    // The length is given because a C string would end at the zero byte.
    EXPECT_EQ(Crypto::Base64(std::string_view("\0\xFF", 2)), "AP8=");
    // In "AP9=" the digit 9 stands for the bits 111101. Two bytes use up the first four, and the
    // 01 left over must be zero, as it is in "AP8=".
    for (const char* broken : {"A", "AP8", "AP8*", "====", "A===", "AP=8", "AP9=", " AP8=\n  "})
        EXPECT_FALSE(Crypto::FromBase64(broken)) << broken;
}

TEST(Crypto, MakesIdsThatDiffer) {
    const std::string id = Crypto::Guid();
    EXPECT_EQ(id.size(), 32u);
    EXPECT_EQ(id.find_first_not_of("0123456789abcdef"), std::string::npos);
    EXPECT_NE(id, Crypto::Guid());
}

TEST(CommandLine, FindsOptionsAsTheyWereWritten) {
    CommandLine::Set({"quorbel", "-lang", "tr", "-Nohud", "-lang", "de", "-api=x", "-profile"});
    EXPECT_TRUE(CommandLine::Has("-Nohud") && CommandLine::Has("-profile"));
    // Names match by case and as a whole argument, so "-api=x" does not count as "-api".
    EXPECT_FALSE(CommandLine::Has("-nohud") || CommandLine::Has("-api"));
    // Of two equal options the first one gives the value.
    EXPECT_EQ(CommandLine::Value("-lang"), "tr");
    EXPECT_EQ(CommandLine::Value("-Nohud"), "-lang"); // the next argument, even if it is an option
    EXPECT_EQ(CommandLine::Value("-profile"), std::nullopt);
    CommandLine::ResetStatics();
    EXPECT_FALSE(CommandLine::Has("-lang"));
}
