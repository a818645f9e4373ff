/*
 * Checks that the name filter sees through disguised words and lets ordinary names pass. The rules
 * are read from a file among the resources: one test ships a short list of its own, one has none,
 * and the others switch to the built resources before their first lookup. BlockedTerm names the
 * term that was found, without the sign of its rule.
 */
#include "game/online/NameFilter.h"

#include "engine/base/Log.h"
#include "game/core/BotRoster.h"
#include "game/player/PlayerNames.h"
#include "game/ui/text/Loc.h"
#include "tests/game/GameFolder.h"
#include "tests/support/BuiltResources.h"

#include <gtest/gtest.h>

TEST(NameFilter, FindsDisguisedTerms) {
    const GameFolder game;
    // The cases show what the signs do: ^ needs the start of a word (w0rmy, not glowworm), = a
    // whole word (my rat, not rats), and ! spares a word but not the rest of the name (Badger
    // bad). A bare term is also found inside a word.
    game.Ship("Quorbel/Safety/blocked_names.txt", "# comment\r\n^123\nbad\n^worm\n=rat\npuddle\n!badger\n!x\n");
    struct Case {
        const char *Name, *Term;
    };
    // Digits can stand for letters, so "8 4 d" reads as bad. A longer run of d still matches
    // puddle, but pudle has one too few.
    const Case cases[] = {
        {"", ""},          {"b.A.d", "bad"}, {"xxBÄÄÄD9", "bad"},     {"8 4 d", "bad"},
        {"B2A2D", "bad"},  {"Badger", ""},   {"Badger bad", "bad"},   {"my worm", "worm"},
        {"w0rmy", "worm"}, {"glowworm", ""}, {"r a t", "rat"},        {"rats", ""},
        {"my rat", "rat"}, {"pudle", ""},    {"pudddddle", "puddle"}, {"bıd bİd", ""},
    };
    for (const Case& one : cases) EXPECT_EQ(NameFilter::BlockedTerm(one.Name).value_or(""), one.Term) << one.Name;
}

TEST(NameFilter, BlocksNothingWithoutItsWordList) {
    const GameFolder game;
    const Log::Recorder log;
    EXPECT_FALSE(NameFilter::IsBlocked("fuck"));
    EXPECT_FALSE(NameFilter::IsBlocked("shit"));
    // Two lookups lead to one message, so a missing file is not reported again for each name.
    EXPECT_EQ(log.Count("İsim filtresi kural dosyası yok"), 1);
}

TEST(NameFilter, KnowsInsultsOfManyLanguagesButAcceptsPeoplesNames) {
    const GameFolder game;
    Resources::SetFolder(BuiltResources);
    for (const char* insult : {"Hur3nsohn", "Fils de pute", "hijo-de-PUTA", "Filho da puta", "Vaffancul0", "Сукаааа"})
        EXPECT_TRUE(NameFilter::IsBlocked(insult)) << insult;
    for (const char* name :
         {"König Gabriel", "Thomas Turbo", "Jasmin Chiara", "Rosa López", "Amina Kowalski", "Ёж Оптимист"})
        EXPECT_EQ(NameFilter::BlockedTerm(name).value_or(""), "") << name;
}

TEST(NameFilter, AcceptsTheGamesOwnNames) {
    const GameFolder game;
    Resources::SetFolder(BuiltResources);
    for (const std::string& failure : NameFilter::SelfTest()) ADD_FAILURE() << failure;
    for (const LanguageInfo& language : Loc::Languages()) {
        // Has to come before the names are collected, because their texts follow the current
        // language.
        Loc::SetLanguage(language.Code, false);
        std::vector<std::string> names;
        for (const BotProfile& bot : BotRoster::All()) names.push_back(Loc::Get(bot.NameKey));
        // Whole pairs are checked, because a term can also arise across the blank between two
        // harmless words.
        for (const std::string& adjective : PlayerNames::Words("namegen.adjectives"))
            for (const std::string& noun : PlayerNames::Words("namegen.nouns")) names.push_back(adjective + " " + noun);
        // Without this, empty word lists would let the test pass with hardly a name checked.
        EXPECT_GT(names.size(), 500) << language.Code;
        for (const std::string& name : names)
            EXPECT_EQ(NameFilter::BlockedTerm(name).value_or(""), "") << language.Code << ": " << name;
    }
}
