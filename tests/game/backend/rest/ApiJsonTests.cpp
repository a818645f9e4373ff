/*
 * Checks the two JSON readers against tables of texts and results. ApiJson builds a tree of
 * values, forgives small mistakes and gives null for a text it cannot read. FlatJson makes a
 * single map of texts and keeps what it has read before the text breaks off. Most ApiJson cases
 * parse a text and write it again, so they test the reader and the writer together.
 */
#include "game/backend/FlatJson.h"
#include "game/backend/rest/ApiJson.h"

#include <gtest/gtest.h>

TEST(ApiJson, ReadsLenientJsonAndRefusesTheRest) {
    struct Case {
        std::string Text, Written; // Written is "null" when the text cannot be read
    };
    // What follows the first complete value is ignored, and of two equal names the last value wins
    // in the place of the first. Half of a surrogate pair and bytes that are not UTF-8 become
    // U+FFFD. Nesting of exactly MaxDepth is still read, while a million open brackets must give
    // null instead of using up the stack.
    const Case cases[] = {
        {R"( {"a" : [1, 2.50, -0.5e1] , "b":{}} and more)", R"({"a":[1,2.5,-5],"b":{}})"},
        {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
        {R"(["\u00e7\ud83d\ude00\/\b\q\u000a", "tab	inside"])", "[\"ç😀/\\u0008q\\n\",\"tab\\tinside\"]"},
        {R"("\ud83d alone")", "\"\uFFFD alone\""},
        {"[+1, .5, 5., 007, 1e300]", "[1,0.5,5,7,1e+300]"},
        {"[true,false,null]", "[true,false,null]"},
        {"\xC2\xA0[1]", "[1]"}, // begins with a no-break space
        {"[\"\xFF\"]", "[\"\uFFFD\"]"},
        {"", "null"},
        {"[1-2]", "null"},
        {"[1,]", "null"},
        {R"({"a":1,})", "null"},
        {R"({a:1})", "null"},
        {R"({"a" 1})", "null"},
        {R"(["open)", "null"},
        {R"(["\u12)", "null"},
        {R"(["\)", "null"},
        {"tru", "null"},
        {"<html>", "null"},
        {std::string(Json::MaxDepth, '[') + std::string(Json::MaxDepth, ']'),
         std::string(Json::MaxDepth, '[') + std::string(Json::MaxDepth, ']')},
        {std::string(1'000'000, '['), "null"},
        {"\"" + std::string(Json::MaxLength, 'x') + "\"", "null"},
    };
    // The message shows only the first 80 characters, because some of the texts are huge.
    for (const Case& one : cases)
        EXPECT_EQ(ApiJson::Write(ApiJson::Parse(one.Text)), one.Written) << one.Text.substr(0, 80);
}

TEST(ApiJson, ConvertsValuesToTheRequestedType) {
    const JsonValue answer = ApiJson::Parse(R"({"n":42,"f":2.5,"g":3.5,"t":"12.5","w":"True","o":"1","y":true,"z":null,
        "huge":1e20,"tiny":-1e20,"list":[1],"object":{}})");
    EXPECT_EQ(ApiJson::String(answer, "n"), "42");
    EXPECT_EQ(ApiJson::String(answer, "f"), "2.5");
    EXPECT_EQ(ApiJson::String(answer, "y"), "True");
    // Null counts as missing, so the fallback is returned and not an empty text.
    EXPECT_EQ(ApiJson::String(answer, "z", "none"), "none");
    // Numbers inside texts are read too, but "True" is no number and gives the fallback 7.
    EXPECT_EQ(ApiJson::Number(answer, "t"), 12.5);
    EXPECT_EQ(ApiJson::Number(answer, "w", 7), 7);
    EXPECT_EQ(ApiJson::Int(answer, "f"), 2); // halves round to the even number
    EXPECT_EQ(ApiJson::Int(answer, "g"), 4);
    // Values outside the range of int stop at its limits, since converting 1e20 to int directly
    // would be undefined behaviour.
    EXPECT_EQ(ApiJson::Int(answer, "huge"), 2147483647);
    EXPECT_EQ(ApiJson::Int(answer, "tiny"), -2147483647 - 1);
    EXPECT_TRUE(ApiJson::Bool(answer, "o"));
    EXPECT_FALSE(ApiJson::Bool(answer, "w", true)); // only the texts "true" and "1" count as true
    EXPECT_TRUE(ApiJson::Bool(answer, "z", true));
    EXPECT_TRUE(ApiJson::Object(answer, "list").IsNull());
    EXPECT_TRUE(ApiJson::Array(answer, "object").IsNull());
    // Asking a null value for a field gives the fallback, so callers need not check first whether
    // the answer could be read.
    EXPECT_EQ(ApiJson::Int(JsonValue(), "n", 5), 5);
}

TEST(FlatJson, WritesTextsAndReadsAllValuesAsTexts) {
    EXPECT_EQ(FlatJson::Write({{"a\"b", "c\\d\n\x01"}, {"e", ""}}), R"({"a\"b":"c\\d\n\u0001","e":""})");
    EXPECT_EQ(FlatJson::Write({}), "{}");

    struct Case {
        std::string_view Text;
        TextMap Map;
    };
    // Text before the first brace is skipped, and nested objects stay as JSON text. A value that
    // is cut off keeps what was there, so "open" survives without its closing quote, while a name
    // without a value is dropped. Unlike ApiJson, this reader turns \b into the letter b.
    const Case cases[] = {
        {R"(noise {"n": 3 , "o": {"x":[1,2],"y":"z"} , "t":true})",
         {{"n", "3"}, {"o", R"({"x":[1,2],"y":"z"})"}, {"t", "true"}}},
        {R"({"a":"\u00e7\ud83d\ude00\t\b\"","a2":" x "})", {{"a", "ç😀\tb\""}, {"a2", " x "}}},
        {R"({"a":"1","b":"2","a":"3"})", {{"a", "3"}, {"b", "2"}}},
        {R"({"a":"1","b":"open)", {{"a", "1"}, {"b", "open"}}},
        {R"({"a":"1","b":)", {{"a", "1"}}},
        {R"({"a":"x\)", {{"a", "x\\"}}},
        {R"({"a":"\uZZZZ!","b":"\u12)", {{"a", "!"}, {"b", "12"}}},
        {"no object", {}},
        {"{", {}},
        {"{}", {}},
    };
    for (const Case& one : cases) EXPECT_EQ(FlatJson::Read(one.Text), one.Map) << one.Text;
}
