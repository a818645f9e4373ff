/*
 * Drives the backend self-test from start to exit code and holds the helpers that the checks
 * share. Run creates the test object, lets RunChecks go through the groups one after another, then
 * writes the report and quits the game. The groups pass results to each other through fields, and
 * report through Check, which counts and logs without stopping the run. Ask, PlayerIn and Store
 * act for other players by raw requests, while Me and MyToken read the game's own sign-in.
 */
#include "game/devtools/selftests/BackendSelfTest.h"

#include "engine/app/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/render/ImageFile.h"
#include "engine/store/Files.h"
#include "game/backend/Backend.h"
#include "game/backend/BackendClock.h"
#include "game/backend/rest/ApiJson.h"
#include "game/diagnostics/Analytics.h"
#include "game/player/GuestAccount.h"

#include <fmt/format.h>

namespace {
constexpr float RequestTimeout = 12, PictureSettles = 0.15f, LastWait = 0.5f;
constexpr int MostUploads = 20;
constexpr int FailedExitCode = 3;
} // namespace

Task<> BackendSelfTest::Run(std::string path) {
    // Just the folder of the path is used: "checks/a.png" puts the output in "checks", and a plain
    // "a.png" puts it in ".".
    const std::string folder = Files::Path(path).parent_path().string();
    BackendSelfTest test(folder.empty() ? "." : folder);
    try {
        // An exception skips the remaining checks but counts as one failure, so the report and the
        // exit code still come out.
        co_await test.RunChecks();
    } catch (const std::exception& error) {
        test.Check(false, fmt::format("unexpected exception: {}", error.what()));
    }
    const std::string result = test.Finish();
    Log::Info("[ApiCheck] " + result);
    const Result<> written = Files::WriteNow(Files::Path(test.folder) / "api_check.txt", test.report + result + "\n");
    if (!written) Log::Warning("[ApiCheck] log file: " + written.Error());
    // Picture saves its files detached, so nothing awaits them; this pause leaves them some time
    // before the game quits.
    co_await RealSeconds(LastWait);
    Application::Quit(test.failures > 0 ? FailedExitCode : 0);
}

// The names and passwords come from the initialisers in the class. They are built in order of
// declaration, so suffix must stay declared before the usernames.
BackendSelfTest::BackendSelfTest(std::string chosen)
    : folder(std::move(chosen)),
      serverToken(CommandLine::Value("-servertoken").value_or("")),
      onLiveServer(CommandLine::Has("-apiroomserver")) {}

Task<> BackendSelfTest::RunChecks() {
    Log::Info(fmt::format("[ApiCheck] api {}, run {}", ApiClient::BaseUrl(), suffix));
    // If the start fails, the other groups are skipped and the result covers just the checks made
    // so far.
    if (!co_await CheckStart()) co_return;
    co_await CheckLatency();
    co_await CheckLinking();
    co_await CheckSaving();
    co_await CheckConflicts();
    // Creates the friend's account, whose token the blocks, boards, rooms and deletion checks use,
    // so it must run before them.
    co_await CheckFriends();
    co_await CheckBlocks();
    co_await CheckBoards();
    co_await CheckRooms();
    co_await CheckSignIn();
    co_await CheckSignOut();
    co_await CheckTokens();
    co_await CheckDeletion();
}

void BackendSelfTest::Check(bool ok, std::string_view what) {
    ++checks;
    failures += !ok;
    const std::string line = fmt::format("{} {}", ok ? "PASS" : "FAIL", what);
    Log::Info("[ApiCheck] " + line);
    report += line + "\n";
}

std::string BackendSelfTest::Finish() {
    return failures == 0 ? fmt::format("RESULT: PASS ({} checks)", checks)
                         : fmt::format("RESULT: FAIL ({} of {})", failures, checks);
}

Task<> BackendSelfTest::Picture(std::string name) {
    // A missing or unreadable option gives 1, and the max below raises 0 or a negative number to
    // 1.
    const int times = Parse::Int(CommandLine::Value("-norbleshotsuper").value_or("1")).value_or(1);
    const ::Picture picture = co_await Application::Capture(std::max(times, 1));
    // A capture without width is skipped silently: a missing picture doesn't count as a failed
    // check.
    if (picture.Width > 0) ImageFile::Save(fmt::format("{}/api_{}.png", folder, name), picture).Detach();
    co_await RealSeconds(PictureSettles);
}

Task<bool> BackendSelfTest::SendPings() {
    // Pauses after a failed upload, not after a successful one, and gives up after 20 rounds. The
    // result depends on whether the queue is empty, not on the last upload.
    for (int upload = 0; upload < MostUploads && Analytics::PendingPings() > 0; ++upload)
        if (!co_await Analytics::FlushNowAsync()) co_await RealSeconds(LastWait);
    co_return Analytics::PendingPings() == 0;
}

Task<ApiResult> BackendSelfTest::Ask(std::string verb, std::string path, std::optional<JsonValue> body,
                                     std::string bearer, TextMap headers) {
    std::optional<std::string> text;
    if (body) text = ApiJson::Write(*body);
    return ApiClient::SendAsync(std::move(verb), std::move(path), std::move(text), std::move(bearer),
                                std::move(headers), RequestTimeout);
}

BackendSelfTest::RawPlayer BackendSelfTest::PlayerIn(const ApiResult& result) {
    // A failed request gives a player with empty fields, so callers test Access to see whether it
    // worked.
    if (!result.Ok) return {};
    const JsonValue& session = result.Json;
    return {ApiJson::String(session, "accountId"), ApiJson::String(session, "accessToken"),
            ApiJson::String(session, "refreshToken"),
            ApiJson::String(ApiJson::Object(session, "account"), "friendCode")};
}

// Stores a cloud save in the game's own format: the profile is JSON inside a JSON string.
Task<ApiResult> BackendSelfTest::Store(const PlayerProfile& profile, std::string device, std::int64_t version,
                                       std::string bearer) {
    const JsonValue envelope = JsonValue::Object{{"V", 1},
                                                 {"SavedUtc", BackendClock::NowUtc()},
                                                 {"Device", device},
                                                 {"Profile", GuestAccount::ToJson(profile, false)}};
    // The version goes into If-Match as plain digits, 0 as "0"; it names the save that this one is
    // meant to replace.
    return Ask("PUT", "/api/save", JsonValue::Object{{"data", ApiJson::Write(envelope)}, {"device", device}},
               std::move(bearer), {{"If-Match", fmt::format("{}", version)}});
}

const AccountInfo& BackendSelfTest::Me() {
    // Stands in when nobody is signed in, so that comparisons in the checks fail instead of
    // dereferencing null.
    static const AccountInfo nobody;
    const AccountInfo* account = Backend::Auth().Account();
    return account ? *account : nobody;
}

std::string BackendSelfTest::MyToken() { return Backend::Auth().AccessToken(); }
// A byte makes two digits: RandomHex(3) gives six, such as 3fa9c1.
std::string BackendSelfTest::RandomHex(int bytes) { return Crypto::Hex(Crypto::RandomBytes(bytes)); }

// The password gets its own random digits: those of the user names appear in the log.
std::string BackendSelfTest::NewPassword(std::string_view word) { return fmt::format("{}{}42", word, RandomHex(3)); }
