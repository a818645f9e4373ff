#pragma once

#include <string>
#include <string_view>
#include <vector>

// Tells the game's makers where it failed on somebody's device, and after what. An exception that nobody caught, and
// a run that ended without a word, each become a file; those who agreed send theirs to the game's server.
namespace CrashReporter {
inline constexpr std::size_t MaxBreadcrumbs = 40;
inline constexpr std::size_t MaxPending = 10;            // files; then the oldest goes
inline constexpr double MinSecondsBetweenReports = 20.0; // what fails once often fails again in the next frame

// As early as possible, so that the start itself is covered.
void Start();
bool Started();
bool Enabled(); // the player lets reports leave his device

// What the player did, and where he is. From any thread; an empty text leaves nothing.
void Breadcrumb(std::string_view text);
// "12.3 popup:Alert": seconds since the start, then the text; the oldest first.
std::vector<std::string> Breadcrumbs();
void SetCurrentScreen(std::string_view name);
std::string CurrentScreen();

// What reports tell of the game; whenever some of it may have changed.
void RefreshFacts();
void Tick(float seconds);
void DeleteLocalReports(); // and everything that is known of the player
int PendingCount();        // reports on this device
int ReportsThisSession();

void ResetStatics();
} // namespace CrashReporter
