#include "game/diagnostics/CrashReporter.h"

#include "engine/app/Device.h"
#include "engine/app/Lifecycle.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/store/FileLock.h"
#include "engine/store/Files.h"
#include "game/backend/rest/ApiClient.h"
#include "game/diagnostics/CrashTrail.h"
#include "game/diagnostics/Upload.h"
#include "game/online/Privacy.h"
#include "game/ui/text/Loc.h"

#include <atomic>
#include <exception>
#include <fmt/chrono.h>
#include <fstream>
#include <optional>

namespace {
using Files::Path;

constexpr float TrailSeconds = 2; // time between two saves of the breadcrumbs
constexpr const char* ReportFiles = "crash_*.json";

Path Folder() { return Files::PersistentFolder() / "crashes"; }
// The marker file: it exists while the game runs, and is still there at the next start if the game crashed.
Path MarkerPath() { return Folder() / "session.lock"; }
Path TrailPath() { return Folder() / "breadcrumbs.txt"; }

struct State {
    bool IsStarted = false, IsOff = false, HasQuit = false;
    std::optional<FileLock> Marker; // lock on the marker file; another running copy of the game may hold it
    int LogListener = 0;
    std::terminate_handler Terminate = nullptr; // the terminate handler that was set before ours
    double LastReport = -1000;                  // time of the last crash report, in seconds since the start
    int Reports = 0;
    float TrailAge = 0;
    Task<> Sending;

    bool OwnsMarker() const { return Marker && Marker->IsOurs(); }
} state;

const Statics::Entry reset{&CrashReporter::ResetStatics};

// The reporter's state is never destroyed, because lines are still logged while the program shuts down.
CrashTrail& Trail() {
    static auto* const trail = new CrashTrail;
    return *trail;
}

std::vector<std::string> ReportNames() { return Files::List(Folder(), ReportFiles); }

// Report file names contain the time, so they sort from oldest to newest.
Path NewReportPath() {
    for (std::int64_t moment = Clock::UtcMilliseconds();; ++moment) {
        Path path =
            Folder() / fmt::format("crash_{:%Y%m%d_%H%M%S}_{:03}.json", fmt::gmtime(moment / 1000), moment % 1000);
        std::error_code ignored;
        if (!std::filesystem::exists(path, ignored)) return path;
    }
}

void OnLog(const LogLine& line) {
    if (line.Kind != LogKind::Exception) return;
    try {
        Trail().Catch(line.Message, line.Stack);
    } catch (...) { // out of memory: the report is lost
    }
}

// Called when an exception leaves a thread. The program ends now, so the reports are written at once.
[[noreturn]] void OnTerminate() {
    static std::atomic_flag isEnding;
    if (!isEnding.test_and_set()) {
        Log::Exception("[Quorbel]");
        for (const CrashReport& report : Trail().TakeReports()) WholeFile::Replace(NewReportPath(), report.ToJson());
    }
    std::abort();
}

// Creates the marker file that shows that the game is running. If one is left over from the last run, that run has
// crashed: report it.
void PutMarker() {
    std::error_code missing, ignored;
    const auto leftAt = std::filesystem::last_write_time(MarkerPath(), missing);
    state.Marker.emplace(MarkerPath());
    if (!state.OwnsMarker()) return;
    if (!missing && std::filesystem::last_write_time(MarkerPath(), ignored) == leftAt) {
        const std::string begun = Files::Read(MarkerPath()).Text.value_or("");
        Trail().CatchLastRun(fmt::format("Previous session did not end cleanly (started {})", begun),
                             Files::Read(TrailPath()).Text.value_or(""));
    }
    const std::int64_t now = Clock::UtcMilliseconds();
    // Write the time into the existing marker file: replacing the file would lose the lock.
    std::ofstream(MarkerPath(), std::ios::trunc)
        << fmt::format("{:%Y-%m-%dT%H:%M:%S}.{:03}0000Z", fmt::gmtime(now / 1000), now % 1000);
}

Task<> SendReports() {
    // The lock keeps other running copies of the game from sending the same reports.
    const FileLock turn(Folder() / "upload.lock");
    if (!turn.IsOurs()) co_return;
    for (const std::string& name : ReportNames()) {
        const FileText report = Files::Read(Folder() / name);
        if (!report.Text) continue;
        const ApiResult answer = co_await ApiClient::PostAsync("/api/crash", *report.Text, {}, Upload::Timeout);
        const bool isTaken = Upload::IsTaken(answer);
        const bool isRefused = answer.Status >= 400 && answer.Status < 500 && answer.Status != 429;
        if (!isTaken && !isRefused) co_return;
        Files::Delete(Folder() / name); // delete the report even if the server refused it: it would do so again
        if (isTaken) Log::Info(fmt::format("[Quorbel] Çökme raporu gönderildi: {}", name));
        if (state.HasQuit || !CrashReporter::Enabled()) co_return;
    }
}

void StartSending() {
    const bool isSending = state.Sending.Handle() && !state.Sending.Done();
    if (!isSending && !state.HasQuit && CrashReporter::Enabled() && ApiClient::Reachable())
        state.Sending = SendReports();
}

void WriteReport(const CrashReport& report) {
    const double now = Clock::RealTime();
    if (now - state.LastReport < CrashReporter::MinSecondsBetweenReports) {
        Log::Info(fmt::format("[Quorbel] Çökme raporu atlandı, öncekinden hemen sonra geldi: {}", report.Message));
        return;
    }
    state.LastReport = now;
    ++state.Reports;
    // Delete the oldest reports. There may be several too many, because OnTerminate() deletes none.
    const std::vector<std::string> there = ReportNames();
    for (std::size_t oldest = 0; there.size() - oldest >= CrashReporter::MaxPending; ++oldest)
        Files::Delete(Folder() / there[oldest]);
    Files::Write(NewReportPath(), report.ToJson(), [](const Result<>& written) {
        if (!written) Log::Warning(fmt::format("[Quorbel] Çökme raporu yazılamadı: {}", written.Error()));
        StartSending(); // sends crash reports, also those from earlier runs
    });
}

void TakeMarkerAway() {
    if (!state.OwnsMarker()) return;
    Files::Delete(TrailPath());
    Files::Delete(MarkerPath());
    state.Marker.reset(); // release the lock last, so that nobody finds the old marker and reports a crash
}

void OnQuitting() {
    for (const CrashReport& report : Trail().TakeReports()) WriteReport(report);
    state.HasQuit = true;
    TakeMarkerAway();
}
} // namespace

void CrashReporter::Start() {
    if (std::exchange(state.IsStarted, true)) return;
    state.IsOff = CommandLine::Has("-nocrashreport");
    RefreshFacts();
    if (!state.IsOff) {
        state.LogListener = Log::Listen(&OnLog);
        state.Terminate = std::set_terminate(&OnTerminate);
    }
    Lifecycle::Quitting.Add(&OnQuitting);
    if (Device::Facts().IsMobile) { // phones end apps in the background: that is not a crash
        Lifecycle::Paused.Add(&TakeMarkerAway);
        Lifecycle::Resumed.Add([] {
            PutMarker();
            Breadcrumb("resumed"); // adds a breadcrumb, so that the breadcrumbs are saved again
        });
    }
    PutMarker();
    Breadcrumb("boot");
}

bool CrashReporter::Started() { return state.IsStarted; }
bool CrashReporter::Enabled() { return state.IsStarted && !state.IsOff && Privacy::DiagnosticsConsent(); }

void CrashReporter::Breadcrumb(std::string_view text) { Trail().Leave(text); }
std::vector<std::string> CrashReporter::Breadcrumbs() { return Trail().Breadcrumbs(); }
void CrashReporter::SetCurrentScreen(std::string_view name) { Trail().Enter(name); }
std::string CrashReporter::CurrentScreen() { return Trail().Screen(); }

void CrashReporter::RefreshFacts() {
    const DeviceFacts& device = Device::Facts();
    Trail().Learn({device.Platform, device.Version, device.Model, device.OperatingSystem, Loc::CurrentCode(),
                   Privacy::PlayerHash(), Clock::RealTime()});
}

void CrashReporter::Tick(float seconds) {
    if (!state.IsStarted) return;
    for (const CrashReport& report : Trail().TakeReports()) WriteReport(report);

    state.TrailAge += seconds;
    if (!state.OwnsMarker() || state.TrailAge <= TrailSeconds) return;
    if (std::optional<std::string> text = Trail().TakeChanges()) {
        state.TrailAge = 0;
        // A failure to save the breadcrumbs is ignored: they are saved again soon.
        Files::Write(TrailPath(), std::move(*text), [](const Result<>&) {});
    }
}

void CrashReporter::DeleteLocalReports() {
    Trail().Forget();
    for (const std::string& name : ReportNames()) Files::Delete(Folder() / name);
    Files::Delete(TrailPath());
}

int CrashReporter::PendingCount() { return static_cast<int>(ReportNames().size()); }
int CrashReporter::ReportsThisSession() { return state.Reports; }

void CrashReporter::ResetStatics() {
    Log::Unlisten(state.LogListener);
    if (state.Terminate) std::set_terminate(state.Terminate);
    state = State();
    Trail().Reset();
}
