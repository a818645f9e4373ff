/*
 * Post appends work to a list under a lock, and RunPosted takes the whole list and runs it in the
 * order it was posted.
 */
#include "engine/base/MainThread.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"

#include <mutex>
#include <utility>
#include <vector>

namespace {
std::mutex lock;
std::vector<std::function<void()>> posted;

const Statics::Entry reset{&MainThread::ResetStatics};
} // namespace

void MainThread::Post(std::function<void()> work) {
    const std::lock_guard guard(lock);
    posted.push_back(std::move(work));
}

void MainThread::RunPosted() {
    std::vector<std::function<void()>> due;
    {
        const std::lock_guard guard(lock);
        // The work runs after the lock is released, so it may call Post itself; what it posts then
        // waits for the next RunPosted.
        std::swap(posted, due);
    }
    for (const auto& work : due) {
        try {
            work();
        } catch (...) {
            Log::Exception("[Main]");
        }
    }
}

void MainThread::ResetStatics() {
    const std::lock_guard guard(lock);
    posted.clear();
}
