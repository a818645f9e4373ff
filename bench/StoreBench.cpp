// How long saving blocks the main thread, for a profile like a player's after a whole season.
#include "bench/support/BenchFolder.h"
#include "engine/store/Json.h"
#include "engine/store/Record.h"
#include "engine/store/SettingsStore.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

namespace {
// Together with the four groups of three lists in Profile, these give its field count: 33 + 10 + 4
// * 3 = 55.
constexpr int Counters = 33, Words = 10;

struct Item {
    std::string Id;
    std::vector<int> Counts;
    bool IsNew = false;

    // Hands over each name together with a reference to its field, so one description can serve
    // both ToJson and FromJson. A field left out here would be missing from both.
    void Describe(RecordFields& field) {
        field("Id", Id);
        field("Counts", Counts);
        field("IsNew", IsNew);
    }
};

struct Friend {
    std::string PlayerId, Name;
    std::int64_t AtUtc = 0;

    void Describe(RecordFields& field) {
        field("PlayerId", PlayerId);
        field("Name", Name);
        field("AtUtc", AtUtc);
    }
};

// As large as a real profile: 55 fields, 12 of them lists.
struct Profile {
    int Numbers[Counters]{};
    std::string Texts[Words];
    std::vector<Item> Items[3];
    std::vector<Friend> Friends[3];
    std::vector<std::string> Unlocked[3];
    std::vector<int> Claimed[3];

    void Describe(RecordFields& field) {
        // Turns an array into numbered fields, so Numbers becomes Number0 to Number32. format_to
        // neither ends the text nor checks the room, hence the zero written at the position it
        // returns. The longest key, Unlocked2, needs 9 characters and that zero, well within the
        // 32.
        const auto all = [&](std::string_view name, auto& fields) {
            for (std::size_t index = 0; index < std::size(fields); ++index) {
                char key[32];
                *fmt::format_to(key, "{}{}", name, index) = '\0';
                field(key, fields[index]);
            }
        };
        all("Number", Numbers);
        all("Text", Texts);
        all("Items", Items);
        all("Friends", Friends);
        all("Unlocked", Unlocked);
        all("Claimed", Claimed);
    }
};

// The lists hold most of the data: 3 * 24 items, 3 * 16 friends, 3 * 40 ids and 3 * 60 tiers.
Profile AfterASeason() {
    Profile profile;
    // The values run from 0 to 32 * 7919 = 253408, so the numbers have between one and six digits.
    for (int index = 0; index < Counters; ++index) profile.Numbers[index] = index * 7919;
    for (std::string& text : profile.Texts) text = "g_0123456789abcdef0123456789abcdef";
    for (auto& items : profile.Items) items.assign(24, {"norble_jelly", {3, 2, 1, 0, 0}, true});
    for (auto& friends : profile.Friends)
        friends.assign(16, {"0123456789abcdef", "Köpüklü Ördek 42", 638000000000000000});
    for (auto& ids : profile.Unlocked) ids.assign(40, "hat_pirate_golden");
    for (auto& tiers : profile.Claimed) tiers.assign(60, 17);
    return profile;
}

void WriteProfile(benchmark::State& state) {
    const Profile profile = AfterASeason();
    for (auto _ : state) benchmark::DoNotOptimize(Record::ToJson(profile, JsonLayout::Indented));
    // Converted once more after the loop, so that finding the size adds nothing to the measured
    // time.
    state.counters["bytes"] = static_cast<double>(Record::ToJson(profile, JsonLayout::Indented).size());
}
BENCHMARK(WriteProfile)->Unit(benchmark::kMicrosecond);

void ReadProfile(benchmark::State& state) {
    // The text is made before the loop, which leaves only the reading to be timed.
    const std::string text = Record::ToJson(AfterASeason(), JsonLayout::Indented);
    for (auto _ : state) benchmark::DoNotOptimize(Record::FromJson<Profile>(text));
}
BENCHMARK(ReadProfile)->Unit(benchmark::kMicrosecond);

// The game saves a profile twice: as a file, and as a copy in the settings.
void SaveProfile(benchmark::State& state) {
    const BenchFolder folder;
    const Profile profile = AfterASeason();
    for (auto _ : state) {
        // One text feeds both destinations, so a pass pays for a single conversion. SetText has to
        // come before Save, which takes no text itself.
        const std::string text = Record::ToJson(profile, JsonLayout::Indented);
        SettingsStore::SetText("Profile", text);
        SettingsStore::Save();
        Files::Write(folder.Path() / "profile.json", text);
    }
}
BENCHMARK(SaveProfile)->Unit(benchmark::kMicrosecond);
} // namespace
