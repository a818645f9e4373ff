/*
 * Checks the handling of UTF-8 text: repair of broken bytes, counting in UTF-16 units, splitting
 * into visible characters, classes of characters, normal forms and case. The samples mix scripts
 * and emoji, because one visible character may consist of several code points and one code point
 * of several bytes or units.
 */
#include "engine/base/Unicode.h"

#include <gtest/gtest.h>

namespace {
using Strings = std::vector<std::string_view>;
}

TEST(Unicode, ReplacesInvalidBytesAndKeepsTheRest) {
    for (const char* fine : {"", "plain", "Şişli", "日本", "👩‍👧"}) {
        EXPECT_TRUE(Unicode::IsValid(fine)) << fine;
        EXPECT_EQ(Unicode::Repaired(fine), fine);
    }
    // A cut-off beginning of a valid character becomes one replacement character. Where no valid
    // character can begin that way, every byte gets its own, so C0 AF gives two and ED A0 80
    // three.
    const struct {
        std::string_view Broken, Repaired;
    } cases[] = {
        {"a\xFF"
         "b",
         "a\uFFFDb"},                           // this byte never occurs in UTF-8
        {"a\xE6\x97", "a\uFFFD"},               // a truncated character
        {"\xC0\xAF", "\uFFFD\uFFFD"},           // an overlong encoding of a slash
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"}, // half of a surrogate pair
    };
    for (const auto& [broken, repaired] : cases) {
        EXPECT_FALSE(Unicode::IsValid(broken));
        EXPECT_EQ(Unicode::Repaired(broken), repaired);
    }
}

TEST(Unicode, CountsInUnitsOfUtf16) {
    std::u16string units;
    for (const char16_t unit : Unicode::Units("aé😀z")) units += unit;
    EXPECT_EQ(units, u"aé😀z");
    // The emoji takes two units and the other characters take one, which makes five.
    EXPECT_EQ(Unicode::UnitCount("aé😀z"), 5);
    EXPECT_EQ(Unicode::FirstUnits("aé😀z", 4), "aé😀");
    EXPECT_EQ(Unicode::FirstUnits("aé😀z", 3), "aé"); // never splits a surrogate pair
    EXPECT_EQ(Unicode::FirstUnits("aé", 9), "aé");
}

TEST(Unicode, SplitsIntoCharactersAsReadersSeeThem) {
    EXPECT_EQ(Unicode::Characters("ne\u0301e"), (Strings{"n", "e\u0301", "e"}));
    // A flag is a pair of code points, and the family is three emoji held together by joiners.
    EXPECT_EQ(Unicode::Characters("🇹🇷👩‍👧‍👦한"), (Strings{"🇹🇷", "👩‍👧‍👦", "한"}));
    EXPECT_TRUE(Unicode::Characters("").empty());
}

TEST(Unicode, KnowsLettersOfEveryScript) {
    // The loop also visits the zero that ends the literal; this is the one value that must not be
    // a letter.
    for (const char32_t letter : U"aЖعन漢ı") EXPECT_EQ(Unicode::IsLetter(letter), letter != 0);
    EXPECT_TRUE(Unicode::IsDigit(U'7') && Unicode::IsDigit(U'٧') && !Unicode::IsDigit(U'²')
                && !Unicode::IsLetter(U'7'));
    EXPECT_TRUE(Unicode::IsWhiteSpace(U'\t') && Unicode::IsWhiteSpace(0xA0) && !Unicode::IsWhiteSpace(0x200B));
    // A zero-width joiner, which family emoji need, is no control character.
    EXPECT_TRUE(Unicode::IsControl(U'\n') && !Unicode::IsControl(0x200D));
    // The first is the accent that combines with the letter before it, the second the accent that
    // stands alone.
    EXPECT_TRUE(Unicode::IsNonSpacingMark(0x301) && !Unicode::IsNonSpacingMark(U'´'));
    EXPECT_EQ(Unicode::Trim("\u00A0 two words\r\n"), "two words");
    EXPECT_EQ(Unicode::Trim(" \u3000 "), "");
}

TEST(Unicode, NormalizesTexts) {
    EXPECT_EQ(Unicode::Nfc("e\u0301"), "é");
    EXPECT_EQ(Unicode::Nfd("é"), "e\u0301");
    EXPECT_EQ(Unicode::Nfkc("Ｎｏｒ①ﬁ"), "Nor1fi");
    // The dotless ı is a letter of its own and not an i without its mark. Korean syllables can be
    // decomposed as well and must come out whole.
    EXPECT_EQ(Unicode::WithoutDiacritics("Çöğüş Ñandú ı 한글"), "Cogus Nandu ı 한글");
}

TEST(Unicode, ChangesCaseByTheRulesOfALanguage) {
    EXPECT_EQ(Unicode::ToUpper("title iı"), "TITLE II");
    EXPECT_EQ(Unicode::ToUpper("title iı", "tr"), "TİTLE İI");
    EXPECT_EQ(Unicode::ToLower("ISPARTA Ж", "tr"), "ısparta ж");
    EXPECT_TRUE(Unicode::EqualsIgnoringCase("pt-BR", "PT-br"));
    EXPECT_TRUE(Unicode::EqualsIgnoringCase("ÇAY", "çay"));
    EXPECT_FALSE(Unicode::EqualsIgnoringCase("i", "ı"));
    EXPECT_FALSE(Unicode::EqualsIgnoringCase("room", "rooms"));
}
