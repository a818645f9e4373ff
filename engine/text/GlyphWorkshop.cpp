/*
 * Runs a queue of paint orders. Add appends an order, Work and Finish take orders through
 * PaintNext, and Take collects the results. One mutex guards the queue, the results and both
 * counters of progress, unfinished and closing.
 */
#include "engine/text/GlyphWorkshop.h"

#include <utility>

GlyphWorkshop::~GlyphWorkshop() {
    {
        const std::lock_guard lock(mutex);
        // The thread completes the picture in hand and drops the remaining orders.
        closing = true;
    }
    changed.notify_all();
    if (thread.joinable()) thread.join();
}

void GlyphWorkshop::Add(std::uint32_t picture, const GlyphPainter::Job& job) {
    {
        const std::lock_guard lock(mutex);
        orders.push_back({picture, job});
        ++unfinished;
    }
    if (!thread.joinable()) thread = std::thread([this] { Work(); });
    changed.notify_all();
}

std::vector<GlyphWorkshop::Result> GlyphWorkshop::Take() {
    const std::lock_guard lock(mutex);
    return std::exchange(results, {});
}

void GlyphWorkshop::Finish() {
    std::unique_lock lock(mutex);
    if (unfinished == 0) return;
    GlyphPainter painter;
    // The queue can be empty while the thread still paints the last picture, hence the wait.
    while (unfinished > 0)
        if (!PaintNext(painter, lock)) changed.wait(lock);
}

void GlyphWorkshop::Work() {
    GlyphPainter painter;
    std::unique_lock lock(mutex);
    while (!closing)
        if (!PaintNext(painter, lock)) changed.wait(lock);
}

bool GlyphWorkshop::PaintNext(GlyphPainter& painter, std::unique_lock<std::mutex>& lock) {
    if (orders.empty()) return false;
    const Order order = orders.front();
    orders.pop_front();
    // Painting without the lock lets Add and Take proceed meanwhile.
    lock.unlock();
    std::vector<std::uint8_t> distance = painter.Paint(order.Job);
    lock.lock();
    results.push_back({order.Picture, std::move(distance)});
    if (--unfinished == 0) changed.notify_all();
    return true;
}
