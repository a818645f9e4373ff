#pragma once

#include <string>
#include <string_view>
#include <vector>

// Reports crashes to the developers, with the player's last actions. Uncaught exceptions and runs that ended
// unexpectedly are saved as files, and sent to the game's server if the player has agreed.
namespace CrashReporter {
inline constexpr std::size_t MaxBreadcrumbs = 40;
inline constexpr std::size_t MaxPending = 10; // most report files kept on the device; the oldest are deleted
// Shortest time between two crash reports: an error often repeats in every frame.
inline constexpr double MinSecondsBetweenReports = 20.0;

// Call as early as possible, so that errors during the start are reported, too.
void Start();
bool Started();
bool Enabled(); // whether the player has agreed to send crash reports

// Records an action of the player for crash reports. Can be called from any thread. Empty texts are ignored.
void Breadcrumb(std::string_view text);
// The recorded actions, oldest first, such as "12.3 popup:Alert": seconds since the start, then the text.
std::vector<std::string> Breadcrumbs();
void SetCurrentScreen(std::string_view name);
std::string CurrentScreen();

// Updates the device and player information for reports. Call when some of it may have changed.
void RefreshFacts();
void Tick(float seconds);
void DeleteLocalReports(); // deletes the crash reports, the recorded actions and the player's id
int PendingCount();        // number of report files on this device
int ReportsThisSession();

void ResetStatics();
} // namespace CrashReporter
