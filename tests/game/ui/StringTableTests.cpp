#include "engine/base/Statics.h"
#include "engine/store/Resources.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphStore.h"
#include "engine/text/TextLayout.h"

#include <gtest/gtest.h>

#include "tests/support/BuiltResources.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <vector>

namespace {
using Row = std::vector<std::string>;

const Row Languages{"en", "tr", "de", "fr", "es", "pt-BR", "it", "ru", "ar", "zh", "ja", "ko"};

// A plural such as "{0:p:a drop|{0} drops}": the number of the argument, then one form for each kind of number.
const std::regex Selector{R"(\{(\d+):p:((?:[^{}]|\{\d+\})*)\})"};
const std::regex Placeholder{R"(\{(\d+)\})"};

constexpr std::size_t LongestName = 16; // most letters that a random name may have
constexpr std::size_t FewestWords = 25; // enough that names rarely repeat within a lobby

std::vector<Row> ReadTable() {
    std::ifstream file{std::string(BuiltResources) + "/Quorbel/Localization/Strings.csv", std::ios::binary};
    const std::string text{std::istreambuf_iterator<char>{file}, {}};
    std::vector<Row> rows;
    Row row{""};
    bool quoted = false;
    for (const char character : text) {
        if (character == '"')
            quoted = !quoted; // a doubled quote has no effect on the columns
        else if (character == ',' && !quoted)
            row.emplace_back();
        else if (character == '\n' && !quoted) {
            if (!row[0].empty() && row[0][0] != '#') rows.push_back(row);
            row = {""};
        } else
            row.back() += character;
    }
    return rows;
}

Row Split(const std::string& text, char separator) {
    Row parts{""};
    for (const char character : text)
        if (character == separator)
            parts.emplace_back();
        else
            parts.back() += character;
    return parts;
}

std::size_t Letters(const std::string& text) {
    return static_cast<std::size_t>(
        std::ranges::count_if(text, [](char byte) { return (static_cast<unsigned char>(byte) & 0xC0) != 0x80; }));
}

std::size_t LongestOf(const Row& words) {
    std::size_t longest = 0;
    for (const std::string& word : words) longest = std::max(longest, Letters(word));
    return longest;
}

// All translated texts by their key. ForEachText runs a check for every text in every language.
struct StringTable : testing::Test {
    std::vector<Row> rows = ReadTable();
    std::map<std::string, Row> texts;

    void SetUp() override {
        ASSERT_FALSE(rows.empty());
        ASSERT_EQ(Row(rows[0].begin() + 1, rows[0].end()), Languages);
        for (std::size_t index = 1; index < rows.size(); ++index) {
            const Row& row = rows[index];
            ASSERT_EQ(row.size(), Languages.size() + 1) << row[0];
            if (row[0][0] == '@') continue;
            EXPECT_TRUE(texts.emplace(row[0], Row(row.begin() + 1, row.end())).second) << row[0] << " stands twice";
        }
    }

    template <class Check> void ForEachText(Check check) const {
        for (const auto& [key, row] : texts)
            for (std::size_t column = 0; column < row.size(); ++column) {
                SCOPED_TRACE(key + " in " + Languages[column] + ": " + row[column]);
                check(row, Languages[column], row[column]);
            }
    }
};

// The arguments that a text shows, in plurals or plain, but not those that only choose a plural. Contains "broken" when
// a placeholder is damaged.
std::set<std::string> ArgumentsOf(const std::string& text) {
    std::set<std::string> arguments;
    const std::string forms = std::regex_replace(text, Selector, "$2");
    for (std::sregex_iterator match{forms.begin(), forms.end(), Placeholder}, end; match != end; ++match)
        arguments.insert((*match)[1]);
    if (std::regex_replace(forms, Placeholder, "").find_first_of("{}") != std::string::npos) arguments.insert("broken");
    return arguments;
}
} // namespace

TEST_F(StringTable, HasEveryTextInEveryLanguageWithTheSameArguments) {
    ForEachText([](const Row& row, const std::string&, const std::string& text) {
        EXPECT_NE(text.find_first_not_of(' '), std::string::npos);
        EXPECT_EQ(ArgumentsOf(text), ArgumentsOf(row[0]));
        EXPECT_FALSE(ArgumentsOf(text).contains("broken"));
    });
}

TEST_F(StringTable, UsesOnlyLettersThatTheFontsHave) {
    Resources::SetFolder(BuiltResources);
    for (const FontRole role : {FontRole::Display, FontRole::Body})
        ForEachText([&](const Row&, const std::string& language, const std::string& text) {
            TextLayout layout;
            layout.Build(text, {.Face = Font::Get(role), .Language = language}, {10000, 1000});
            EXPECT_TRUE(std::ranges::none_of(layout.Glyphs(), [](const LaidGlyph& glyph) {
                return glyph.Picture == GlyphStore::MissingLetter();
            })) << text;
        });
    Statics::ResetAll();
}

// French punctuation needs a no-break space in front. Otherwise a line could begin with the mark.
TEST_F(StringTable, KeepsFrenchPunctuationWithItsWord) {
    const std::regex marks{R"((\d:\d)|[!?;:%]+)"}; // times of day need no space
    ForEachText([&](const Row&, const std::string& language, const std::string& text) {
        if (language != "fr") return;
        const std::string shown = std::regex_replace(text, Selector, "{$1}$2");
        for (std::sregex_iterator match{shown.begin(), shown.end(), marks}, end; match != end; ++match) {
            const std::string before = match->prefix();
            EXPECT_TRUE((*match)[1].matched || before.ends_with("\u00A0") || before.ends_with("\u202F"))
                << match->str();
        }
    });
}

// As in Norble'ler and Norble'nin: Turkish endings of this name have only front vowels.
TEST_F(StringTable, UsesTheRightTurkishEndingsForNorble) {
    const std::regex wrong{"Norble'[a-zçğöşü]*([aou]|ı)"};
    ForEachText([&](const Row&, const std::string& language, const std::string& text) {
        if (language == "tr") EXPECT_FALSE(std::regex_search(text, wrong));
    });
}

TEST_F(StringTable, NamesPagesLikeTheirButtonsOnTheHomeScreen) {
    const std::pair<const char*, const char*> names[] = {
        {"menu.norbles", "norbles.title"},   {"menu.shop", "shop.title"},
        {"menu.wardrobe", "wardrobe.title"}, {"menu.events", "events.title"},
        {"menu.social", "friends.title"},    {"menu.progress", "progress.tab.challenges"},
        {"profile.norbles", "menu.norbles"}, {"menu.chest_bonus", "progress.tab.challenges"},
    };
    for (const auto& [button, page] : names) EXPECT_EQ(texts.at(button), texts.at(page)) << button;
}

TEST_F(StringTable, HasAllPluralFormsOfEachLanguage) {
    const std::map<std::string, std::size_t> needed{{"ru", 3}, {"zh", 1}, {"ja", 1}, {"ko", 1}};
    ForEachText([&](const Row&, const std::string& language, const std::string& text) {
        const auto found = needed.find(language);
        for (std::sregex_iterator match{text.begin(), text.end(), Selector}, end; match != end; ++match)
            EXPECT_EQ(Split((*match)[2], '|').size(), found == needed.end() ? 2 : found->second);
    });
}

TEST_F(StringTable, MakesRandomNamesThatFitTheirTag) {
    ASSERT_TRUE(texts.contains("namegen.adjectives") && texts.contains("namegen.nouns"));
    for (std::size_t column = 0; column < Languages.size(); ++column) {
        SCOPED_TRACE(Languages[column]);
        const Row first = Split(texts["namegen.adjectives"][column], '|');
        const Row second = Split(texts["namegen.nouns"][column], '|');
        EXPECT_GE(std::min(first.size(), second.size()), FewestWords);
        // A space between the words, and two digits at the end.
        EXPECT_LE(LongestOf(first) + 1 + LongestOf(second) + 2, LongestName);
    }
}

// Finds keys in the code: literals such as "menu.play" whose first word is also the first word of a key in the table.
TEST_F(StringTable, ContainsEveryKeyThatTheCodeUses) {
    const std::regex literal{R"re("([a-z]+)((\.[a-z0-9_]+)+)")re"};
    std::set<std::string> words;
    for (const auto& [key, row] : texts) words.insert(key.substr(0, key.find('.')));
    std::size_t used = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(QUORBEL_SOURCES "/game")) {
        if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h") continue;
        std::ifstream file{entry.path()};
        const std::string code{std::istreambuf_iterator<char>{file}, {}};
        for (std::sregex_iterator match{code.begin(), code.end(), literal}, end; match != end; ++match) {
            // File names can look like keys.
            if (!words.contains((*match)[1]) || match->str().ends_with(".json\"")) continue;
            ++used;
            EXPECT_TRUE(texts.contains((*match)[1].str() + (*match)[2].str())) << entry.path() << ": " << match->str();
        }
    }
    EXPECT_GT(used, 100u);
}
