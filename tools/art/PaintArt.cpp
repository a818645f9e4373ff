// Paints the art of the UI (buttons, panels, icons) as PNG files.
//     paint_art kit|jelly|items|shop|shells <folder>
//     paint_art toys <drawings...> <folder>
#include "engine/render/ImageFile.h"
#include "tools/art/Drawing.h"
#include "tools/art/KitPainter.h"
#include "tools/art/ToyPainter.h"
#include "tools/models/ModelPictures.h"

#include <chrono>
#include <fmt/format.h>
#include <fstream>
#include <functional>
#include <span>
#include <tbb/parallel_for_each.h>

namespace {
constexpr int ToySize = 320, ShopSize = 448; // pixels

// Paint runs later than the list is built, so main can hand the costly painting to several
// threads. Name becomes the file's name, without folder or extension.
struct Work {
    std::string Name;
    std::function<SdfCanvas()> Paint;
};

std::vector<Work> Kit() {
    std::vector<Work> all;
    // Fill has to stay the last shape, since the loop stops there and a later one would get no
    // picture.
    for (int number = 0; number <= static_cast<int>(KitShape::Fill); ++number) {
        const auto shape = static_cast<KitShape>(number);
        for (const std::string_view color : KitPieces::ColorsOf(shape))
            for (const bool pressed : {false, true})
                if (!pressed || KitPieces::CanSink(shape))
                    all.push_back({KitPieces::TextureName(shape, color, pressed),
                                   [=] { return KitPainter::Piece(shape, color, pressed); }});
    }
    return all;
}

// The lambdas copy only the view of a colour's name, not its characters, so the colour table has
// to outlive the painting in main. Kit relies on the same.
std::vector<Work> Jelly() {
    std::vector<Work> all;
    for (const auto& entry : JellyPieces::Colors()) {
        const std::string_view color = entry.Name;
        all.push_back({fmt::format("Btn_{}_Body", color), [=] { return KitPainter::CapsuleBody(color); }});
        all.push_back({fmt::format("Btn_{}_Lip", color), [=] { return KitPainter::CapsuleLip(color); }});
        all.push_back({fmt::format("Bubble_{}", color), [=] { return KitPainter::Bubble(color); }});
    }
    return all;
}

std::vector<Work> Toys(std::span<char*> drawings) {
    std::vector<Work> all;
    // Each lambda keeps its own copy of the path and reads the drawing only when it paints.
    // "art/duck.svg" gives "duck.png", so drawings of one run need different stems.
    for (const std::filesystem::path file : drawings)
        all.push_back({file.stem().string(), [=] { return ToyPainter::Paint(Drawing::Read(file, ToySize)); }});
    return all;
}

// Art is copied into the lambda because WorkFor passes temporary vectors, which are gone before
// main paints.
std::vector<Work> Models(const std::vector<ModelPicture>& pictures, int size) {
    std::vector<Work> all;
    for (const ModelPicture& picture : pictures)
        all.push_back({picture.Name, [art = picture.Art, size] { return art.Paint(size); }});
    return all;
}

// An unknown word gives an empty list, as does "toys" without drawings. Main answers both with the
// usage text.
std::vector<Work> WorkFor(std::string_view what, std::span<char*> drawings) {
    if (what == "kit") return Kit();
    if (what == "jelly") return Jelly();
    if (what == "items") return Models(MakeItemIcons(), ToySize);
    if (what == "shop") return Models(MakeShopArt(), ShopSize);
    if (what == "shells") return Models(MakeShells(), ShopSize);
    if (what == "toys") return Toys(drawings);
    return {};
}

void Write(const std::filesystem::path& file, SdfCanvas canvas) {
    const auto texture = canvas.ToTexture("Art");
    const std::vector<std::uint8_t> bytes = ImageFile::EncodePng(
        {texture->Width(), texture->Height(), {texture->Pixels().begin(), texture->Pixels().end()}});
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    // Closing flushes the buffered bytes, so the check has to follow it to notice a full disk. It
    // also catches a file that couldn't be opened.
    stream.close();
    if (!stream) throw std::runtime_error("can't write " + file.string());
}
} // namespace

// An exception from a parallel painter is passed on to this thread by TBB, so the handler below
// reports it too.
int main(int count, char** arguments) try {
    const auto start = std::chrono::steady_clock::now();
    // The last argument is the folder and stays out of the span. With "toys a b out", count is 5
    // and the span holds arguments 2 and 3.
    const std::vector<Work> all =
        count > 2 ? WorkFor(arguments[1], {arguments + 2, arguments + count - 1}) : std::vector<Work>{};
    if (all.empty()) {
        fmt::print(stderr, "usage: paint_art kit|jelly|items|shop|shells <folder>\n"
                           "       paint_art toys <drawings...> <folder>\n");
        return 2;
    }
    const std::filesystem::path folder = arguments[count - 1];
    // Painters run side by side, so they must not change shared data without a lock.
    tbb::parallel_for_each(all, [&](const Work& work) { Write(folder / (work.Name + ".png"), work.Paint()); });
    const std::chrono::duration<float> time = std::chrono::steady_clock::now() - start;
    fmt::print("Painted {} pictures in {:.1f} s\n", all.size(), time.count());
} catch (const std::exception& error) {
    fmt::print(stderr, "paint_art: {}\n", error.what());
    return 1;
}
