/*
 * Checks saving to the cloud and the handling of conflicts against a real server. Push changes the
 * local profile and syncs it, while Store sends a profile directly under another device's name,
 * which lets one process play several devices. CheckSaving must run first, because it leaves the
 * stored version in `saved` and CheckConflicts builds on it.
 */
#include "game/backend/Backend.h"
#include "game/backend/ICloudSaveService.h"
#include "game/backend/rest/ApiJson.h"
#include "game/devtools/selftests/BackendSelfTest.h"
#include "game/online/CloudSync.h"
#include "game/player/GuestAccount.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// A missing record becomes a default one, so a check fails on its contents instead of on an empty
// optional.
Task<CloudRecord> Load() {
    const std::optional<CloudRecord> record = co_await Backend::CloudSave().LoadAsync("profile");
    co_return record.value_or(CloudRecord());
}

// Changes the profile like a match does, and saves it on this device and on the server.
Task<> Push(int PlayerProfile::* what, int more) {
    GuestAccount::Current()->*what += more;
    GuestAccount::Persist();
    co_await CloudSync::FlushNowAsync();
}
} // namespace

Task<> BackendSelfTest::CheckSaving() {
    co_await Push(&PlayerProfile::Xp, 10);
    const CloudRecord record = co_await Load();
    saved = record.Version;
    Check(saved >= 1 && record.Json.find(GuestAccount::Current()->Id) != std::string::npos,
          fmt::format("save: stored on the server (version {})", saved));
    const ApiResult revisions = co_await Ask("GET", "/api/save/revisions", {}, MyToken());
    Check(revisions.Ok, fmt::format("save: revision list readable ({})", revisions.Status));
}

// Checks what happens when the player's other devices save in between.
Task<> BackendSelfTest::CheckConflicts() {
    PlayerProfile further = *GuestAccount::Current();
    further.Xp += 5000;
    const ApiResult tablet = co_await Store(further, "e2e-tablet", saved, MyToken());
    Check(tablet.Ok, fmt::format("conflict: another device saved (version {})", ApiJson::Int(tablet.Json, "version")));
    // Uses the same `saved` version as the tablet did. The tablet's save has made it outdated, so
    // the server must refuse this one.
    const ApiResult stale = co_await Store(*GuestAccount::Current(), "e2e", saved, MyToken());
    Check(stale.Status == 409 && ApiJson::Object(stale.Json, "server").IsObject(),
          "conflict: a stale If-Match gets 409 with the server copy");

    // Raises the match count and not the xp. The local xp is still 5000 behind, so it can reach
    // `further.Xp` only by taking over the server copy.
    co_await Push(&PlayerProfile::Matches, 1);
    Check(GuestAccount::Current()->Xp >= further.Xp,
          fmt::format("conflict: the further-along server copy was adopted (xp {})", GuestAccount::Current()->Xp));

    const CloudRecord now = co_await Load();
    PlayerProfile behind = *GuestAccount::Current();
    // Now the server copy is the weaker one. From 5010 xp, the old phone stores 4910 and the next
    // Push brings the local profile to 5060, which must win.
    behind.Xp = std::max(behind.Xp - 100, 0);
    const ApiResult oldPhone = co_await Store(behind, "e2e-old-phone", now.Version, MyToken());
    co_await Push(&PlayerProfile::Xp, 50);
    const CloudRecord after = co_await Load();
    const std::string mine = fmt::format(R"(\"Xp\":{})", GuestAccount::Current()->Xp); // JSON inside a JSON string
    // Two saves must have followed `now`, the old phone's and the local one. From version 5, the
    // check needs at least 7.
    Check(oldPhone.Ok && after.Version > now.Version + 1 && after.Json.find(mine) != std::string::npos,
          fmt::format("conflict: the local copy (more progress) was written on top (version {})", after.Version));
}
