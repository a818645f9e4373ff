#include "game/diagnostics/CrashReporter.h"

#include "engine/base/Clock.h"
#include "engine/base/Statics.h"

#include <fmt/format.h>
#include <mutex>

namespace {
std::mutex lock;
std::vector<std::string> breadcrumbs;
const Statics::Entry reset{&CrashReporter::ResetStatics};
} // namespace

void CrashReporter::Breadcrumb(std::string_view text) {
    if (text.empty()) return;
    const std::scoped_lock held(lock);
    breadcrumbs.push_back(fmt::format("{:.1f} {}", Clock::RealTime(), text));
    if (breadcrumbs.size() > MaxBreadcrumbs) breadcrumbs.erase(breadcrumbs.begin());
}

std::vector<std::string> CrashReporter::Breadcrumbs() {
    const std::scoped_lock held(lock);
    return breadcrumbs;
}

void CrashReporter::ResetStatics() {
    const std::scoped_lock held(lock);
    breadcrumbs.clear();
}
