/*
 * Walks the game through reporting and blocking a player and through deleting the guest's own
 * data, logging the outcomes and photographing the screens on the way. Tours::Safety first leaves
 * traces on the server under the guest's hash, then acts on one player from the friend rows, shows
 * the privacy tab and the blocked list, and finally asks for deletion twice: once with no server
 * in reach and once for real. The real deletion has to come last, because it replaces the profile
 * that the earlier steps work with.
 */
#include "engine/base/Log.h"
#include "game/backend/Backend.h"
#include "game/backend/IAuthService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/backend/rest/ApiJson.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/menu/MainMenu.h"
#include "game/online/FriendRow.h"
#include "game/online/FriendsHub.h"
#include "game/online/OnlineServices.h"
#include "game/online/PlayerSafety.h"
#include "game/online/Privacy.h"
#include "game/player/GuestAccount.h"
#include "game/social/friends/FriendsPage.h"
#include "game/social/safety/PlayerSafetyPopups.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// Longest waits for the failure and for the success of a deletion, in seconds.
constexpr float LongestRefusal = 30, LongestDeletion = 60;
constexpr std::string_view Nowhere = "http://127.0.0.1:9"; // a server address at which nothing answers

void Say(std::string_view line) { Log::Info(fmt::format("[SafetyCheck] {}", line)); }
std::string_view Word(bool yes) { return yes ? "True" : "False"; }

// Gives an empty string without a profile, so a missing profile compares as different from a real
// id.
std::string LocalId() { return GuestAccount::HasProfile() ? GuestAccount::Current()->Id : std::string(); }

// Stores a tournament result and a crash report on the server, which the tour later deletes.
Task<> LeaveTraces(std::string playerHash) {
    const ApiResult schedule = co_await ApiClient::GetAsync("/api/tournaments/schedule");
    const JsonValue& live = ApiJson::Object(schedule.Json, "current");
    // Without a successful answer and a current tournament no result is stored; the crash report
    // below is sent in either case.
    if (schedule.Ok && !live.IsNull()) {
        const std::string id = ApiJson::String(live, "id");
        const ApiResult entered = co_await ApiClient::SendAuthedAsync(
            "POST", fmt::format("/api/tournaments/{}/results", ApiClient::Escape(id)),
            R"({"name":"Seed Norble","placement":4,"rounds":1})");
        Say(fmt::format("seed tournament {}: {}", id, entered.Status));
    }
    // Doubled braces are fmt's way to write a literal brace, so only the single pair is filled,
    // with the hash. The tournament body above doesn't pass through fmt and needs no doubling.
    const ApiResult crash = co_await ApiClient::PostAsync(
        "/api/crash", fmt::format(R"({{"kind":"exception","message":"safety seed","playerHash":"{}"}})", playerHash));
    Say(fmt::format("seed crash: {}", crash.Status));
}

MetPlayer SomebodyReal() {
    const std::vector<FriendRow>& rows = FriendsHub::Rows();
    // Takes the first row that isn't a bot and that PlayerSafety can act on. If there is none, the
    // demo target stays, so the popups still have a name to show.
    const auto found = std::ranges::find_if(
        rows, [](const FriendRow& row) { return !row.IsBot && PlayerSafety::CanActOn(row.PlayerId); });
    MetPlayer target{"p_safety_demo", "Demo Norble", "friends"};
    if (found != rows.end()) target = {found->PlayerId, found->Name, "friends"};
    Say(fmt::format("friend rows {}, target {} ({})", rows.size(), target.Name, target.PlayerId));
    return target;
}

// Holds the tour by reference, so the tour must outlive the walk and its running tasks.
// Tours::Safety keeps both in its own coroutine, which awaits each step.
class SafetyWalk {
public:
    explicit SafetyWalk(Tour& tour) : tour(tour) {}

    // The target is passed by value because this coroutine is suspended many times, while the
    // friend rows it was copied from may change, above all after the block.
    Task<> ReportAndBlock(MetPlayer target) {
        PlayerSafetyPopups::OpenActions(target);
        co_await tour.SnapNamed(1, "actions");
        co_await Tour::ClosePopups();
        UiPopup& report = PlayerSafetyPopups::OpenReport(target);
        co_await RealSeconds(0.9f);
        // The report is sent by the direct call to ReportAsync below, so the tour goes on even if
        // this button isn't found.
        if (UiButton* reason = TourHands::FindButton(&report.Object(), "Reason0")) reason->Click();
        co_await tour.SnapNamed(0.4f, "report");
        const bool isSent =
            co_await PlayerSafety::ReportAsync(target.PlayerId, target.Name, ReportReason::Name, target.Where);
        Say(fmt::format("report sent: {}", Word(isSent)));
        co_await Tour::ClosePopups();
        UiPopups::Confirm("safety.block_title", "safety.block_message", {target.Name}, "safety.block", {});
        co_await tour.SnapNamed(0.9f, "block_confirm");
        UiPopups::CloseAll();

        // Counted before the block, so that the log can show the change, such as "rows 6 -> 5".
        const std::size_t before = FriendsHub::Rows().size();
        PlayerSafety::Block(target.PlayerId, target.Name);
        co_await RealSeconds(1.2f);
        Say(fmt::format("block: rows {} -> {}, hidden {}, masked name '{}'", before, FriendsHub::Rows().size(),
                        Word(!FriendsHub::Find(target.PlayerId)),
                        PlayerSafety::DisplayName(target.Name, target.PlayerId)));
        co_await tour.SnapNamed(0, "friends_after_block");
    }

    Task<> DeleteOffline() {
        // Both are read before anything changes: the id to compare with afterwards, and the
        // address because Configure is about to replace it.
        const std::string guest = LocalId(), server = ApiClient::BaseUrl();
        ApiClient::Configure(Nowhere, false);
        Tour::Director().WipeAndRestart();
        co_await tour.SnapNamed(0.6f, "deleting");
        co_await Tour::WaitFor(
            "the refusal", [] { return UiPopups::Top() && UiPopups::Top()->Object().Name() == "Confirm"; },
            LongestRefusal);
        co_await tour.SnapNamed(0.8f, "delete_offline");
        Say(fmt::format("offline delete: {}", LocalId() == guest ? "PASS profile kept" : "FAIL profile gone"));
        // Delete needs the real server again, so the address is restored before this step ends.
        ApiClient::Configure(server, false);
        co_await Tour::ClosePopups();
    }

    Task<> Delete() {
        const std::string guest = LocalId();
        Tour::Director().WipeAndRestart();
        // An empty id also differs from the old one, so this wait can end while there is no
        // profile at all. That is why isNew below asks for an id that is both present and
        // different.
        co_await Tour::WaitFor("the deletion", [=] { return LocalId() != guest; }, LongestDeletion);
        co_await tour.SnapNamed(1.4f, "delete_done");
        const bool isNew = !LocalId().empty() && LocalId() != guest;
        Say(fmt::format("delete: {}, blocked list now {}, signed in {}", isNew ? "PASS new guest " + LocalId() : "FAIL",
                        PlayerSafety::Blocked().size(),
                        Word(OnlineServices::IsReady() && Backend::Auth().IsSignedIn())));
    }

private:
    Tour& tour;
};
} // namespace

// Tests reporting and blocking other players, and deleting one's own data. Needs a test server that receives the
// reports:
//     ./play -norbleshot safety.png -norbleshotsafety -api http://127.0.0.1:8080
Task<> Tours::Safety(Tour tour) {
    SafetyWalk walk(tour);
    co_await RealSeconds(3.6f);
    co_await Tour::ClearToasts();
    const std::string hash = Privacy::PlayerHash();
    Say(fmt::format("guest {} hash {} support {} api {}", LocalId(), hash, Privacy::SupportId(), ApiClient::BaseUrl()));
    co_await LeaveTraces(hash);

    Tour::Menu().OpenPage<FriendsPage>();
    // If no rows arrive within 8 seconds the tour still goes on, and SomebodyReal falls back to
    // its demo target.
    co_await Tour::WaitFor("friends", [] { return !FriendsHub::Rows().empty(); }, 8);
    co_await RealSeconds(1.6f);
    co_await Tour::ClearToasts();
    co_await tour.SnapNamed(0, "friends");
    co_await walk.ReportAndBlock(SomebodyReal());
    co_await Tour::ClosePage(0.8f);

    SettingsPopup::Open();
    co_await RealSeconds(0.8f);
    if (UiTabs* tabs = SettingsPopup::Tabs()) tabs->Select(SettingsPopup::PrivacyTab, true);
    co_await tour.SnapNamed(0.8f, "privacy");
    co_await Tour::ClosePopups();
    PlayerSafetyPopups::OpenBlockedList();
    co_await tour.SnapNamed(0.9f, "blocked_list");
    co_await Tour::ClosePopups();

    // The offline attempt goes first because it is expected to keep the profile, which Delete then
    // reads as its starting point.
    co_await walk.DeleteOffline();
    co_await walk.Delete();
    co_await tour.End();
}
