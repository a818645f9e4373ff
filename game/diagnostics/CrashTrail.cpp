/*
 * Gathers the screen, the breadcrumbs, the facts and the errors under one mutex. Catch() copies
 * the data of that moment into a report, which waits until TakeReports() moves it out, so the
 * caller can write files without holding the lock. TakeChanges() produces the text that
 * CatchLastRun() takes apart in the next run: the screen on the first line, then one breadcrumb
 * per line.
 */
#include "game/diagnostics/CrashTrail.h"

#include "engine/base/Clock.h"
#include "game/diagnostics/CrashReporter.h"

#include <fmt/format.h>
#include <functional>
#include <sstream>
#include <utility>

void CrashTrail::Leave(std::string_view text) {
    if (text.empty()) return;
    const std::scoped_lock held(lock);
    kept.Breadcrumbs.push_back(fmt::format("{:.1f} {}", Clock::RealTime(), text));
    if (kept.Breadcrumbs.size() > CrashReporter::MaxBreadcrumbs) kept.Breadcrumbs.erase(kept.Breadcrumbs.begin());
    kept.IsChanged = true;
}

std::vector<std::string> CrashTrail::Breadcrumbs() const {
    const std::scoped_lock held(lock);
    return kept.Breadcrumbs;
}

void CrashTrail::Enter(std::string_view entered) {
    const std::scoped_lock held(lock);
    kept.IsChanged |= kept.Screen != entered;
    kept.Screen = entered;
}

std::string CrashTrail::Screen() const {
    const std::scoped_lock held(lock);
    return kept.Screen;
}

void CrashTrail::Learn(CrashFacts learnt) {
    const std::scoped_lock held(lock);
    std::swap(kept.Facts, learnt);
}

void CrashTrail::Catch(std::string_view message, std::string_view stack) {
    const std::scoped_lock held(lock);
    // The hash stays in Seen after TakeReports(), so an error that repeats in every frame makes
    // one report, until Reset().
    if (!kept.Seen.insert(std::hash<std::string_view>()(message)).second) return;
    // Drop further errors: more reports would not be kept anyway.
    if (kept.Reports.size() >= CrashReporter::MaxPending) return;
    kept.Reports.push_back(
        {"exception", std::string(message), std::string(stack), kept.Screen, kept.Breadcrumbs, kept.Facts});
}

void CrashTrail::CatchLastRun(std::string_view message, std::string_view leftTrail) {
    const std::scoped_lock held(lock);
    CrashReport report{.Kind = "abnormal_exit", .Message = std::string(message), .Facts = kept.Facts};
    std::istringstream lines{std::string(leftTrail)};
    std::getline(lines, report.Screen);
    // The size is tested first, so no line is read in vain once 40 are held. An empty trail leaves
    // the screen and the breadcrumbs empty.
    for (std::string line; report.Breadcrumbs.size() < CrashReporter::MaxBreadcrumbs && std::getline(lines, line);)
        report.Breadcrumbs.push_back(line);
    kept.Reports.push_back(std::move(report));
}

std::vector<CrashReport> CrashTrail::TakeReports() {
    const std::scoped_lock held(lock);
    return std::exchange(kept.Reports, {});
}

std::optional<std::string> CrashTrail::TakeChanges() {
    const std::scoped_lock held(lock);
    if (!std::exchange(kept.IsChanged, false)) return std::nullopt;
    std::string text = kept.Screen;
    for (const std::string& breadcrumb : kept.Breadcrumbs) text += "\n" + breadcrumb;
    return text;
}

void CrashTrail::Forget() {
    const std::scoped_lock held(lock);
    kept.Breadcrumbs.clear();
    kept.Reports.clear();
    kept.Facts.PlayerHash.clear();
    // Nothing is left to save, so TakeChanges() returns none until the next breadcrumb or change
    // of screen. Screen and Seen are kept.
    kept.IsChanged = false;
}

void CrashTrail::Reset() {
    const std::scoped_lock held(lock);
    kept = Kept();
}
