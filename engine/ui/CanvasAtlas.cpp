#include "engine/ui/CanvasAtlas.h"

#include "engine/base/Statics.h"
#include "engine/render/Renderer.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/PagePacker.h"

#include <algorithm>
#include <fmt/format.h>
#include <unordered_map>

namespace {
constexpr int PageSize = 2048;
// Size in texels. Art is drawn at down to a tenth of its size, from mip levels down to an eighth. These stay clean when
// every picture begins and ends on multiples of this size and has that much of its own colour around it.
constexpr int Cell = Texture::PartCell;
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

struct {
    std::vector<Sheet> Sheets;
    std::size_t SheetsInUse = 0, SheetsAllowed = 2;
    std::unordered_map<const Texture*, Entry> Pictures;
    std::unordered_map<std::uint32_t, CanvasAtlas::Picture> Letters;
    CanvasAtlas::Picture White;
    std::uint32_t Version = 1, Contexts = 0;
    bool PackedAnew = false;
} atlas;

const Statics::Entry reset{&CanvasAtlas::ResetStatics};

Sheet& OpenSheet() {
    if (atlas.SheetsInUse == atlas.Sheets.size())
        atlas.Sheets.push_back(
            {std::make_unique<Texture>(fmt::format("Canvas page {}", atlas.SheetsInUse + 1), PageSize, PageSize,
                                       TextureSettings{.Mips = true, .InParts = true})});
    return atlas.Sheets[atlas.SheetsInUse++];
}

void TakeColor(Color32& empty, Color32 from) { empty = {from.R, from.G, from.B, 0}; }

// Mip levels mix neighbouring texels. To keep edges free of colour fringes, transparent texels get the colour of the
// nearest visible one: first along each row, then whole rows from those above and below.
void BleedColors(std::span<Color32> pixels, Int2 size) {
    const auto rowOf = [&](int y) { return pixels.data() + y * size.x; };
    const auto fillRow = [&](int y, int from) {
        for (int x = 0; x < size.x; ++x) TakeColor(rowOf(y)[x], rowOf(from)[x]);
    };
    int lastShown = -1;
    for (int y = 0; y < size.y; ++y) {
        Color32* row = rowOf(y);
        int shown = -1;
        for (int x = 0; x < size.x; ++x) {
            if (row[x].A == 0) continue;
            if (shown + 1 < x) {
                const int middle = shown < 0 ? 0 : (shown + x + 1) / 2;
                for (int gap = shown + 1; gap < x; ++gap) TakeColor(row[gap], row[gap < middle ? shown : x]);
            }
            shown = x;
        }
        if (shown < 0) continue;
        for (int gap = shown + 1; gap < size.x; ++gap) TakeColor(row[gap], row[shown]);
        const int middle = lastShown < 0 ? 0 : (lastShown + y + 1) / 2;
        for (int gap = lastShown + 1; gap < y; ++gap) fillRow(gap, gap < middle ? lastShown : y);
        lastShown = y;
    }
    if (lastShown < 0) return;
    for (int gap = lastShown + 1; gap < size.y; ++gap) fillRow(gap, lastShown);
}

// Reserves room for the texels from..to (corners of a box in the source), with a margin of one cell around them. When
// the page is drawn, paintRow gets each row and the place of its first texel in the source, which may lie outside of
// it.
template <class Paint> CanvasAtlas::Picture Pack(Int2 from, Int2 to, Paint paintRow) {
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
    const Int2 corner = *place * Cell, size = cells * Cell, first = from - Int2(Cell);
    sheet->Page->Write({corner, size, [first, size, paintRow](std::span<Color32> pixels) {
                            for (int y = 0; y < size.y; ++y)
                                paintRow(first + Int2(0, y), pixels.subspan(static_cast<std::size_t>(y * size.x),
                                                                            static_cast<std::size_t>(size.x)));
                            BleedColors(pixels, size);
                        }});
    return {*sheet->Page, Vec2(corner - first) / static_cast<float>(PageSize), Vec2(1.0f / PageSize),
            Rect::FromCorners(from, to)};
}

void PaintRow(const Texture& texture, Int2 place, std::span<Color32> into) {
    const int width = texture.Width(), end = place.x + static_cast<int>(into.size());
    const Color32* row = &texture.Pixels()[std::clamp(place.y, 0, texture.Height() - 1) * width];
    auto at = std::fill_n(into.begin(), std::max(-place.x, 0), row[0]);
    at = std::copy(row + std::max(place.x, 0), row + std::min(end, width), at);
    std::fill(at, into.end(), row[width - 1]);
}

void PaintRow(const GlyphPicture& letter, Int2 place, std::span<Color32> into) {
    for (Color32& texel : into) {
        const bool inside = place.x >= 0 && place.y >= 0 && place.x < letter.Width && place.y < letter.Height;
        texel = Color32(255, 255, 255, inside ? letter.Distance[place.y * letter.Width + place.x] : 0);
        ++place.x;
    }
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
            entry.Shown = Pack(low, high, [source = Ref(texture)](Int2 place, std::span<Color32> row) {
                if (source) PaintRow(*source, place, row);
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
    for (Sheet& sheet : atlas.Sheets) {
        sheet.Room.Clear();
        sheet.Page->ForgetParts();
    }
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
    return &(atlas.Letters[picture] =
                 Pack({0, 0}, {letter.Width, letter.Height},
                      [picture](Int2 place, std::span<Color32> row) { PaintRow(Glyphs::Get(picture), place, row); }));
}

const CanvasAtlas::Picture& CanvasAtlas::White() {
    if (!atlas.White.Page) {
        atlas.White = Pack({0, 0}, {1, 1}, [](Int2, std::span<Color32> row) { std::ranges::fill(row, Color32()); });
        atlas.White.Origin += atlas.White.PerTexel * 0.5f;
        atlas.White.PerTexel = Vec2(0.0f);
    }
    return atlas.White;
}

std::uint32_t CanvasAtlas::Version() { return atlas.Version; }

void CanvasAtlas::Refresh() {
    if (std::exchange(atlas.Contexts, Renderer::Contexts()) != Renderer::Contexts()) ForgetPlaces();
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
    atlas.SheetsAllowed = 2;
    atlas.PackedAnew = false;
}
