#include "engine/store/Json.h"
#include "engine/store/Record.h"

#include <gtest/gtest.h>
#include <limits>

namespace {
enum class Tier { Low, Medium, High };

struct Entry {
    std::string Id = "?";
    std::vector<int> Counts;

    void Describe(RecordFields& field) {
        field("Id", Id);
        field("Counts", Counts);
    }
};

struct Profile {
    int Version = 6;
    std::string Name;
    std::int64_t At = 0;
    bool IsPremium = false;
    float Volume = 1;
    double Share = 0.5;
    Tier Quality = Tier::High;
    std::array<float, 2> Corner{3, 4};
    std::vector<Entry> Entries;
    Entry Worn;

    void Describe(RecordFields& field) {
        field("Version", Version);
        field("Name", Name);
        field("At", At);
        field("IsPremium", IsPremium);
        field("Volume", Volume);
        field("Share", Share);
        field("Quality", Quality, Tier::High);
        field("Corner", Corner);
        field("Entries", Entries);
        field("Worn", Worn);
    }
};

const Profile filled{.Version = -3,
                     .Name = "Ayşe \"\\\n\x01 😀",
                     .At = std::numeric_limits<std::int64_t>::max(),
                     .IsPremium = true,
                     .Volume = 0.1f,
                     .Share = 1e-7,
                     .Quality = Tier::Medium,
                     .Corner = {1, -2.5f},
                     .Entries = {{"a", {1, 2}}, {"b", {}}},
                     .Worn = {"c", {3}}};
} // namespace

TEST(Record, WritesItsFieldsInOrder) {
    EXPECT_EQ(
        Record::ToJson(filled),
        R"({"Version":-3,"Name":"Ayşe \"\\\n\u0001 😀","At":9223372036854775807,"IsPremium":true,"Volume":0.1,)"
        R"("Share":1e-07,"Quality":1,"Corner":[1.0,-2.5],"Entries":[{"Id":"a","Counts":[1,2]},{"Id":"b","Counts":[]}],)"
        R"("Worn":{"Id":"c","Counts":[3]}})");
    EXPECT_EQ(Record::ToJson(Entry{"a", {1, 2}}, JsonLayout::Indented),
              "{\n    \"Id\": \"a\",\n    \"Counts\": [\n        1,\n        2\n    ]\n}");
}

TEST(Record, ReadsBackWhatItWrote) {
    for (const JsonLayout layout : {JsonLayout::Compact, JsonLayout::Indented}) {
        const Result<Profile> read = Record::FromJson<Profile>(Record::ToJson(filled, layout));
        ASSERT_TRUE(read) << read.Error();
        EXPECT_EQ(Record::ToJson(*read), Record::ToJson(filled));
        EXPECT_EQ(read->At, filled.At);
        EXPECT_EQ(read->Volume, 0.1f);
    }
    // A name with invalid bytes must not make the whole file unreadable.
    const Result<Entry> repaired = Record::FromJson<Entry>(Record::ToJson(Entry{"a\xFF", {}}));
    ASSERT_TRUE(repaired);
    EXPECT_EQ(repaired->Id, "a\uFFFD");
}

TEST(Record, KeepsDefaultsAndSkipsUnknownFields) {
    const auto read = Record::FromJson<Profile>(
        R"({"Future":{"x":[1]},"Name":null,"Corner":[9],"Entries":[null,{"Counts":[1,null,3.0]}],"Volume":2,"Version":1,"Version":2})");
    ASSERT_TRUE(read) << read.Error();
    EXPECT_EQ(read->Version, 2);
    EXPECT_EQ(read->Name, "");
    EXPECT_EQ(read->Volume, 2);
    EXPECT_EQ(read->Corner, (std::array<float, 2>{9, 4}));
    ASSERT_EQ(read->Entries.size(), 2u);
    EXPECT_EQ(read->Entries[0].Id, "?");
    EXPECT_EQ(read->Entries[1].Counts, (std::vector{1, 0, 3}));
    EXPECT_EQ(read->Quality, Tier::High);
}

TEST(Record, RefusesInvalidValuesAndSaysWhere) {
    const struct {
        std::string Text, Told;
    } cases[] = {
        {R"({"Version":"6"})", "Version: not a whole number"},
        {R"({"Version":6.5})", "Version"},
        {R"({"Version":3000000000})", "Version: not between"},
        {R"({"Name":5})", "Name: not a text"},
        {R"({"IsPremium":1})", "IsPremium"},
        {R"({"Volume":1e99})", "Volume"},
        {R"({"Quality":3})", "Quality: not between 0 and 2"},
        {R"({"Corner":[1,2,3]})", "Corner: more than 2"},
        {R"({"Entries":{}})", "Entries: not a list"},
        {R"({"Entries":[{"Id":"a"},{"Counts":[1,2,"3"]}]})", "Entries[1].Counts[2]: not a whole number"},
        {R"({"Worn":[]})", "Worn: not an object"},
        {R"([])", "not an object"},
        {R"({"Name":"a)", "broken JSON"},
        {R"({"Name":"a"} x)", "broken JSON"},
        {"{\"Name\":\"\xFF\"}", "broken JSON"},
        {"", "broken JSON"},
        {R"({"Future":)" + std::string(100, '[') + std::string(100, ']') + "}", "deeper than"},
        {"\"" + std::string(9 << 20, 'x') + "\"", "longer than"},
    };
    for (const auto& [text, told] : cases) {
        const auto read = Record::FromJson<Profile>(text);
        EXPECT_FALSE(read) << text.substr(0, 80);
        EXPECT_NE(read.Error().find(told), std::string::npos) << read.Error();
    }
}

TEST(Json, ReturnsDefaultsForMissingOrWrongValues) {
    const Result<JsonValue> reply =
        Json::Parse(R"( {"room":{"code":"LK8P","seats":[1,null,2.5]},"big":18446744073709551615,"on":true} )");
    ASSERT_TRUE(reply) << reply.Error();
    const JsonValue& room = (*reply)["room"];
    EXPECT_EQ(room["code"].Text(), "LK8P");
    EXPECT_EQ(room["seats"][2].Int(), 2); // halves round to the even number
    EXPECT_EQ(room["seats"][9]["deeper"].Int(7), 7);
    EXPECT_EQ(room["code"].Int(7), 7);
    EXPECT_TRUE((*reply)["on"].Bool());
    EXPECT_EQ((*reply)["big"].Int(), std::numeric_limits<int>::max());
    EXPECT_EQ((*reply)["big"].Long(7), 7);

    JsonValue made;
    made.Set("b", 1);
    made.Set("a", JsonValue::List{true, {}, "x", 0.5});
    made.Set("b", std::numeric_limits<double>::quiet_NaN());
    EXPECT_EQ(Json::Write(made), R"({"b":null,"a":[true,null,"x",0.5]})");
    made.Remove("a");
    EXPECT_EQ(Json::Write(made, JsonLayout::Indented), "{\n    \"b\": null\n}");
}
