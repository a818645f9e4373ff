#pragma once

#include "game/diagnostics/CrashReport.h"

#include <mutex>
#include <optional>
#include <string_view>
#include <unordered_set>

// Where the player was, what he did last, and what went wrong since somebody looked. All of it may be called from any
// thread, and nothing here writes to the log: the log itself calls Catch.
class CrashTrail {
public:
    void Leave(std::string_view text);
    std::vector<std::string> Breadcrumbs() const;
    void Enter(std::string_view screen);
    std::string Screen() const;
    void Learn(CrashFacts facts);

    // The same message is reported once, however often it comes.
    void Catch(std::string_view message, std::string_view stack);
    // How the last run ended, told by the trail that it left.
    void CatchLastRun(std::string_view message, std::string_view leftTrail);
    std::vector<CrashReport> TakeReports();

    // The screen, then a breadcrumb a line; none when it is still what was taken before.
    std::optional<std::string> TakeChanges();
    // Nothing that tells of the player stays.
    void Forget();
    void Reset(); // as at the start of the program

private:
    struct Kept {
        std::string Screen = "boot";
        std::vector<std::string> Breadcrumbs;
        bool IsChanged = false;
        CrashFacts Facts;
        std::vector<CrashReport> Reports;
        std::unordered_set<std::size_t> Seen; // hashes of messages
    };
    mutable std::mutex lock;
    Kept kept; // only with the lock
};
