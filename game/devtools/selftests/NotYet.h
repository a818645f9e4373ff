#pragma once

#include "engine/base/Task.h"
#include "game/backend/IFriendsService.h"
#include "game/backend/ILeaderboardService.h"
#include "game/backend/ILobbyService.h"

#include <optional>
#include <string>
#include <string_view>

// What the checks call and the game does not have yet. Such a check fails. Each piece goes when the real one comes.
namespace NotYet {
enum class Page { Friends, Leaderboard, Room };

namespace MainMenu {
inline void OpenPage(Page) {}
inline void ClosePage() {}
} // namespace MainMenu
namespace LeaderboardPage {
inline bool IsLoaded() { return true; }
} // namespace LeaderboardPage
namespace AccountPopup {
inline void Open() {}
} // namespace AccountPopup

namespace Director {
inline bool IsOnlineMatch() { return false; }
inline bool IsNetClient() { return false; }
inline bool IsSessionActive() { return false; }
inline bool IsAtResults() { return false; }
inline void WipeAndRestart() {}
} // namespace Director

namespace CloudSync {
inline bool Syncing() { return false; }
inline std::int64_t LastSyncUtc() { return 0; }
inline Task<> FlushNowAsync() { return Finished(); }
} // namespace CloudSync

namespace FriendsHub {
inline Task<> RefreshAsync() { return Finished(); }
inline const FriendInfo* Find(std::string_view) { return nullptr; }
} // namespace FriendsHub

namespace PlayerSafety {
inline void Block(std::string_view, std::string_view) {}
inline void Unblock(std::string_view) {}
} // namespace PlayerSafety

namespace OnlineLeaderboards {
inline void Invalidate() {}
inline Task<LeaderboardPageData> FetchAsync(bool /*weekly*/, bool /*solo*/, LeaderboardScope, bool /*force*/) {
    return Finished(LeaderboardPageData());
}
} // namespace OnlineLeaderboards

namespace Privacy {
inline bool AnalyticsConsent() { return false; }
inline void SetAnalyticsConsent(bool) {}
} // namespace Privacy

namespace Analytics {
inline int PendingPings() { return 0; }
inline std::string LastPingReply() { return {}; }
inline Task<bool> FlushNowAsync() { return Finished(false); }
} // namespace Analytics

namespace NetPing {
inline Task<bool> MeasureApiAsync() { return Finished(false); }
inline std::string LastSummary() { return {}; }
inline std::string LastTransport() { return {}; }
} // namespace NetPing

namespace RoomSession {
inline RoomCreateOptions DefaultOptions() { return {.Seats = std::vector<std::string>(8, "open")}; }
inline Task<bool> CreateAsync(const RoomCreateOptions&) { return Finished(false); }
inline Task<> SetSettingsAsync(bool, int, int) { return Finished(); }
inline Task<> StartAsync() { return Finished(); }
inline Task<> LeaveAsync() { return Finished(); }
inline const LobbyInfo* Current() { return nullptr; }
inline bool InRoom() { return false; }
inline bool IsPublic() { return false; }
inline bool AllReady() { return false; }
inline bool PlayedOnServer() { return false; }
} // namespace RoomSession
} // namespace NotYet
