/*
 * These tests check that names are measured, cleaned and generated by fixed rules. Validate judges
 * a name as it stands, Clean only tidies blanks and control characters, and Random joins an
 * adjective, a noun and a number from the text table. Tables of cases hold the expected results,
 * including the limits of 3 to 18 visible characters and 255 bytes.
 */
#include "game/player/PlayerNames.h"

#include "engine/base/Random.h"
#include "tests/game/GameFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

TEST(PlayerNames, AreMeasuredInVisibleCharacters) {
    const std::string accent = "\u0301", nineteen(19, 'a');
    // The accent takes two bytes, so 126 of them bring "abc" to exactly 255 bytes while it still
    // shows three characters. One more letter makes only four visible characters but 256 bytes, so
    // the byte limit alone rejects it.
    std::string towering = "abc";
    while (towering.size() < 255) towering += accent;
    const struct {
        std::string Name;
        NameIssue Expected;
    } cases[] = {
        {"", NameIssue::Empty},
        {"ab", NameIssue::TooShort},
        {"ab" + accent, NameIssue::TooShort},
        {"abc" + accent, NameIssue::None},
        {nineteen, NameIssue::TooLong},
        {nineteen.substr(1), NameIssue::None},
        // 18 letters, although they are 20 code points.
        {"e" + accent + "e" + accent + nineteen.substr(3), NameIssue::None},
        {towering, NameIssue::None}, // 255 bytes are allowed
        {towering + "d", NameIssue::TooLong},
        {"Şişko İğde", NameIssue::None},
        {"ゼリー王", NameIssue::None},
        {"٣٤٥", NameIssue::None},
        {"a.b-c_d", NameIssue::None},
        {"...", NameIssue::InvalidCharacters},
        {"abc!", NameIssue::InvalidCharacters},
        {"a\tbc", NameIssue::InvalidCharacters},
        {"abc😀", NameIssue::InvalidCharacters},
        {"𝓙𝓮𝓵𝓵𝔂", NameIssue::InvalidCharacters},
        {"abc\xFF", NameIssue::InvalidCharacters},
    };
    for (const auto& [name, expected] : cases) EXPECT_EQ(PlayerNames::Validate(name), expected) << name;
}

TEST(PlayerNames, LoseOnlyBlanksAndControlCharacters) {
    // A run of mixed blanks, wide ones included, shrinks to one space. Clean keeps the emoji
    // although Validate rejects it. The literal with \x01 is split because the hex escape would
    // otherwise swallow the b.
    const struct {
        const char *Raw, *Clean;
    } cases[] = {
        {"Jelly\tKing\n", "Jelly King"},
        {"  a \u00A0\u3000 b  ", "a b"},
        {"a\x01"
         "b\x7F",
         "ab"},
        {"é!😀", "é!😀"},
        {" \n ", ""},
        {"", ""},
    };
    for (const auto& [raw, clean] : cases) EXPECT_EQ(PlayerNames::Clean(raw), clean);
}

TEST(PlayerNames, DependOnlyOnTheSeed) {
    const struct {
        const char *Adjectives, *Nouns, *Expected;
    } cases[] = {
        {"Tiny | Bouncy||Unbelievably", "Blob|Jelly", "Bouncy Blob60"}, // "Unbelievably Jelly79" is too long
        {"Quite long", "Blobs", "Quite long Blobs79"},                  // slightly long, but there is no better one
        {"Much too long indeed", "Blob", "Blob42"},
        {" | ", "Blob", "Norble753"},
        {"", "", "Norble753"},
    };
    for (const auto& [adjectives, nouns, expected] : cases) {
        const GameFolder game(fmt::format("key,en\nnamegen.adjectives,{}\nnamegen.nouns,{}\n", adjectives, nouns));
        // Each row starts a new generator with the same seed, so the draws of one row cannot shift
        // the result of the next. An adjective that is far too long is dropped, and a list of
        // nothing but blanks counts as empty.
        SeededRandom random(0);
        EXPECT_EQ(PlayerNames::Random(random), expected);
    }
}

TEST(PlayerNames, ANewRandomNameDiffersFromTheLast) {
    const GameFolder game("key,en\nnamegen.adjectives,Tiny|Bouncy\nnamegen.nouns,Blob|Jelly\n");
    // No seed is given here, so only the difference between the two names can be tested.
    const std::string previous = PlayerNames::Random();
    EXPECT_NE(PlayerNames::RandomOtherThan(previous), previous);
}
