#pragma once

#include "engine/base/Task.h"

#include <optional>
#include <string>
#include <string_view>

// What the checks call and the game does not have yet. Such a check fails. Each piece goes when the real one comes.
namespace NotYet {
enum class Page { Room };

namespace MainMenu {
inline void OpenPage(Page) {}
inline void ClosePage() {}
} // namespace MainMenu

namespace Director {
inline bool IsOnlineMatch() { return false; }
inline bool IsNetClient() { return false; }
inline bool IsSessionActive() { return false; }
inline bool IsAtResults() { return false; }
} // namespace Director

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
} // namespace NotYet
