/*
 * Stores the saves of each account as a short list of revisions, the newest last. Store adds one
 * only if the device knew the newest version, so two devices can't silently overwrite each other.
 * Summary reads a few numbers out of the newest save, which the room code uses to check a player's
 * level.
 */
#include "tools/apiserver/Saves.h"

#include "engine/base/Parse.h"
#include "tools/apiserver/World.h"

using namespace Served;

namespace {
constexpr std::size_t MostRevisions = 20;

JsonValue::Object Describe(const Save& save) {
    return {{"version", save.Version}, {"updatedAt", IsoTime(save.At)}, {"device", save.Device}};
}

JsonValue::Object WithData(const Save& save) {
    JsonValue::Object described = Describe(save);
    described.emplace_back("data", save.Data);
    return described;
}
} // namespace

void Saves::AddRoutes(Router& router) {
    router.On("GET /api/save", [this](const Call& call) {
        const Account& me = world.Accounts.Require(call);
        if (me.Saves.empty()) throw Refusal{404, "no_save"};
        return WithData(me.Saves.back());
    });
    router.On("PUT /api/save", [this](const Call& call) { return Store(call); });
    // Lists the revisions from oldest to newest, without their data.
    router.On("GET /api/save/revisions", [this](const Call& call) {
        JsonValue::List revisions;
        for (const Save& save : world.Accounts.Require(call).Saves) revisions.emplace_back(Describe(save));
        return JsonValue::Object{{"revisions", std::move(revisions)}};
    });
}

// IfMatch must name the version that the device last saw, or 0 for the first save. If version 7 is
// stored, "7" stores version 8, while "6" is refused with 409 and the stored save, from which the
// device can sort out the conflict.
JsonValue::Object Saves::Store(const Call& call) {
    std::vector<Save>& saves = world.Accounts.Require(call).Saves;
    if (call.IfMatch.empty()) throw Refusal{428, "version_missing"};
    const std::optional<std::int64_t> expected = Parse::Long(call.IfMatch);
    if (!expected) throw Refusal{400, "bad_version"};
    const std::string data = RequiredText(call.Body, "data");
    const std::int64_t stored = saves.empty() ? 0 : saves.back().Version;
    if (*expected != stored) {
        Refusal conflict{409, "save_conflict"};
        if (!saves.empty()) conflict.Details.emplace_back("server", WithData(saves.back()));
        throw conflict;
    }
    saves.push_back({stored + 1, world.Now(), data, call.Body["device"].Text()});
    // Drops the oldest revision. Versions keep counting, as they follow the last save and not the
    // length of the list.
    if (saves.size() > MostRevisions) saves.erase(saves.begin());
    return Describe(saves.back());
}

// The save is JSON whose "Profile" is a text that again holds JSON, so it is parsed twice. If
// either can't be read, the experience, wins and matches are 0. Without a save these fields are
// left out.
JsonValue::Object Saves::Summary(const Account& account) const {
    JsonValue::Object summary{{"id", account.Id}, {"name", account.Name}, {"username", account.Username}};
    if (account.Saves.empty()) return summary;
    const Save& save = account.Saves.back();
    const Result<JsonValue> envelope = Json::Parse(save.Data);
    const Result<JsonValue> profile = Json::Parse(envelope ? (*envelope)["Profile"].Text() : "");
    for (const auto& [key, name] : {std::pair("xp", "Xp"), {"wins", "Wins"}, {"matches", "Matches"}})
        summary.emplace_back(key, profile ? (*profile)[name].Long() : 0);
    summary.emplace_back("savedAt", save.At);
    summary.emplace_back("hasSave", true);
    return summary;
}
