// Paints what screens are made of, as PNG files.
//     paint_art <resources folder> <drawings folder> <cache folder> <sources...>
// A picture that was painted before, by the same sources and from the same drawing, comes out of the cache.
#include "engine/base/Crypto.h"
#include "engine/render/ImageFile.h"
#include "tools/art/Drawing.h"
#include "tools/art/KitPainter.h"
#include "tools/art/ToyPainter.h"

#include <chrono>
#include <fmt/format.h>
#include <fstream>
#include <functional>
#include <tbb/parallel_for_each.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
constexpr int DrawingSize = 320; // pixels

struct Work {
    std::string File; // below the resources
    std::function<SdfCanvas()> Paint;
    std::string Source; // that nothing else is painted from
};

std::string ContentOf(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

void AddKit(std::vector<Work>& all) {
    for (int number = 0; number <= static_cast<int>(KitShape::Fill); ++number) {
        const auto shape = static_cast<KitShape>(number);
        for (const std::string_view color : KitPieces::ColorsOf(shape))
            for (const bool pressed : {false, true})
                if (!pressed || KitPieces::CanSink(shape))
                    all.push_back({"Quorbel/Ui5Kit/" + KitPieces::TextureName(shape, color, pressed),
                                   [=] { return KitPainter::Piece(shape, color, pressed); },
                                   {}});
    }
    for (const auto& entry : JellyPieces::Colors()) {
        const std::string_view color = entry.Name;
        const auto add = [&](std::string name, SdfCanvas (*paint)(std::string_view)) {
            all.push_back({"Quorbel/Ui4/" + name, [=] { return paint(color); }, {}});
        };
        add(fmt::format("Btn_{}_Body", color), KitPainter::CapsuleBody);
        add(fmt::format("Btn_{}_Lip", color), KitPainter::CapsuleLip);
        add(fmt::format("Bubble_{}", color), KitPainter::Bubble);
    }
}

void AddDrawings(std::vector<Work>& all, const fs::path& folder) {
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        const fs::path& file = entry.path();
        if (file.extension() != ".svg") continue;
        all.push_back({"Quorbel/" + fs::relative(file, folder).replace_extension().string(),
                       [=] { return ToyPainter::Paint(Drawing::Read(file, DrawingSize)); }, ContentOf(file)});
    }
}

// Nobody ever finds half a file under its name.
void Write(const fs::path& file, const SdfCanvas& painted) {
    SdfCanvas canvas = painted;
    const auto texture = canvas.ToTexture("Art");
    const std::vector<std::uint8_t> bytes = ImageFile::EncodePng(
        {texture->Width(), texture->Height(), {texture->Pixels().begin(), texture->Pixels().end()}});
    const fs::path unfinished = fmt::format("{}.{}", file.string(), getpid());
    std::ofstream stream(unfinished, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    stream.close();
    if (!stream) throw std::runtime_error("can't write " + unfinished.string());
    fs::rename(unfinished, file);
}

std::string Hex(std::string_view bytes) {
    std::string text;
    for (const char byte : bytes) text += fmt::format("{:02x}", static_cast<unsigned char>(byte));
    return text;
}
} // namespace

int main(int count, char** arguments) try {
    if (count < 5) {
        fmt::print(stderr, "usage: paint_art <resources folder> <drawings folder> <cache folder> <sources...>\n");
        return 2;
    }
    const fs::path resources = arguments[1], cache = arguments[3];
    fs::create_directories(cache);
    std::string sources;
    for (int file = 4; file < count; ++file) sources += Crypto::Sha256(ContentOf(arguments[file]));

    std::vector<Work> all;
    AddKit(all);
    AddDrawings(all, arguments[2]);
    std::atomic<int> painted = 0;
    const auto start = std::chrono::steady_clock::now();
    tbb::parallel_for_each(all, [&](const Work& work) {
        const fs::path kept =
            cache / (Hex(Crypto::Sha256(sources + work.File + '\n' + work.Source)).substr(0, 32) + ".png");
        const fs::path shipped = resources / (work.File + ".png");
        if (!fs::exists(kept)) {
            Write(kept, work.Paint());
            ++painted;
        }
        fs::create_directories(shipped.parent_path());
        fs::copy_file(kept, shipped, fs::copy_options::overwrite_existing);
    });
    if (painted > 0) {
        const std::chrono::duration<float> time = std::chrono::steady_clock::now() - start;
        fmt::print("Painted {} of {} pictures in {:.1f} s\n", painted.load(), all.size(), time.count());
    }
} catch (const std::exception& error) {
    fmt::print(stderr, "paint_art: {}\n", error.what());
    return 1;
}
