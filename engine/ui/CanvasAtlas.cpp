#include "engine/ui/CanvasAtlas.h"

#include "engine/base/Statics.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/PagePacker.h"

#include <algorithm>
#include <fmt/format.h>
#include <future>
#include <unordered_map>

namespace {
constexpr int PageSize = 2048;
// Size in texels. Art is drawn at down to a tenth of its size, from mip levels down to an eighth. These stay clean when
// every picture begins and ends on multiples of this size and has that much of its own colour around it.
constexpr int Cell = 8;
constexpr int LargestSide = 720; // pixels; larger pictures would crowd out the rest
constexpr int MostRepaints = 4;  // textures that are repainted more often stay separate

struct Sheet {
    std::unique_ptr<Texture> Page;
    PagePacker Room{PageSize / Cell};
};
struct Entry {
    CanvasAtlas::Picture Shown;
    Ref<Texture> Source;
    std::uint32_t SourceVersion = 0;
    int Repaints = 0;
    bool OnPage = false;
};

std::unique_ptr<Texture> NewPage(std::size_t number) {
    return std::make_unique<Texture>(fmt::format("Canvas page {}", number), PageSize, PageSize,
                                     TextureSettings{.Mips = true});
}

struct {
    std::vector<Sheet> Sheets;
    std::future<std::unique_ptr<Texture>> NextPage; // made on another thread, because it takes longer than a frame
    std::size_t SheetsInUse = 0, SheetsAllowed = 2;
    std::unordered_map<const Texture*, Entry> Pictures;
    std::unordered_map<std::uint32_t, CanvasAtlas::Picture> Letters;
    CanvasAtlas::Picture White;
    std::uint32_t Version = 1;
    bool PackedAnew = false;
} atlas;

const Statics::Entry reset{&CanvasAtlas::ResetStatics};

Sheet& OpenSheet() {
    if (atlas.SheetsInUse == atlas.Sheets.size())
        atlas.Sheets.push_back({atlas.NextPage.valid() ? atlas.NextPage.get() : NewPage(atlas.SheetsInUse + 1)});
    return atlas.Sheets[atlas.SheetsInUse++];
}

// Starts making the next page while the last one fills up.
void OrderNextPage() {
    const bool isNext = atlas.SheetsInUse == atlas.Sheets.size() && atlas.SheetsInUse < atlas.SheetsAllowed;
    if (isNext && !atlas.NextPage.valid())
        atlas.NextPage = std::async(std::launch::async, &NewPage, atlas.SheetsInUse + 1);
}

void TakeColor(Color32& empty, Color32 from) { empty = {from.R, from.G, from.B, 0}; }

// Mip levels mix neighbouring texels. To keep edges free of colour fringes, transparent texels get the colour of the
// nearest visible one: first along each row, then whole rows from those above and below.
void BleedColors(Color32* corner, Int2 size) {
    int lastShown = -1;
    for (int y = 0; y < size.y; ++y) {
        Color32* row = corner + static_cast<std::ptrdiff_t>(y) * PageSize;
        int shown = -1;
        for (int x = 0; x < size.x; ++x) {
            if (row[x].A == 0) continue;
            const int middle = shown < 0 ? 0 : (shown + x + 1) / 2;
            for (int gap = shown + 1; gap < x; ++gap) TakeColor(row[gap], row[gap < middle ? shown : x]);
            shown = x;
        }
        if (shown < 0) continue;
        for (int gap = shown + 1; gap < size.x; ++gap) TakeColor(row[gap], row[shown]);
        const int middle = lastShown < 0 ? 0 : (lastShown + y + 1) / 2;
        for (int gap = lastShown + 1; gap < y; ++gap)
            for (int x = 0; x < size.x; ++x)
                TakeColor(corner[gap * PageSize + x], corner[(gap < middle ? lastShown : y) * PageSize + x]);
        lastShown = y;
    }
    if (lastShown < 0) return;
    for (int gap = lastShown + 1; gap < size.y; ++gap)
        for (int x = 0; x < size.x; ++x) TakeColor(corner[gap * PageSize + x], corner[lastShown * PageSize + x]);
}

// Copies the texels from..to (corners of a box in the source) to a page, with a margin of one cell around them.
template <class Read> CanvasAtlas::Picture Pack(Int2 from, Int2 to, Read texelAt) {
    const Int2 cells = (to - from + Int2(3 * Cell - 1)) / Cell;
    Sheet* sheet = nullptr;
    std::optional<Int2> place;
    for (std::size_t index = 0; index < atlas.SheetsInUse && !place; ++index) {
        sheet = &atlas.Sheets[index];
        place = sheet->Room.Place(cells);
    }
    if (!place) {
        sheet = &OpenSheet();
        place = sheet->Room.Place(cells);
    }
    if (place->y > PageSize / Cell / 2) OrderNextPage();
    Texture& page = *sheet->Page;
    const Int2 corner = *place * Cell, size = cells * Cell, shift = from - corner - Int2(Cell);
    const auto pixels = page.Pixels();
    for (int y = corner.y; y < corner.y + size.y; ++y) {
        Color32* row = &pixels[y * PageSize];
        for (int x = corner.x; x < corner.x + size.x; ++x) row[x] = texelAt(x + shift.x, y + shift.y);
    }
    BleedColors(&pixels[corner.y * PageSize + corner.x], size);
    page.Changed(corner.y, size.y);
    return {page, Vec2(-shift) / static_cast<float>(PageSize), Vec2(1.0f / PageSize), Rect::FromCorners(from, to)};
}

// The corners of the box around all texels that are not fully transparent.
std::pair<Int2, Int2> VisibleBox(const Texture& texture) {
    const auto pixels = texture.Pixels();
    Int2 low(texture.Width(), texture.Height()), high(0);
    for (int y = 0; y < texture.Height(); ++y) {
        const Color32* row = &pixels[y * texture.Width()];
        int first = 0, end = texture.Width();
        while (first < end && row[first].A == 0) ++first;
        while (end > first && row[end - 1].A == 0) --end;
        if (first == end) continue;
        low = {std::min(low.x, first), std::min(low.y, y)};
        high = {std::max(high.x, end), y + 1};
    }
    return {glm::min(low, high), high};
}

void FillEntry(Entry& entry, Texture& texture) {
    const TextureSettings& settings = texture.Settings();
    const Int2 whole(texture.Width(), texture.Height());
    entry.Source = texture;
    entry.SourceVersion = texture.Version();
    entry.OnPage = false;
    if (settings.Format == PixelFormat::Rgba8 && !settings.Repeat && settings.Smooth && entry.Repaints < MostRepaints) {
        auto [low, high] = VisibleBox(texture);
        // Soft edges reach a little further in smaller mip levels.
        low = glm::max(low - Int2(Cell / 2), Int2(0));
        high = glm::min(high + Int2(Cell / 2), whole);
        if (high.x - low.x <= LargestSide && high.y - low.y <= LargestSide) {
            const auto pixels = texture.Pixels();
            entry.Shown = Pack(low, high, [&](int x, int y) {
                x = std::clamp(x, 0, whole.x - 1);
                y = std::clamp(y, 0, whole.y - 1);
                return pixels[y * whole.x + x];
            });
            entry.OnPage = true;
            return;
        }
    }
    entry.Shown = {texture, Vec2(0.0f), Vec2(1.0f) / Vec2(whole), Rect::FromCorners(Vec2(0.0f), whole)};
    // A repeating texture may be drawn beyond its own size.
    if (settings.Repeat) entry.Shown.Visible = {-1e6f, -1e6f, 2e6f, 2e6f};
}

void ForgetPlaces() {
    atlas.Pictures.clear();
    atlas.Letters.clear();
    atlas.White = {};
    for (Sheet& sheet : atlas.Sheets) sheet.Room.Clear();
    atlas.SheetsInUse = 0;
    ++atlas.Version;
}
} // namespace

const CanvasAtlas::Picture& CanvasAtlas::Find(Texture& texture) {
    Entry& entry = atlas.Pictures[&texture];
    if (entry.Source != &texture) {
        entry = {};
        FillEntry(entry, texture);
    }
    return entry.Shown;
}

const CanvasAtlas::Picture* CanvasAtlas::FindGlyph(std::uint32_t picture) {
    if (const auto known = atlas.Letters.find(picture); known != atlas.Letters.end()) return &known->second;
    const GlyphPicture& letter = Glyphs::Get(picture);
    if (!letter.Ready) return nullptr;
    const int width = letter.Width, height = letter.Height;
    return &(atlas.Letters[picture] = Pack({0, 0}, {width, height}, [&](int x, int y) {
                 const bool inside = x >= 0 && y >= 0 && x < width && y < height;
                 return Color32(255, 255, 255, inside ? letter.Distance[y * width + x] : 0);
             }));
}

const CanvasAtlas::Picture& CanvasAtlas::White() {
    if (!atlas.White.Page) {
        atlas.White = Pack({0, 0}, {1, 1}, [](int, int) { return Color32(); });
        atlas.White.Origin += atlas.White.PerTexel * 0.5f;
        atlas.White.PerTexel = Vec2(0.0f);
    }
    return atlas.White;
}

std::uint32_t CanvasAtlas::Version() { return atlas.Version; }

void CanvasAtlas::Refresh() {
    bool moved = false;
    for (auto at = atlas.Pictures.begin(); at != atlas.Pictures.end();) {
        Entry& entry = at->second;
        Texture* source = entry.Source.Get();
        if (!source) {
            at = atlas.Pictures.erase(at);
            moved = true;
            continue;
        }
        if (source->Version() != entry.SourceVersion) {
            if (entry.OnPage) {
                ++entry.Repaints;
                FillEntry(entry, *source);
                moved = true;
            }
            entry.SourceVersion = source->Version();
        }
        ++at;
    }
    if (moved) ++atlas.Version;
}

bool CanvasAtlas::Tidy() {
    if (atlas.PackedAnew) {
        // Everything that is shown fits now. Let one more page fill up before packing again.
        atlas.PackedAnew = false;
        atlas.SheetsAllowed = atlas.SheetsInUse + 1;
        atlas.Sheets.resize(std::min(atlas.Sheets.size(), atlas.SheetsAllowed));
        return false;
    }
    if (atlas.SheetsInUse <= atlas.SheetsAllowed) return false;
    ForgetPlaces();
    return atlas.PackedAnew = true;
}

int CanvasAtlas::PageCount() { return static_cast<int>(atlas.SheetsInUse); }

void CanvasAtlas::ResetStatics() {
    ForgetPlaces();
    atlas.Sheets.clear();
    atlas.NextPage = {};
    atlas.SheetsAllowed = 2;
    atlas.PackedAnew = false;
}
