/*
 * Queues writes for one background thread, and lets reads, moves and deletions wait until no write
 * to their paths is left, so callers see their own earlier writes. A request becomes a Job with a
 * normalized target. The thread takes jobs from the front, runs Write without holding the lock,
 * then calls the listeners. The Now variants queue the same jobs but block for the result, while
 * the others return at once and get their callback through MainThread::Post.
 */
#include "engine/store/Files.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Statics.h"

#include <algorithm>
#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <fmt/format.h>
#include <mutex>
#include <thread>

#include <fnmatch.h>

namespace {
using Files::Path;

struct Job {
    Path Target;
    std::function<Result<>()> Write;
    // Callbacks for the result, called on the writer's thread.
    std::vector<std::function<void(const Result<>&)>> Listeners;
};

// Normalizes a path: "saves/../a" and "a" are the same file.
Path Plain(const Path& path) { return std::filesystem::absolute(path).lexically_normal(); }

// The path is made absolute on the calling thread, so a later change of the working directory
// can't redirect a waiting job.
Job Writing(const Path& path, std::string text, FileAccess access) {
    const Path target = Plain(path);
    return {target, [target, text = std::move(text), access] { return WholeFile::Replace(target, text, access); }, {}};
}

// The change runs on the writer's thread while the target counts as being written. It must not
// call Read or anything else that waits for the same path, or it would wait for itself forever.
Job Updating(const Path& path, FileChange change, FileAccess access) {
    const Path target = Plain(path);
    return {
        target, [target, change = std::move(change), access] { return WholeFile::Update(target, change, access); }, {}};
}

// Compares whole path elements, not characters: /data/saves/a is within /data/saves, but
// /data/saves2 is not. A path is also within itself.
bool IsWithin(const Path& path, const Path& folder) {
    return std::mismatch(folder.begin(), folder.end(), path.begin(), path.end()).first == folder.end();
}

class Writer {
public:
    // Run leaves its loop only when the queue is empty, so join returns after the last waiting job
    // is done.
    ~Writer() {
        {
            const std::lock_guard guard(lock);
            ending = true;
        }
        changed.notify_all();
        thread.join();
    }

    void Add(Job job) {
        const std::lock_guard guard(lock);
        const auto same =
            std::find_if(waiting.begin(), waiting.end(), [&](const Job& w) { return w.Target == job.Target; });
        if (same == waiting.end()) {
            waiting.push_back(std::move(job));
        } else {
            std::move(job.Listeners.begin(), job.Listeners.end(), std::back_inserter(same->Listeners));
            same->Write = std::move(job.Write);
        }
        // The writer and the callers in WaitFor sleep on the same condition, so waking just one
        // could wake the wrong one.
        changed.notify_all();
    }

    // Blocks until nothing is left to write to this path or below it.
    void WaitFor(const Path& path) {
        std::unique_lock guard(lock);
        changed.wait(guard, [&] {
            return !(writing && IsWithin(*writing, path))
                   && std::none_of(waiting.begin(), waiting.end(),
                                   [&](const Job& job) { return IsWithin(job.Target, path); });
        });
    }

private:
    void Run() {
        std::unique_lock guard(lock);
        for (;;) {
            changed.wait(guard, [this] { return ending || !waiting.empty(); });
            if (waiting.empty()) return;
            const Job job = std::move(waiting.front());
            waiting.pop_front();
            // Set before the lock is released: from here to the end of the write, this is all that
            // tells WaitFor about the file.
            writing = job.Target;
            guard.unlock();
            const Result<> result = job.Write();
            for (const auto& listener : job.Listeners) listener(result);
            guard.lock();
            // Reset only after the listeners ran, so that whoever returns from WaitFor can rely on
            // their results.
            writing.reset();
            changed.notify_all();
        }
    }

    std::mutex lock;
    std::condition_variable changed;
    std::deque<Job> waiting;
    std::optional<Path> writing;
    bool ending = false;
    std::thread thread{[this] { Run(); }}; // must be the last member, because the thread uses the others
};

Writer& TheWriter() {
    static Writer writer; // the writer's destructor writes whatever still waits
    return writer;
}

void Do(Job job, Files::Written written) {
    // The posted call gets its own copy of the result, because the writer's ends with the job.
    job.Listeners.push_back([written = std::move(written)](const Result<>& result) {
        if (written)
            MainThread::Post([written, result] { written(result); });
        else if (!result)
            Log::Warning(fmt::format("[Files] not written: {}", result.Error()));
    });
    TheWriter().Add(std::move(job));
}

// The listener may refer to the local answer, because WaitFor returns only after the listener was
// called, even if Add attached it to a job that was already waiting.
Result<> DoNow(Job job) {
    Result<> answer;
    const Path target = job.Target;
    job.Listeners.push_back([&answer](const Result<>& result) { answer = result; });
    TheWriter().Add(std::move(job));
    TheWriter().WaitFor(target);
    return answer;
}

// The start of the names under which damaged versions of this file are kept.
std::string AsideStem(const Path& path) { return path.stem().string() + ".damaged"; }

Path UserFolder() {
    // A variable that is set but empty counts as missing.
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return Path(data) / "Quorbel";
    if (const char* home = std::getenv("HOME"); home && *home) return Path(home) / ".local/share/Quorbel";
    return std::filesystem::temp_directory_path() / "Quorbel";
}

struct {
    Path Persistent, Temporary; // folders for the player's files; empty: the platform's usual ones
} folders;

const Statics::Entry reset{&Files::ResetStatics};
} // namespace

Path Files::PersistentFolder() { return folders.Persistent.empty() ? UserFolder() : folders.Persistent; }
Path Files::TemporaryFolder() {
    return folders.Temporary.empty() ? std::filesystem::temp_directory_path() : folders.Temporary;
}
void Files::SetPersistentFolder(Path folder) { folders.Persistent = std::move(folder); }
void Files::SetTemporaryFolder(Path folder) { folders.Temporary = std::move(folder); }

FileText Files::Read(const Path& path) {
    TheWriter().WaitFor(Plain(path));
    return WholeFile::Read(path);
}

bool Files::Exists(const Path& path) {
    TheWriter().WaitFor(Plain(path));
    std::error_code ignored;
    return std::filesystem::exists(path, ignored);
}

void Files::Write(const Path& path, std::string text, Written written, FileAccess access) {
    Do(Writing(path, std::move(text), access), std::move(written));
}

Result<> Files::WriteNow(const Path& path, std::string text, FileAccess access) {
    return DoNow(Writing(path, std::move(text), access));
}

void Files::Update(const Path& path, FileChange change, Written written, FileAccess access) {
    Do(Updating(path, std::move(change), access), std::move(written));
}

Result<> Files::UpdateNow(const Path& path, FileChange change, FileAccess access) {
    return DoNow(Updating(path, std::move(change), access));
}

Result<> Files::Move(const Path& from, const Path& to) {
    TheWriter().WaitFor(Plain(from));
    TheWriter().WaitFor(Plain(to));
    std::error_code problem;
    std::filesystem::rename(from, to, problem);
    // A rename can't cross file systems. Then the file is copied, and the original is deleted only
    // once the copy succeeded, so a failed copy loses nothing.
    if (problem != std::errc::cross_device_link) {
        if (problem) return Failure{fmt::format("{}: {}", from.string(), problem.message())};
        return {};
    }
    using std::filesystem::perms;
    // Mode 0644 lets others read, so the copy gets Normal access; 0600 does not, so it gets
    // OwnerOnly.
    const bool isOpen = (std::filesystem::status(from, problem).permissions() & perms::others_read) != perms::none;
    FileText moved = WholeFile::Read(from);
    if (!moved.Text) return Failure{std::move(moved.Error)};
    const Result<> copied = WriteNow(to, std::move(*moved.Text), isOpen ? FileAccess::Normal : FileAccess::OwnerOnly);
    if (!copied) return copied;
    return Delete(from);
}

Result<> Files::Delete(const Path& path) {
    TheWriter().WaitFor(Plain(path));
    std::error_code problem, otherProblem;
    // A temporary file may be left over from a killed run.
    std::filesystem::remove(WholeFile::TemporaryOf(path), otherProblem);
    // Removing a missing file is no error, so deleting it succeeds. If both removals fail, the
    // file's own error is reported.
    std::filesystem::remove(path, problem);
    if (!problem) problem = otherProblem;
    if (problem) return Failure{fmt::format("{}: {}", path.string(), problem.message())};
    return {};
}

Result<Path> Files::SetAside(const Path& path) {
    const std::string extension = path.extension();
    Path aside = path.parent_path() / (AsideStem(path) + extension);
    // For save.json this tries save.damaged.json, then save.damaged2.json, save.damaged3.json and
    // so on until a name is free.
    for (int number = 2; Exists(aside); ++number)
        aside.replace_filename(fmt::format("{}{}{}", AsideStem(path), number, extension));
    const Result<> moved = Move(path, aside);
    if (!moved) return Failure{moved.Error()};
    return aside;
}

Result<> Files::DeleteSetAside(const Path& path) {
    // A failure doesn't stop the loop; the last one is returned.
    Result<> result;
    for (const std::string& name : List(path.parent_path(), (AsideStem(path) + "*").c_str()))
        if (const Result<> deleted = Delete(path.parent_path() / name); !deleted) result = deleted;
    return result;
}

std::vector<std::string> Files::List(const Path& folder, const char* pattern) {
    TheWriter().WaitFor(Plain(folder));
    std::vector<std::string> names;
    std::error_code problem;
    // A folder that can't be opened sets problem, which gives an empty list.
    for (std::filesystem::directory_iterator entry(folder, problem), end; !problem && entry != end;
         entry.increment(problem))
        if (std::string name = entry->path().filename(); fnmatch(pattern, name.c_str(), 0) == 0)
            names.push_back(std::move(name));
    // Directories are read in no particular order.
    std::sort(names.begin(), names.end());
    return names;
}

// Every normalized target lies below the root, so this waits for the whole queue.
void Files::Flush() { TheWriter().WaitFor("/"); }

void Files::ResetStatics() {
    Flush();
    folders = {};
}
