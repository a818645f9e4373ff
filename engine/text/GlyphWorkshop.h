#pragma once

#include "engine/text/GlyphPainter.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

// Paints glyph pictures on a thread of its own, which starts with the first call of Add.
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
    // The glyph pictures finished since the last call.
    std::vector<Result> Take();
    // Blocks until all pictures are painted; the calling thread helps.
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
