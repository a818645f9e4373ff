#pragma once

#include "game/diagnostics/CrashReport.h"

#include <mutex>
#include <optional>
#include <string_view>
#include <unordered_set>

// Collects data for crash reports: the current screen, the player's last actions and the errors so far. Thread-safe. It
// must not write to the log, because the log calls Catch().
class CrashTrail {
public:
    void Leave(std::string_view text);
    std::vector<std::string> Breadcrumbs() const;
    void Enter(std::string_view screen);
    std::string Screen() const;
    void Learn(CrashFacts facts);

    // Records an error. Each message is reported only once.
    void Catch(std::string_view message, std::string_view stack);
    // Records that the last run crashed, with the breadcrumbs that it saved.
    void CatchLastRun(std::string_view message, std::string_view leftTrail);
    std::vector<CrashReport> TakeReports();

    // Returns the screen and the breadcrumbs, one per line. None if they have not changed since the last call.
    std::optional<std::string> TakeChanges();
    // Deletes all data about the player.
    void Forget();
    void Reset(); // deletes everything collected, as at the start of the program

private:
    struct Kept {
        std::string Screen = "boot";
        std::vector<std::string> Breadcrumbs;
        bool IsChanged = false;
        CrashFacts Facts;
        std::vector<CrashReport> Reports;
        std::unordered_set<std::size_t> Seen; // hashes of the error messages reported so far
    };
    mutable std::mutex lock;
    Kept kept; // the data collected so far; protected by `lock`
};
