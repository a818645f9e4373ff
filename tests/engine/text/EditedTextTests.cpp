#include "engine/text/EditedText.h"

#include <gtest/gtest.h>

namespace {
using Step = EditedText::Step;

const std::string Accent = "e\u0301";                                    // two code points, one letter
const std::string Family = "\U0001F468\u200D\U0001F469\u200D\U0001F467"; // five code points, one emoji
} // namespace

TEST(EditedText, CountsStepsAndErasesByVisibleCharacters) {
    EditedText line;
    line.SetText("a" + Accent + Family + "ş");
    EXPECT_EQ(EditedText::CountCharacters(line.Text()), 4);
    line.Erase(line.Before(line.Caret(), Step::Character));
    line.Erase(line.Before(line.Caret(), Step::Character));
    EXPECT_EQ(line.Text(), "a" + Accent);
    line.Place(2); // between a letter and its accent: moves behind both
    EXPECT_EQ(line.Caret(), 4);
    line.Place(line.Before(4, Step::Character));
    EXPECT_EQ(line.Caret(), 1);
}

TEST(EditedText, KeepsToItsLimit) {
    const struct {
        std::string Before, Added, After;
    } cases[] = {
        {"abc", "de", "abcd"},                 // the limit here is 4 characters
        {"abc", Accent + "x", "abc" + Accent}, // an accent does not count as a character
        {"abcd", Accent, "abcd"},              // a full line takes no accent for its last letter
        {"abc", Family, "abc" + Family},
        {"",
         "\xffo\xc3k\n\t\x01"
         "ay!",
         "okay"}, // without invalid bytes, line breaks and control characters
    };
    for (const auto& [before, added, after] : cases) {
        EditedText line;
        line.SetText(before, 4);
        line.Insert(added, 4);
        EXPECT_EQ(line.Text(), after);
    }
}

TEST(EditedText, AFilterCanChangeOrRefuseCharacters) {
    const auto code = [](const std::string&, int, char32_t added) -> char32_t {
        if (added >= 'a' && added <= 'z') return added - 'a' + 'A';
        return added == '-' || (added >= '0' && added <= '9') ? added : 0;
    };
    EditedText line;
    line.Insert("ab 7-ç", 8, code);
    EXPECT_EQ(line.Text(), "AB7-");
    line.SelectAll();
    line.Insert("!", 8, code); // the filter refuses this, so the selection stays
    EXPECT_EQ(line.Selected(), "AB7-");
    line.Insert("x", 8, code);
    EXPECT_EQ(line.Text(), "X");
}

TEST(EditedText, KnowsWords) {
    EditedText line;
    line.SetText("round jelly, creatures");
    EXPECT_EQ(line.After(0, Step::Word), 5);
    EXPECT_EQ(line.After(5, Step::Word), 11);
    EXPECT_EQ(line.Before(13, Step::Word), 6);
    EXPECT_EQ(line.Before(22, Step::Word), 13);
    line.SelectWord(8);
    EXPECT_EQ(line.Selected(), "jelly");
    line.SelectWord(22); // the caret is to the right of the last letter
    EXPECT_EQ(line.Selected(), "creatures");
}
