/*
 * Checks how numbers and texts are written for a language, how they are read back, and how a
 * device's language code is split. Writing depends on the language, while parsing accepts one
 * notation whatever the language is. Most checks are tables of input and expected result, so a new
 * case is a new row.
 */
#include "engine/base/Culture.h"
#include "engine/base/DeviceLocale.h"
#include "engine/base/Parse.h"

#include <gtest/gtest.h>
#include <limits>

namespace {
// An argument that is neither number nor text, to show that formatting takes its words from
// ToString.
struct Key {
    std::string ToString() const { return "Jelly Hill"; }
};
} // namespace

TEST(Culture, WritesNumbersAsTheLanguageDoes) {
    // Rounding comes before the sign and the digits are chosen: 9.96 with one decimal becomes 10
    // and loses the decimal, and -0.04 becomes 0 without a minus.
    const struct {
        const char* Language;
        FormatArgument Value;
        const char* Format;
        const char* Expected;
    } cases[] = {
        {"en", 1234567, "", "1234567"},
        {"en", 1234567, "N0", "1,234,567"},
        {"tr", 1234567, "N0", "1.234.567"},
        {"es", 1234, "N0", "1.234"},
        {"ru", 1234567, "N0", "1\u00A0234\u00A0567"},
        {"hi", 1234567, "N0", "12,34,567"},
        {"ar", 1234567, "N0", "1,234,567"}, // Western digits, as in all other Arabic labels
        {"tr", 2.5f, "", "2,5"},
        {"pt-BR", 0.1f, "", "0,1"},
        {"en", 2.25, "0.#", "2.3"}, // halves round away from zero
        {"en", -2.25, "0.#", "-2.3"},
        {"en", 2.675, "0.00", "2.68"}, // although the nearest binary number is slightly smaller
        {"en", 1.15f, "0.0", "1.2"},
        {"en", 12.0, "0.#", "12"},
        {"en", 9.96, "0.#", "10"},
        {"en", -0.04, "0.#", "0"},
        {"de", 1999.5, "N0", "2.000"},
        {"de", 1234.5, "#,0.00", "1.234,50"},
        {"en", 7, "D2", "07"},
        {"en", -7, "00", "-07"},
        {"en", 4.25f, "000.0", "004.3"},
        {"en", 0.5, ".00", ".50"},
        {"en", 1e20, "0", "100000000000000000000"},
        {"en", 0.00001, "0.##", "0"},
        {"en", std::numeric_limits<std::int64_t>::min(), "", "-9223372036854775808"},
        {"en", std::numeric_limits<double>::infinity(), "N0", "∞"},
        {"en", 5, "?", "5"},
        {"en", "text", "N0", "text"},
        {"xx", 1234.5, "N1", "1,234.5"}, // unknown languages use the English format
        {"no language", 1234, "N0", "1,234"},
        {"", 1234, "N0", "1,234"},
    };
    for (const auto& [language, value, format, expected] : cases)
        EXPECT_EQ(Culture::Of(language).Show(value, format), expected) << language << " " << format;
    // The fallback culture has an empty code and does not repeat the unknown one.
    EXPECT_EQ(Culture::Of("xx").Code(), "");
    EXPECT_EQ(Culture::Of("tr").ToUpper("iğne"), "İĞNE");
}

TEST(Culture, FillsPlaceholders) {
    const Culture& turkish = Culture::Of("tr");
    // Doubled braces stand for one brace, so the last part is an opening brace, argument 0 and a
    // closing brace.
    EXPECT_EQ(*turkish.Format("{0}: {1:0.#} / {2:N0} {{{0}}}", {"Ayşe", 2.25f, 12000}), "Ayşe: 2,3 / 12.000 {Ayşe}");
    EXPECT_EQ(*turkish.Format("{0:00}:{1:00}:{2:D2}", {2, 3, 4}), "02:03:04");
    // An argument without a value is written as nothing and is no error.
    EXPECT_EQ(*turkish.Format("[{1}][{0}]", {Key(), FormatArgument()}), "[][Jelly Hill]");
    // With the two arguments 1 and 1.5, "{2}" is out of range and "{1:D2}" fails because D wants a
    // whole number.
    for (const char* broken : {"{", "a } b", "{0", "{}", "{x}", "{-1}", "{2}", "{0:Q}", "{1:D2}", "{0:{1}}"})
        EXPECT_FALSE(turkish.Format(broken, {1, 1.5})) << broken;
    EXPECT_NE(turkish.Format("{2}", {1, 2}).Error().find("argument 2"), std::string::npos);
}

TEST(Parse, ReadsNumbersTheSameInEveryLanguage) {
    EXPECT_EQ(Parse::Int(" +42\n"), 42);
    // The lowest int has no positive counterpart, so reading the digits first and negating them in
    // an int would overflow.
    EXPECT_EQ(Parse::Int("-2147483648"), std::numeric_limits<int>::min());
    EXPECT_EQ(Parse::Long("638000000000000000"), 638000000000000000);
    for (const char* wrong : {"", " ", "+", "+-1", "1.5", "12abc", "1 2", "2147483648", "0x10"})
        EXPECT_FALSE(Parse::Int(wrong)) << wrong;
    EXPECT_EQ(Parse::Float("1.5e2"), 150.0f);
    EXPECT_EQ(Parse::Float(" -.5 "), -0.5f);
    EXPECT_EQ(Parse::Double("+0.1"), 0.1);
    // 1e99 would fit a double but exceeds the range of a float, and a comma is refused even though
    // some languages write it.
    for (const char* wrong : {"1,5", "nan", "inf", "1e99", "1.5f", ""}) EXPECT_FALSE(Parse::Float(wrong)) << wrong;
}

TEST(DeviceLocale, TellsLanguageAndRegion) {
    const struct {
        const char *Code, *Language, *Region;
    } cases[] = {{"pt-BR", "pt", "BR"},      {"tr", "tr", ""},           {"", "", ""},
                 {"zh-CN", "zh-Hans", "CN"}, {"zh-TW", "zh-Hant", "TW"}, {"zh", "zh", ""}};
    // Chinese gets its script from the region, CN or TW; without a region the plain "zh" stays.
    for (const auto& [code, language, region] : cases) {
        DeviceLocale::Set(code);
        EXPECT_EQ(DeviceLocale::Language(), language) << code;
        EXPECT_EQ(DeviceLocale::Region(), region) << code;
    }
    DeviceLocale::ResetStatics();
}
