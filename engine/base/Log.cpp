/*
 * Info, Warning, Error and Exception all end in Write, which holds one lock while it prints a line
 * and hands it to the listeners, so lines from different threads don't mix. An exception is first
 * turned into text by throwing it again. Recorder is itself a listener, which copies messages into
 * a list of its own.
 */
#include "engine/base/Log.h"

#include "engine/base/StackTrace.h"

#include <cstdio>
#include <exception>
#include <fmt/format.h>
#include <mutex>
#include <utility>
#include <vector>

namespace {
struct Listeners {
    std::mutex Lock;
    std::vector<std::pair<int, Log::Listener>> All;
    int LastId = 0;
};
Listeners& Hearing() {
    static auto* listeners = new Listeners; // never destroyed, because lines are still logged at exit
    return *listeners;
}

void Write(LogKind kind, std::string_view message, std::string_view stack = {}) {
    static constexpr const char* Labels[] = {"", "warning: ", "error: ", "exception: "};
    Listeners& listeners = Hearing();
    // The lock stays held while the listeners run. It is not recursive, so a listener that logs,
    // listens or unlistens would wait for itself forever.
    const std::lock_guard guard(listeners.Lock);
    const std::string line = fmt::format("{}{}\n{}", Labels[static_cast<int>(kind)], message, stack);
    std::fwrite(line.data(), 1, line.size(), stderr);
    // Listeners get the message without its label, as views that hold only during the call;
    // whoever keeps the text must copy it.
    for (const auto& [id, listener] : listeners.All) listener({kind, message, stack});
}
} // namespace

void Log::Info(std::string_view message) { Write(LogKind::Info, message); }
void Log::Warning(std::string_view message) { Write(LogKind::Warning, message); }
void Log::Error(std::string_view message) { Write(LogKind::Error, message); }
void Log::Exception(std::string_view area) { Exception(area, StackTrace::Names(StackTrace::OfLastThrow())); }

void Log::Exception(std::string_view area, std::string_view stack) {
    std::string what = "no exception";
    if (const std::exception_ptr current = std::current_exception()) {
        try {
            // An exception_ptr gives no access to its object, so the exception is thrown again to
            // read its text.
            std::rethrow_exception(current);
        } catch (const std::exception& error) {
            what = error.what();
        } catch (...) {
            what = "unknown exception";
        }
    }
    Write(LogKind::Exception, fmt::format("{} {}", area, what), stack);
}

int Log::Listen(Listener listener) {
    Listeners& listeners = Hearing();
    const std::lock_guard guard(listeners.Lock);
    // Ids count up from 1 and are not reused, so a late Unlisten can't hit another listener.
    listeners.All.emplace_back(++listeners.LastId, std::move(listener));
    return listeners.LastId;
}

void Log::Unlisten(int id) {
    Listeners& listeners = Hearing();
    const std::lock_guard guard(listeners.Lock);
    std::erase_if(listeners.All, [id](const auto& entry) { return entry.first == id; });
}

// Lives on the heap with its own lock, because other threads may add lines while the recorder is
// being read.
struct Log::Recorder::Lines {
    mutable std::mutex Lock;
    std::vector<std::string> All;
};

Log::Recorder::Recorder()
    : lines(new Lines), id(Listen([kept = lines](const LogLine& line) {
          const std::lock_guard guard(kept->Lock);
          kept->All.emplace_back(line.Message);
      })) {}

Log::Recorder::~Recorder() {
    // Unlisten must come first: it waits for the lock under which listeners run, so afterwards no
    // thread can still be adding to the lines deleted next.
    Unlisten(id);
    delete lines;
}

int Log::Recorder::Count(std::string_view text) const {
    const std::lock_guard guard(lines->Lock);
    int count = 0;
    // A line counts once, however often it contains the text.
    for (const std::string& line : lines->All) count += line.find(text) != std::string::npos;
    return count;
}

std::string Log::Recorder::All() const {
    const std::lock_guard guard(lines->Lock);
    std::string all;
    for (const std::string& line : lines->All) all += line + "\n";
    return all;
}

void Log::Recorder::Clear() {
    const std::lock_guard guard(lines->Lock);
    lines->All.clear();
}
