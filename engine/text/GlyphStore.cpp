/*
 * Hands out numbers for glyph pictures and holds their sizes, jobs and pixels in one store,
 * created on first use. FindPicture measures a glyph and reserves an entry, taking the pixels from
 * the GlyphBook if they are there. Otherwise Want orders them from the workshop, and
 * Glyphs::Version or Glyphs::Finish moves the results into the entries. Shapes that no font has
 * are computed at once by Drawn. Entries have no lock: the painting thread works on copies of the
 * jobs and never touches them.
 */
#include "engine/text/GlyphStore.h"

#include "engine/text/Faces.h"
#include "engine/text/GlyphBook.h"
#include "engine/text/GlyphWorkshop.h"

#include <hb.h>

#include <deque>
#include <unordered_map>

namespace {
struct Entry {
    GlyphPicture Picture;
    std::uint64_t Key = 0; // identifies the picture by font, boldness and glyph; 0 for shapes drawn by code
    Rect Ink;
    GlyphPainter::Job Job;
    bool Wanted = false;
    std::vector<std::uint8_t> Painted;

    void Show(std::vector<std::uint8_t> distances) {
        Painted = std::move(distances);
        Picture.Distance = Painted;
        // Wanted is set as well, so that Want does not order a picture that is already here.
        Picture.Ready = Wanted = true;
    }
};

struct Store {
    // A deque keeps references to its entries valid while others are appended, so those returned
    // by Get and JobOf last until Reset.
    std::deque<Entry> Entries{1}; // all pictures; entry 0 means no picture
    // Maps a key to its entry; 0 records that the glyph has no picture.
    std::unordered_map<std::uint64_t, std::uint32_t> Known;
    std::uint32_t Version = 1;
    GlyphBook Book{FontLibrary::Current().Fingerprint()};
    GlyphWorkshop Workshop;

    void Collect() {
        std::vector<GlyphWorkshop::Result> results = Workshop.Take();
        for (GlyphWorkshop::Result& result : results) Entries[result.Picture].Show(std::move(result.Distance));
        if (!results.empty()) ++Version;
    }
};
// Lives outside the store, so that it goes on counting when the store is discarded.
std::uint32_t edition = 1;

// The store's thread paints from the fonts. Creating the fonts first makes sure that they are destroyed last.
std::unique_ptr<Store>& Held() {
    FontLibrary::Current();
    static std::unique_ptr<Store> store;
    return store;
}

Store& Current() {
    std::unique_ptr<Store>& store = Held();
    if (!store) store = std::make_unique<Store>();
    return *store;
}

constexpr float BoldGrowth = 0.016f; // ems that bold letters gain on every side
constexpr float Farthest = 16;       // ems from the pen to the edge of a letter; only a damaged font draws farther away

// Fits the picture's frame around a letter, on whole pixels from the pen.
void Frame(Entry& entry, Rect ink) {
    // The margin is 0.125 x 48 = 6 pixels. Ink from 0.05 to 0.55 ems spans pixels 2.4 to 26.4, so
    // the frame runs from floor(-3.6) = -4 to ceil(32.4) = 33 and is 37 pixels wide.
    const float margin = GlyphStore::Margin * GlyphStore::PointSize;
    const Vec2 low = glm::floor(ink.Min() * GlyphStore::PointSize - margin);
    const Vec2 high = glm::ceil(ink.Max() * GlyphStore::PointSize + margin);
    entry.Ink = ink;
    entry.Picture.Width = static_cast<int>(high.x - low.x);
    entry.Picture.Height = static_cast<int>(high.y - low.y);
    entry.Picture.Offset = low / GlyphStore::PointSize;
    entry.Picture.Size = (high - low) / GlyphStore::PointSize;
}

std::uint32_t FindPicture(int face, std::uint32_t glyph, bool bold) {
    Store& all = Current();
    // The glyph takes the low 32 bits, boldness bit 32 and the face the bits above; Bold unpacks
    // them again.
    const std::uint64_t key = static_cast<std::uint64_t>(face) << 33 | static_cast<std::uint64_t>(bold) << 32 | glyph;
    // The 0 goes in before the checks below, so a glyph they turn down is not measured again.
    const auto [known, added] = all.Known.try_emplace(key, 0);
    if (!added) return known->second;
    Face& font = FontLibrary::Current().At(face);
    hb_glyph_extents_t extents;
    if (!hb_font_get_glyph_extents(font.Shaper(), glyph, &extents) || extents.width == 0) return 0;
    const float unit = font.Unit(), grow = font.Grow() + (bold ? BoldGrowth : 0);
    // HarfBuzz gives the top edge and a negative height. A top of 700 and a height of -710 at
    // 0.001 ems per unit put the bottom at -0.01 and make the height 0.71, before growth.
    const Rect ink{extents.x_bearing * unit - grow, (extents.y_bearing + extents.height) * unit - grow,
                   extents.width * unit + 2 * grow, -extents.height * unit + 2 * grow};
    // This limits a picture to 2 x (16 x 48 + 6) = 1548 pixels a side.
    if (std::max({-ink.X, -ink.Y, ink.XMax(), ink.YMax()}) > Farthest) return 0;
    Entry& entry = all.Entries.emplace_back();
    known->second = static_cast<std::uint32_t>(all.Entries.size() - 1);
    Frame(entry, ink);
    entry.Key = key;
    // The frame was rounded to whole pixels, so rounding here only removes the error of dividing
    // by PointSize and multiplying again.
    entry.Job = {.File = font.File(),
                 .Glyph = glyph,
                 .PixelsPerEm = GlyphStore::PointSize * font.Scale(),
                 .Left = RoundToInt(entry.Picture.Offset.x * GlyphStore::PointSize),
                 .Bottom = RoundToInt(entry.Picture.Offset.y * GlyphStore::PointSize),
                 .Width = entry.Picture.Width,
                 .Height = entry.Picture.Height,
                 .Reach = GlyphStore::Padding,
                 .Grow = grow * GlyphStore::PointSize};
    if (auto painted = all.Book.Find(key, entry.Picture.Width, entry.Picture.Height); !painted.empty())
        entry.Show(std::move(painted));
    return known->second;
}

// A picture of a shape that no font has. For any point, `distance` returns how far it lies inside the edge, in ems.
template <class Distance> std::uint32_t Drawn(std::uint64_t key, Rect ink, Distance distance) {
    Store& all = Current();
    // Inverting a small key sets its high bits, which keeps shapes apart from glyphs in Known. The
    // entry's own Key stays 0, so Bold returns the shape unchanged and Save leaves it out.
    const auto [known, added] = all.Known.try_emplace(~key, 0);
    if (!added) return known->second;
    Entry& entry = all.Entries.emplace_back();
    known->second = static_cast<std::uint32_t>(all.Entries.size() - 1);
    Frame(entry, ink);
    const GlyphPicture& picture = entry.Picture;
    std::vector<std::uint8_t> distances;
    for (int row = 0; row < picture.Height; ++row)
        for (int column = 0; column < picture.Width; ++column) {
            const Vec2 point = picture.Offset + (Vec2(column, row) + 0.5f) / GlyphStore::PointSize;
            // The edge maps to 0.5, and Padding = 11.52 pixels inside it to 1. A point 0.12 ems
            // inside gives 0.5 + 0.12 x 48 x 0.5 / 11.52 = 0.75, stored as 191.
            const float value = 0.5f + distance(point) * GlyphStore::PointSize * 0.5f / GlyphStore::Padding;
            distances.push_back(static_cast<std::uint8_t>(Clamp01(value) * 255.0f + 0.5f));
        }
    entry.Show(std::move(distances));
    return known->second;
}

float ToRoundedBox(Vec2 point, Rect box, float radius) {
    // Measured from the centres of the corner circles; the result is positive inside the box and
    // negative outside. At the centre of a 0.56 x 0.7 box with radius 0.16, beyond is (-0.12,
    // -0.19), giving 0.16 + 0.12 = 0.28, half the width.
    const Vec2 beyond = glm::abs(point - box.Center()) - box.Size() * 0.5f + radius;
    return radius - glm::length(glm::max(beyond, 0.0f)) - std::min(0.0f, std::max(beyond.x, beyond.y));
}
} // namespace

std::uint32_t GlyphStore::Find(int face, std::uint32_t glyph) { return FindPicture(face, glyph, false); }

std::uint32_t GlyphStore::Bold(std::uint32_t picture) {
    const std::uint64_t key = Current().Entries[picture].Key;
    return key == 0 ? picture : FindPicture(static_cast<int>(key >> 33), static_cast<std::uint32_t>(key), true);
}

std::uint32_t GlyphStore::MissingLetter() {
    static constexpr Rect Box{0.06f, 0.0f, 0.56f, 0.7f};
    return Drawn(0, Box, [](Vec2 point) {
        const float inside = ToRoundedBox(point, Box, 0.16f);
        // Leaves a hollow frame 0.09 ems thick: deeper inside, the second term turns negative.
        return std::min(inside, 0.09f - inside);
    });
}

std::uint32_t GlyphStore::Bar(int quarters) {
    const Rect bar{0.0f, 0.22f, static_cast<float>(quarters) * 0.25f, 0.09f};
    // A radius of half the height makes the ends full semicircles.
    return Drawn(static_cast<std::uint64_t>(quarters), bar,
                 [bar](Vec2 point) { return ToRoundedBox(point, bar, bar.Height * 0.5f); });
}

Rect GlyphStore::Ink(std::uint32_t picture) { return Current().Entries[picture].Ink; }

void GlyphStore::Want(std::uint32_t picture) {
    Entry& entry = Current().Entries[picture];
    // Entry 0 has nothing to paint, and Wanted ensures that a picture is ordered once.
    if (picture == 0 || entry.Wanted) return;
    entry.Wanted = true;
    Current().Workshop.Add(picture, entry.Job);
}

const GlyphPainter::Job& GlyphStore::JobOf(std::uint32_t picture) { return Current().Entries[picture].Job; }

bool GlyphStore::Save(const std::filesystem::path& file) {
    std::vector<GlyphBook::Picture> pictures;
    for (const Entry& entry : Current().Entries)
        if (entry.Key != 0 && entry.Picture.Ready)
            pictures.push_back({entry.Key, entry.Picture.Distance, entry.Picture.Width});
    return GlyphBook::Write(file, FontLibrary::Current().Fingerprint(), std::move(pictures));
}

std::uint32_t GlyphStore::Edition() { return edition; }

void GlyphStore::Reset() {
    // Destroying the store also ends its thread. Picture numbers from before are void, which the
    // new edition tells their holders.
    Held().reset();
    ++edition;
}

const GlyphPicture& Glyphs::Get(std::uint32_t picture) {
    const std::deque<Entry>& entries = Current().Entries;
    // A number beyond the end gets the empty entry.
    return entries[picture < entries.size() ? picture : 0].Picture;
}

std::uint32_t Glyphs::Version() {
    // Asking for the version is also what brings finished pictures in.
    Current().Collect();
    return Current().Version;
}

void Glyphs::Finish() {
    Current().Workshop.Finish();
    Current().Collect();
}
