#pragma once

#include "engine/text/GlyphPainter.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

// Paints glyphs on a thread of its own, which starts with the first order.
class GlyphWorkshop {
public:
    struct Result {
        std::uint32_t Picture;
        std::vector<std::uint8_t> Distance;
    };

    GlyphWorkshop() = default;
    ~GlyphWorkshop();
    GlyphWorkshop(const GlyphWorkshop&) = delete;
    GlyphWorkshop& operator=(const GlyphWorkshop&) = delete;

    void Add(std::uint32_t picture, const GlyphPainter::Job& job);
    // What was finished since the last time.
    std::vector<Result> Take();
    // Returns when all orders are done; the caller lends a hand.
    void Finish();

private:
    struct Order {
        std::uint32_t Picture;
        GlyphPainter::Job Job;
    };
    void Work();
    bool PaintNext(GlyphPainter& painter, std::unique_lock<std::mutex>& lock);

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<Order> orders;
    std::vector<Result> results;
    int unfinished = 0;
    bool closing = false;
    std::thread thread;
};
