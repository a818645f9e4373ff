#include "engine/text/GlyphStore.h"

#include "engine/text/Faces.h"
#include "engine/text/GlyphPainter.h"

#include <hb.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <unordered_map>

namespace {
struct Entry {
    GlyphPicture Picture;
    Rect Ink;
    GlyphPainter::Job Job;
    bool Wanted = false;
};

// Paints on a thread of its own; the main thread takes what is finished.
class Workshop {
public:
    struct Order {
        std::uint32_t Picture;
        GlyphPainter::Job Job;
    };
    struct Result {
        std::uint32_t Picture;
        std::vector<std::uint8_t> Distance;
    };

    ~Workshop() {
        {
            const std::lock_guard lock(mutex);
            closing = true;
        }
        changed.notify_all();
        if (thread.joinable()) thread.join();
    }

    void Add(Order order) {
        {
            const std::lock_guard lock(mutex);
            orders.push_back(order);
            ++unfinished;
        }
        if (!thread.joinable()) thread = std::thread([this] { Work(); });
        changed.notify_all();
    }
    std::vector<Result> Take() {
        const std::lock_guard lock(mutex);
        return std::exchange(results, {});
    }
    // The caller lends a hand.
    void Finish() {
        GlyphPainter painter;
        std::unique_lock lock(mutex);
        while (unfinished > 0)
            if (!PaintNext(painter, lock)) changed.wait(lock);
    }

private:
    void Work() {
        GlyphPainter painter;
        std::unique_lock lock(mutex);
        while (!closing)
            if (!PaintNext(painter, lock)) changed.wait(lock);
    }
    bool PaintNext(GlyphPainter& painter, std::unique_lock<std::mutex>& lock) {
        if (orders.empty()) return false;
        const Order order = orders.front();
        orders.pop_front();
        lock.unlock();
        std::vector<std::uint8_t> distance = painter.Paint(order.Job);
        lock.lock();
        results.push_back({order.Picture, std::move(distance)});
        if (--unfinished == 0) changed.notify_all();
        return true;
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<Order> orders;
    std::vector<Result> results;
    int unfinished = 0;
    bool closing = false;
    std::thread thread;
};

struct Store {
    std::deque<Entry> Entries{1}; // 0 is no picture
    std::unordered_map<std::uint64_t, std::uint32_t> Known;
    std::uint32_t Version = 1;
    Workshop Work;

    void Collect() {
        std::vector<Workshop::Result> results = Work.Take();
        for (Workshop::Result& result : results) {
            Entries[result.Picture].Picture.Distance = std::move(result.Distance);
            Entries[result.Picture].Picture.Ready = true;
        }
        if (!results.empty()) ++Version;
    }
};
std::unique_ptr<Store> store;

Store& Current() {
    if (!store) store = std::make_unique<Store>();
    return *store;
}
} // namespace

std::uint32_t GlyphStore::Find(int face, std::uint32_t glyph) {
    Store& all = Current();
    const std::uint64_t key = static_cast<std::uint64_t>(face) << 32 | glyph;
    const auto [known, added] = all.Known.try_emplace(key, 0);
    if (!added) return known->second;
    Face& font = FontLibrary::Current().At(face);
    hb_glyph_extents_t extents;
    if (!hb_font_get_glyph_extents(font.Shaper(), glyph, &extents) || extents.width == 0) return 0;
    Entry& entry = all.Entries.emplace_back();
    known->second = static_cast<std::uint32_t>(all.Entries.size() - 1);
    const float pixels = PointSize * font.Unit();
    GlyphPainter::Job& job = entry.Job;
    job.File = font.File();
    job.Glyph = glyph;
    job.PixelsPerEm = PointSize * font.Scale();
    job.Left = static_cast<int>(std::floor(extents.x_bearing * pixels - Padding));
    job.Bottom = static_cast<int>(std::floor((extents.y_bearing + extents.height) * pixels - Padding));
    job.Width = static_cast<int>(std::ceil((extents.x_bearing + extents.width) * pixels + Padding)) - job.Left;
    job.Height = static_cast<int>(std::ceil(extents.y_bearing * pixels + Padding)) - job.Bottom;
    job.Reach = Padding;
    job.Grow = font.Grow() * PointSize;
    entry.Picture.Width = job.Width;
    entry.Picture.Height = job.Height;
    entry.Picture.Offset = Vec2(job.Left, job.Bottom) / PointSize;
    entry.Picture.Size = Vec2(job.Width, job.Height) / PointSize;
    const float unit = font.Unit(), grow = font.Grow();
    entry.Ink = {extents.x_bearing * unit - grow, (extents.y_bearing + extents.height) * unit - grow,
                 extents.width * unit + 2 * grow, -extents.height * unit + 2 * grow};
    return known->second;
}

Rect GlyphStore::Ink(std::uint32_t picture) { return Current().Entries[picture].Ink; }

void GlyphStore::Want(std::uint32_t picture) {
    Entry& entry = Current().Entries[picture];
    if (picture == 0 || entry.Wanted) return;
    entry.Wanted = true;
    Current().Work.Add({picture, entry.Job});
}

void GlyphStore::Reset() { store.reset(); }

const GlyphPicture& Glyphs::Get(std::uint32_t picture) {
    const std::deque<Entry>& entries = Current().Entries;
    return entries[picture < entries.size() ? picture : 0].Picture;
}

std::uint32_t Glyphs::Version() {
    Current().Collect();
    return Current().Version;
}

void Glyphs::Finish() {
    Current().Work.Finish();
    Current().Collect();
}
