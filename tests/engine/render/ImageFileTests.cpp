#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/render/IdlePictures.h"
#include "engine/render/ImageFile.h"
#include "engine/store/Resources.h"
#include "tests/support/TemporaryFolder.h"

#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
// A PNG file, one pixel wide and two high: red above blue.
constexpr std::uint8_t RedOverBlue[] = {
    0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0x00, 0x00, 0x00, 0x0d, 0x49, 0x48, 0x44, 0x52, 0x00, 0x00,
    0x00, 0x01, 0x00, 0x00, 0x00, 0x02, 0x08, 0x02, 0x00, 0x00, 0x00, 0x16, 0xe3, 0x21, 0x70, 0x00, 0x00, 0x00,
    0x0d, 0x49, 0x44, 0x41, 0x54, 0x78, 0xda, 0x63, 0xf8, 0xcf, 0x00, 0x02, 0xff, 0x01, 0x08, 0x00, 0x01, 0xff,
    0x06, 0xce, 0xa9, 0x25, 0x00, 0x00, 0x00, 0x00, 0x49, 0x45, 0x4e, 0x44, 0xae, 0x42, 0x60, 0x82};
// The same as a lossless WebP file.
constexpr std::uint8_t RedOverBlueWebp[] = {
    0x52, 0x49, 0x46, 0x46, 0x1e, 0x00, 0x00, 0x00, 0x57, 0x45, 0x42, 0x50, 0x56, 0x50, 0x38, 0x4c, 0x12, 0x00, 0x00,
    0x00, 0x2f, 0x00, 0x40, 0x00, 0x00, 0x0f, 0x10, 0xf3, 0xbf, 0xff, 0xf3, 0x1f, 0x0e, 0x26, 0x20, 0xa2, 0xff, 0x11};

Picture Gradient() {
    Picture picture{31, 17, {}};
    for (int y = 0; y < 17; ++y)
        for (int x = 0; x < 31; ++x)
            picture.Pixels.emplace_back(static_cast<std::uint8_t>(x * 8), static_cast<std::uint8_t>(y * 15), 100, 255);
    return picture;
}
} // namespace

TEST(ImageFiles, BeginWithTheBottomRow) {
    for (const auto& file :
         {std::span<const std::uint8_t>(RedOverBlue), std::span<const std::uint8_t>(RedOverBlueWebp)}) {
        const auto picture = ImageFile::Decode(file, "Test");
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->Pixels, (std::vector{Color32(0, 0, 255), Color32(255, 0, 0)}));
    }
}

TEST(ImageFiles, KeepPicturesAsPngAndAsJpeg) {
    Picture picture = Gradient();
    picture.At(3, 4) = Color32(1, 2, 3, 77);
    const auto exact = ImageFile::Decode(ImageFile::EncodePng(picture), "PNG");
    ASSERT_TRUE(exact);
    EXPECT_EQ(exact->Width, 31);
    EXPECT_EQ(exact->Pixels, picture.Pixels);

    picture = Gradient();
    const auto good = ImageFile::EncodeJpeg(picture, 95), poor = ImageFile::EncodeJpeg(picture, 20);
    EXPECT_LT(poor.size(), good.size());
    const auto close = ImageFile::Decode(good, "JPEG");
    ASSERT_TRUE(close);
    ASSERT_EQ(close->Pixels.size(), picture.Pixels.size());
    for (std::size_t pixel = 0; pixel < picture.Pixels.size(); ++pixel) {
        EXPECT_NEAR(close->Pixels[pixel].R, picture.Pixels[pixel].R, 12);
        EXPECT_NEAR(close->Pixels[pixel].G, picture.Pixels[pixel].G, 12);
    }
}

TEST(ImageFiles, RefuseInvalidData) {
    const Log::Recorder log;
    const auto png = ImageFile::EncodePng(Gradient()), jpeg = ImageFile::EncodeJpeg(Gradient(), 90);
    std::vector<std::uint8_t> huge = png; // its header claims a width of 2 billion pixels
    huge[16] = 0x7f;
    const std::vector<std::uint8_t> cases[] = {{},
                                               {1, 2, 3},
                                               {png.begin(), png.begin() + 40},
                                               huge,
                                               {jpeg.begin(), jpeg.begin() + 30},
                                               {std::begin(RedOverBlueWebp), std::end(RedOverBlueWebp) - 8}};
    for (const auto& bytes : cases) EXPECT_FALSE(ImageFile::Decode(bytes, "Broken"));
    EXPECT_EQ(log.Count("[Picture] Broken"), 6) << log.All();

    const TemporaryFolder folder;
    Resources::SetFolder(folder.Path());
    folder.Put("Torn.png", "not a picture");
    ImageFile::Prepare("Torn").Detach();
    ImageFile::FinishSaving();
    EXPECT_EQ(log.Count("[Picture] Torn"), 1) << log.All();
}

TEST(ImageFiles, AreSavedInTheBackgroundAndReportTheResult) {
    const fs::path folder = fs::temp_directory_path() / ("pictures-" + std::to_string(::getpid()));
    const Task<bool> saved = ImageFile::Save(folder / "new" / "shot.png", Gradient());
    std::ofstream(folder.string() + ".file") << "in the way";
    const Task<bool> refused = ImageFile::Save(folder.string() + ".file/shot.jpg", Gradient());
    EXPECT_FALSE(saved.Done());
    ImageFile::FinishSaving();
    MainThread::RunPosted();
    ASSERT_TRUE(saved.Done() && refused.Done());
    EXPECT_TRUE(saved.Result());
    EXPECT_FALSE(refused.Result());
    std::ifstream file(folder / "new" / "shot.png", std::ios::binary);
    const std::vector<std::uint8_t> bytes(std::istreambuf_iterator<char>(file), {});
    const auto picture = ImageFile::Decode(bytes, "Saved");
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Pixels, Gradient().Pixels);
    fs::remove_all(folder);
    fs::remove(folder.string() + ".file");
}

TEST(ImageFiles, LoadAtOnceAfterPreparing) {
    const TemporaryFolder folder;
    Resources::SetFolder(folder.Path());
    ImageFile::Save(folder.Path() / "Red.png", Gradient()).Detach();
    ImageFile::FinishSaving();
    const Task<> ready = ImageFile::Prepare("Red"), missing = ImageFile::Prepare("Blue");
    EXPECT_TRUE(missing.Done());
    ImageFile::FinishSaving();
    MainThread::RunPosted();
    Tasks::Run();
    EXPECT_TRUE(ready.Done());
    fs::remove(folder.Path() / "Red.png");
    const auto picture = ImageFile::Load("Red");
    ASSERT_TRUE(picture);
    EXPECT_TRUE(std::ranges::equal(picture->Pixels(), Gradient().Pixels));
    EXPECT_FALSE(ImageFile::Load("Red")) << "it is handed out once";
}

// Several screens may want the same picture, and one of them may open before it is loaded.
TEST(ImageFiles, AreReadOnceForSeveralRequests) {
    const TemporaryFolder folder;
    Resources::SetFolder(folder.Path());
    ImageFile::Save(folder.Path() / "Red.png", Gradient()).Detach();
    ImageFile::FinishSaving();
    const auto answer = [] {
        ImageFile::FinishSaving();
        MainThread::RunPosted();
        Tasks::Run();
    };
    const Task<> first = ImageFile::Prepare("Red"), second = ImageFile::Prepare("Red");
    EXPECT_TRUE(ImageFile::Load("Red")) << "who cannot wait reads it at once";
    answer();
    EXPECT_TRUE(first.Done() && second.Done());
    fs::remove(folder.Path() / "Red.png");
    EXPECT_FALSE(ImageFile::Load("Red")) << "nobody keeps what was too late";
}

TEST(ImageFiles, GiveTheirPixelsBackWhileNobodySeesThem) {
    const TemporaryFolder folder;
    Resources::SetFolder(folder.Path());
    ImageFile::Save(folder.Path() / "Shown.png", Gradient()).Detach();
    ImageFile::FinishSaving();
    const std::unique_ptr<Texture> shown = ImageFile::Load("Shown");
    ASSERT_TRUE(shown);
    const auto isWhole = [&] { return std::ranges::equal(std::as_const(*shown).Pixels(), Gradient().Pixels); };
    IdlePictures::Add(*shown);

    IdlePictures::Release();
    EXPECT_TRUE(shown->IsReleased());
    EXPECT_TRUE(isWhole()) << "who needs them earlier waits for the file";

    IdlePictures::Release();
    IdlePictures::Restore();
    ImageFile::FinishSaving();
    MainThread::RunPosted();
    EXPECT_FALSE(shown->IsReleased());
    EXPECT_TRUE(isWhole());

    IdlePictures::Release();
    IdlePictures::Restore();
    IdlePictures::Release(); // before the pictures are loaded again
    ImageFile::FinishSaving();
    MainThread::RunPosted();
    EXPECT_TRUE(shown->IsReleased());

    shown->Pixels()[0] = Color32(1, 2, 3);
    shown->Changed();
    IdlePictures::Release();
    EXPECT_EQ(shown->Pixels()[0], Color32(1, 2, 3)) << "no file has what was painted";
    IdlePictures::ResetStatics();
}
