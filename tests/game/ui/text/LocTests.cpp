/*
 * Checks reading, choosing and formatting of translated texts. Each test creates a GameFolder,
 * usually with a small CSV table, before it asks Loc, whose language is shared state that
 * SetLanguage switches for the calls after it. Where messages matter, a log recorder is created
 * before the first question to Loc, so that the count covers reports made while the table is read.
 */
#include "game/ui/text/Loc.h"

#include "engine/base/Log.h"
#include "engine/store/SettingsStore.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

TEST(Loc, ReadsTheFormatOfSpreadsheets) {
    // The header mixes case, spaces, an underscore and a column without a name. The rows add a
    // blank line, a comment, a surplus cell and a row without a key.
    const GameFolder game("\uFEFFkey,EN, pt_br ,,Tr\r\n"
                          "@name,,Português,,Türkçe\r\n"
                          "@rtl,1,,,0\r\n"
                          "\r\n"
                          "# menu,never,read,,\r\n"
                          " menu.play ,\"Play, \"\"now\"\"\",Jogar,not a language,Oyna,too many\n"
                          "menu.tip,\"  two\r\nlines\\nor three \",\"a\"b\n"
                          ",no key\n"
                          "menu.last,Last");
    const std::vector<LanguageInfo>& languages = Loc::Languages();
    ASSERT_EQ(languages.size(), 3u);
    EXPECT_EQ(languages[0].Code, "en");
    // Its name cell is empty, so the code stands in for the name.
    EXPECT_EQ(languages[0].NativeName, "en");
    EXPECT_TRUE(languages[0].RightToLeft);
    EXPECT_EQ(languages[1].Code, "pt-BR");
    EXPECT_EQ(languages[1].NativeName, "Português");
    EXPECT_FALSE(languages[2].RightToLeft);
    // The column without a name makes no language but still counts, so Turkish stays at 4.
    EXPECT_EQ(languages[2].Column, 4);

    EXPECT_EQ(Loc::Get("menu.play"), "Play, \"now\"");
    // Outer spaces go, the real line break inside the quotes stays, and a written backslash and n
    // becomes a line break.
    EXPECT_EQ(Loc::Get("menu.tip"), "two\r\nlines\nor three");
    EXPECT_EQ(Loc::Get("menu.last"), "Last");
    EXPECT_FALSE(Loc::Has("# menu"));
    ASSERT_TRUE(Loc::SetLanguage("PT-br", false));
    EXPECT_EQ(Loc::Get("menu.tip"), "ab");
    ASSERT_TRUE(Loc::SetLanguage("tr", false));
    EXPECT_EQ(Loc::Get("menu.play"), "Oyna");
}

TEST(Loc, FallsBackToAnotherLanguageAndReportsGapsOnce) {
    const GameFolder game("key,de,en,tr\n"
                          "all,Alle,All,Hepsi\n"
                          "english,,English,Türkçe\n"
                          "turkish,,,Türkçe\n"
                          "none,,,\n"
                          "short\n"
                          "twice,eins,one,bir\n"
                          "twice,zwei,two,iki\n");
    const Log::Recorder log;
    ASSERT_TRUE(Loc::SetLanguage("de", false));
    // An empty cell is filled from English and then from Turkish; with no text at all the key
    // itself is shown. Of two rows with one key the last wins. Keys are case-sensitive, so All is
    // unknown, and it is asked for twice. A leading = marks literal text.
    const struct {
        const char *Key, *Text;
    } cases[] = {
        {"all", "Alle"},   {"english", "English"}, {"turkish", "Türkçe"}, {"none", "none"},          {"short", "short"},
        {"twice", "zwei"}, {"All", "All"},         {"All", "All"},        {"=2:05 all", "2:05 all"}, {"", ""},
    };
    for (const auto& [key, text] : cases) EXPECT_EQ(Loc::Get(key), text);
    EXPECT_EQ(log.Count("[Quorbel] Yerelleştirme anahtarı yok: All"), 1);
    EXPECT_EQ(log.Count("[Quorbel] Yerelleştirme anahtarı iki kez tanımlı: twice"), 1);
    // The unknown key and the double one make two reports. Empty and short rows make none.
    EXPECT_EQ(log.Count("[Quorbel]"), 2);
}

TEST(Loc, StartsInTheSavedLanguageOrThatOfTheDevice) {
    constexpr const char* full = "key,tr,en,pt-BR,zh,ru\n";
    // A saved code wins if the table has it; otherwise the device decides. Another region is
    // accepted for Portuguese, but zh-TW and plain zh get English although the table has zh.
    // Without English, the first language, tr, is taken.
    const struct {
        const char *Table, *Saved, *Device, *Expected;
    } cases[] = {
        {full, "ru", "tr-TR", "ru"},  {full, "xx", "tr-TR", "tr"},
        {full, "", "pt-PT", "pt-BR"}, {full, "", "zh-CN", "zh"},
        {full, "", "zh-TW", "en"},    {full, "", "zh", "en"},
        {full, "", "uk-UA", "en"},    {full, "", "", "en"},
        {full, "", "de-DE", "en"},    {"key,tr,fr\n", "", "de", "tr"}, // the table has neither German nor English
        {"", "", "de", "en"},
    };
    for (const auto& [table, saved, device, expected] : cases) {
        const GameFolder game(table);
        SettingsStore::SetText(Loc::PrefKey, saved);
        DeviceLocale::Set(device);
        EXPECT_EQ(Loc::CurrentCode(), expected) << table << saved << " " << device;
    }
}

TEST(Loc, ReportsOnlyRealChangesOfTheLanguage) {
    const GameFolder game("key,en,pt-BR\nhello,Hello,Olá\n");
    Loc::EnsureLoaded();
    std::string heard;
    // Collects the text as each report arrives. The single Olá below proves that one report came
    // and that the new language was already in use.
    Loc::LanguageChanged.Add([&] { heard += Loc::Get("hello"); });

    EXPECT_FALSE(Loc::SetLanguage("xx", true));
    EXPECT_TRUE(Loc::SetLanguage("en", false));
    EXPECT_FALSE(SettingsStore::Has(Loc::PrefKey));
    EXPECT_TRUE(Loc::SetLanguage("pt-br", true));
    EXPECT_TRUE(Loc::SetLanguage("pt-BR", true));
    EXPECT_EQ(heard, "Olá");
    EXPECT_EQ(SettingsStore::Text(Loc::PrefKey), "pt-BR");
}

TEST(Loc, WorksWithoutATable) {
    const GameFolder game;
    const Log::Recorder log;
    EXPECT_EQ(Loc::Get("menu.play"), "menu.play");
    ASSERT_NE(Loc::Current(), nullptr);
    EXPECT_EQ(Loc::Current()->NativeName, "English");
    EXPECT_EQ(log.Count("Resources/Quorbel/Localization/Strings.csv"), 1);
}

TEST(Loc, ChoosesPluralsAsEachLanguageDoes) {
    const GameFolder game(
        "key,en,fr,ja,ru,be\n"
        "eggs,{0:p:{0} egg|{0} eggs},{0:p:{0} œuf|{0} œufs},{0:p:{0}個|never},{0:p:A|B|C},{0:p:A|B}\n");
    // Russian takes A for 1, 21 and 101, B for 2 to 4 and 22, and C for 11 and 111. In the last
    // row 1.021 is read as 1021, hence A, and x2 counts as 2. The word, the truth value, the key
    // and the empty value take C.
    const struct {
        const char* Language;
        std::vector<LocArg> Numbers;
        const char* Expected;
    } cases[] = {
        {"en", {0, 1, 2, 1.5, -1, 1000LL}, "0 eggs,1 egg,2 eggs,1.5 eggs,-1 egg,1000 eggs,"},
        {"fr", {0, 1, 1.5f, 2}, "0 œuf,1 œuf,1,5 œuf,2 œufs,"},
        {"ja", {0, 1, 5}, "0個,1個,5個,"},
        {"ru", {1, 21, 101, 2, 3, 4, 22, 0, 5, 11, 12, 14, 111, 112, 1.5}, "A,A,A,B,B,B,B,C,C,C,C,C,C,C,B,"},
        {"be", {1, 3, 5}, "A,B,B,"}, // the text has fewer forms than the language
        {"ru", {std::string("1.021"), std::string("x2"), std::string("few"), true, LocKey{"=1"}, {}}, "A,B,C,C,C,C,"},
    };
    for (const auto& [language, numbers, expected] : cases) {
        ASSERT_TRUE(Loc::SetLanguage(language, false));
        std::string text;
        for (const LocArg& number : numbers) text += Loc::Format("eggs", {number}) + ",";
        EXPECT_EQ(text, expected) << language;
    }
}

TEST(Loc, FillsPlaceholdersAndKeepsBrokenOnes) {
    const GameFolder game("key,en,tr\n"
                          "jelly,Jelly,Jöle\n"
                          "won,{1} won {0:N0} {{gold}},{1} {0:N0} altın aldı\n"
                          "open,{0 eggs\n"
                          "beyond,{0} {1}\n"
                          "selector,{1:p:one|many} {0:p:a{b}|c} {0}\n"
                          "nested,{0:p:{0} of {1}|{1:p:x}}\n");
    const Log::Recorder log;
    const std::vector<LocArg> arguments{1234567, LocKey{"jelly"}};
    EXPECT_EQ(Loc::Format("won", arguments), "Jelly won 1,234,567 {gold}");
    ASSERT_TRUE(Loc::SetLanguage("tr", false));
    EXPECT_EQ(Loc::Format("won", arguments), "Jöle 1.234.567 altın aldı");
    // Without arguments the text comes back unfilled and no report is made.
    EXPECT_EQ(Loc::Format("won", {}), "{1} {0:N0} altın aldı");
    ASSERT_TRUE(Loc::SetLanguage("en", false));
    EXPECT_EQ(Loc::Get("won"), "{1} won {0:N0} {{gold}}");
    EXPECT_EQ(log.Count("[Quorbel]"), 0);

    // One argument is given, so {1} has no value. A text with a broken part also keeps its valid
    // {0}, so beyond stays as written.
    const struct {
        const char *Key, *Shown;
    } broken[] = {
        {"open", "{0 eggs"},
        {"beyond", "{0} {1}"},
        {"selector", "many {0:p:a{b}|c} {0}"}, // the plural form is chosen, although the rest is broken
        {"nested", "{0:p:{0} of {1}|x}"},
    };
    for (const auto& [key, shown] : broken) {
        EXPECT_EQ(Loc::Format(key, {1}), shown);
        EXPECT_EQ(log.Count(std::string("[Quorbel] Hatalı yer tutucu: ") + key + " = " + shown), 1);
    }
}

TEST(Loc, WritesPlacesAsEachLanguageDoes) {
    // No rows are needed: the header alone makes the languages selectable.
    const GameFolder game("key,en,fr,es,pt-BR,ja,ko,ru,de\n");
    // English looks at the last two digits: 21 is 21st, but 11 and 111 take th.
    const struct {
        const char* Language;
        std::vector<int> Places;
        const char* Expected;
    } cases[] = {
        {"en", {1, 2, 3, 4, 11, 12, 13, 21, 22, 111, -1}, "1st 2nd 3rd 4th 11th 12th 13th 21st 22nd 111th -1th "},
        {"fr", {1, 2, 21}, "1er 2e 21e "},
        {"es", {3}, "3º "},
        {"pt-BR", {1}, "1º "},
        {"ja", {2}, "2位 "},
        {"ko", {3}, "3위 "},
        {"ru", {3}, "3 "},
        {"de", {3}, "3. "},
    };
    for (const auto& [language, places, expected] : cases) {
        ASSERT_TRUE(Loc::SetLanguage(language, false));
        std::string text;
        for (const int place : places) text += Loc::Ordinal(place) + " ";
        EXPECT_EQ(text, expected);
    }
}
