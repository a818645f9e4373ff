/*
 * Keeps painted glyph pictures in one file: a header, a table of entries sorted by key, then the
 * pixels. The constructor loads the file and checks its header, Find searches the table and undoes
 * the row differences, and Write produces the same layout. Structs are copied as raw bytes, so
 * both sides must agree on their layout.
 */
#include "engine/text/GlyphBook.h"

#include "engine/base/Log.h"
#include "engine/store/Resources.h"

#include <hb.h>

#include <fstream>

GlyphBook::GlyphBook(std::uint32_t fingerprint) {
    const auto file = Resources::File("Fonts/Glyphs");
    if (file) blob = hb_blob_create_from_file_or_fail(file->c_str());
    if (!blob) return;
    unsigned length = 0;
    const char* data = hb_blob_get_data(blob, &length);
    const auto* head = reinterpret_cast<const Head*>(data);
    // The length is tested first because the other tests read the header. On failure the spans
    // stay empty, so Find returns nothing.
    if (length < sizeof(Head) || head->Kind != Kind || head->Fingerprint != fingerprint
        || head->Count > (length - sizeof(Head)) / sizeof(Entry)) {
        Log::Warning("[Text] The painted letters are damaged or of other fonts: they are painted anew");
        return;
    }
    bytes = {reinterpret_cast<const std::uint8_t*>(data), length};
    entries = {reinterpret_cast<const Entry*>(data + sizeof(Head)), head->Count};
}

GlyphBook::~GlyphBook() { hb_blob_destroy(blob); }

std::vector<std::uint8_t> GlyphBook::Find(std::uint64_t key, int width, int height) const {
    const auto row = static_cast<std::size_t>(width), size = row * static_cast<std::size_t>(height);
    const auto entry = std::lower_bound(entries.begin(), entries.end(), key,
                                        [](const Entry& other, std::uint64_t wanted) { return other.Key < wanted; });
    // Start is compared before the subtraction, which could otherwise wrap around.
    if (entry == entries.end() || entry->Key != key || entry->Size != size || entry->Start > bytes.size()
        || size > bytes.size() - entry->Start)
        return {};
    const auto stored = bytes.subspan(entry->Start, size);
    std::vector<std::uint8_t> picture(stored.begin(), stored.end());
    // Bytes add up modulo 256: a stored 246 after a 20 in the previous row gives 266 - 256 = 10.
    for (std::size_t pixel = row; pixel < size; ++pixel)
        picture[pixel] = static_cast<std::uint8_t>(picture[pixel] + picture[pixel - row]);
    return picture;
}

bool GlyphBook::Write(const std::filesystem::path& file, std::uint32_t fingerprint, std::vector<Picture> pictures) {
    // The binary search in Find needs this order.
    std::sort(pictures.begin(), pictures.end(), [](const Picture& a, const Picture& b) { return a.Key < b.Key; });
    std::ofstream stream(file, std::ios::binary);
    const auto write = [&](const auto& value) { stream.write(reinterpret_cast<const char*>(&value), sizeof(value)); };
    write(Head{Kind, fingerprint, static_cast<std::uint32_t>(pictures.size()), 0});
    // Pixels follow the table: with two pictures the first starts at 16 + 2 x 16 = 48.
    std::size_t start = sizeof(Head) + pictures.size() * sizeof(Entry);
    for (const Picture& picture : pictures) {
        write(
            Entry{picture.Key, static_cast<std::uint32_t>(start), static_cast<std::uint32_t>(picture.Distance.size())});
        start += picture.Distance.size();
    }
    for (const auto& [key, distance, width] : pictures) {
        const auto row = static_cast<std::size_t>(width);
        for (std::size_t pixel = 0; pixel < distance.size(); ++pixel)
            write(static_cast<std::uint8_t>(distance[pixel] - (pixel < row ? 0 : distance[pixel - row])));
    }
    return static_cast<bool>(stream.flush());
}
