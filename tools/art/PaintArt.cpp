// Paints what screens are made of, as PNG files.
//     paint_art <resources folder> <cache folder> <sources...>
// Pictures that were made from the same sources before come out of the cache.
#include "engine/base/Crypto.h"
#include "engine/render/ImageFile.h"
#include "tools/art/KitPainter.h"

#include <chrono>
#include <fmt/format.h>
#include <fstream>
#include <tbb/parallel_for_each.h>

namespace fs = std::filesystem;

namespace {
struct Work {
    std::string File; // below the resources
    std::function<SdfCanvas()> Paint;
};

std::vector<Work> Everything() {
    std::vector<Work> all;
    for (int number = 0; number <= static_cast<int>(KitShape::Fill); ++number) {
        const auto shape = static_cast<KitShape>(number);
        for (const std::string_view color : KitPieces::ColorsOf(shape))
            for (int pressed = 0; pressed <= (KitPieces::CanSink(shape) ? 1 : 0); ++pressed)
                all.push_back({"Quorbel/Ui5Kit/" + KitPieces::TextureName(shape, color, pressed),
                               [=] { return KitPainter::Piece(shape, color, pressed); }});
    }
    for (const auto& [name, reference] : JellyPieces::Colors()) {
        all.push_back(
            {fmt::format("Quorbel/Ui4/Btn_{}_Body", name), [color = name] { return KitPainter::CapsuleBody(color); }});
        all.push_back(
            {fmt::format("Quorbel/Ui4/Btn_{}_Lip", name), [color = name] { return KitPainter::CapsuleLip(color); }});
        all.push_back(
            {fmt::format("Quorbel/Ui4/Bubble_{}", name), [color = name] { return KitPainter::Bubble(color); }});
    }
    return all;
}

void Write(const fs::path& file, SdfCanvas canvas) {
    const auto texture = canvas.ToTexture("Art");
    const auto pixels = texture->Pixels();
    const std::vector<std::uint8_t> bytes =
        ImageFile::EncodePng({texture->Width(), texture->Height(), {pixels.begin(), pixels.end()}});
    fs::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
}
} // namespace

int main(int count, char** arguments) {
    const fs::path resources = arguments[1];
    const auto start = std::chrono::steady_clock::now();
    const std::vector<Work> all = Everything();
    const std::string_view only = count > 2 ? arguments[2] : "";
    tbb::parallel_for_each(all, [&](const Work& work) {
        if (work.File.find(only) != std::string::npos) Write(resources / (work.File + ".png"), work.Paint());
    });
    fmt::print("{} pictures in {:.2f} s\n", all.size(),
               std::chrono::duration<float>(std::chrono::steady_clock::now() - start).count());
}
