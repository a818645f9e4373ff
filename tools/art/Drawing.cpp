/*
 * Turns an SVG file into one pixel image per part. The text is read twice: GMarkup collects the
 * ids and the paint attributes of the elements directly below the root, then librsvg draws these
 * elements one at a time by id. Whatever fails on the way ends the program with a message, so
 * callers get a complete drawing or none.
 */
#include "tools/art/Drawing.h"

#include <cstdlib>
#include <fmt/format.h>
#include <fstream>
#include <librsvg/rsvg.h>
#include <memory>

namespace {
constexpr double Units = 64;

// One deleter for all the C handles. unique_ptr doesn't call it for null, so a handle that failed
// to load needs no special case.
struct Free {
    void operator()(GMarkupParseContext* parser) const { g_markup_parse_context_free(parser); }
    void operator()(RsvgHandle* handle) const { g_object_unref(handle); }
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* pen) const { cairo_destroy(pen); }
};
template <class T> using Owned = std::unique_ptr<T, Free>;

[[noreturn]] void Fail(const std::filesystem::path& file, std::string_view why) {
    fmt::print(stderr, "{}: {}\n", file.string(), why);
    std::exit(1);
}

void Check(bool succeeded, GError* error, const std::filesystem::path& file) {
    if (!succeeded) Fail(file, error ? error->message : "it can't be drawn");
}

// What the parser callbacks gather. Ids and Parts grow together, so the same index means the same
// part in both.
struct Outline {
    std::vector<std::string> Ids;
    std::vector<Drawing::Part> Parts;
    int Depth = 0;
};

void Open(GMarkupParseContext*, const char*, const char** names, const char** values, void* target, GError** error) {
    auto& outline = *static_cast<Outline*>(target);
    // Depth 1 is the root and depth 2 a part; deeper elements belong to the part around them. The
    // count must go up before the early return, because Close lowers it for every element.
    if (++outline.Depth != 2) return;
    std::string id;
    Drawing::Part part;
    // GMarkup passes names and values as two parallel arrays that end with a null pointer.
    for (; *names; ++names, ++values) {
        const std::string_view name = *names;
        if (name == "id") id = *values;
        if (name == "class") part.Flat = std::string_view(*values) == "flat";
        if (name == "data-bevel") part.Bevel = std::strtof(*values, nullptr);
        if (name == "data-gloss") part.Gloss = std::strtof(*values, nullptr);
    }
    // This holds for each element directly below the root, even one that draws nothing.
    if (id.empty()) return g_set_error(error, G_MARKUP_ERROR, G_MARKUP_ERROR_MISSING_ATTRIBUTE, "a part has no id");
    // librsvg expects the id in this form, with a leading #.
    outline.Ids.push_back("#" + id);
    outline.Parts.push_back(std::move(part));
}
void Close(GMarkupParseContext*, const char*, void* target, GError**) { --static_cast<Outline*>(target)->Depth; }

// Converts the drawn picture, which has premultiplied alpha and starts with the top row, to plain colours from the
// bottom row up.
std::vector<Color> PixelsOf(cairo_surface_t* surface, int size) {
    // Cairo may still hold back drawing operations, so it must be flushed before the bytes are
    // read.
    cairo_surface_flush(surface);
    const unsigned char* bytes = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    std::vector<Color> pixels;
    for (int row = size - 1; row >= 0; --row)
        for (int column = 0; column < size; ++column) {
            // A row may be longer than its pixels, hence the stride. On a little-endian machine
            // the bytes are blue, green, red and alpha.
            const unsigned char* pixel = bytes + row * stride + column * 4;
            // Half-transparent red has the bytes 128 for both red and alpha, which gives a red of
            // 1. The minimum of 1 avoids 0 / 0 at clear pixels, which become black with alpha 0.
            const float alpha = std::max<float>(pixel[3], 1);
            pixels.emplace_back(pixel[2] / alpha, pixel[1] / alpha, pixel[0] / alpha, pixel[3] / 255.0f);
        }
    return pixels;
}
} // namespace

Drawing Drawing::Read(const std::filesystem::path& file, int size) {
    std::ifstream stream(file, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(stream), {}};
    GError* error = nullptr;
    Outline outline;
    const GMarkupParser steps{&Open, &Close, nullptr, nullptr, nullptr};
    const Owned<GMarkupParseContext> parser(g_markup_parse_context_new(&steps, {}, &outline, nullptr));
    Check(g_markup_parse_context_parse(parser.get(), text.data(), static_cast<gssize>(text.size()), &error), error,
          file);
    const Owned<RsvgHandle> handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &error));
    Check(handle != nullptr, error, file);

    // Each part is drawn into an image of the whole drawing, at its own place, so the layers fit
    // when stacked.
    const RsvgRectangle whole{0, 0, static_cast<double>(size), static_cast<double>(size)};
    for (std::size_t part = 0; part < outline.Parts.size(); ++part) {
        const Owned<cairo_surface_t> surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size, size));
        const Owned<cairo_t> pen(cairo_create(surface.get()));
        Check(rsvg_handle_render_layer(handle.get(), pen.get(), outline.Ids[part].c_str(), &whole, &error), error,
              file);
        outline.Parts[part].Pixels = PixelsOf(surface.get(), size);
    }
    // Units is a double, so the division keeps fractions: 96 pixels give 1.5 per unit.
    return {size, static_cast<float>(size / Units), std::move(outline.Parts)};
}
