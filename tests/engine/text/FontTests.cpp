#include "engine/text/Font.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/store/Resources.h"
#include "engine/text/DistanceField.h"
#include "engine/text/GlyphStore.h"
#include "engine/text/TextLayout.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {
struct Fonts : testing::Test {
    ~Fonts() override { Statics::ResetAll(); }

    static std::uint32_t PictureOf(std::string_view letter, FontRole role = FontRole::Display,
                                   std::string language = {}) {
        TextLayout layout;
        layout.Build(letter, {.Face = Font::Get(role), .Language = std::move(language)}, {100, 100});
        return layout.Glyphs().empty() ? 0 : layout.Glyphs()[0].Picture;
    }
};
} // namespace

TEST_F(Fonts, HaveTheLettersOfEveryLanguage) {
    const char* const letters =
        "ğĞşŞıİöüçâîû ßäÄ éèêëàçœŒ ñ¿¡ãõ łŁżŻőŐřŘțșđ ёЁЪыїґў ءآأؤإئابةتثجحخدذرزسشصضطظعغفقكلمنهوىيپچژگ٠٩؟، "
        "Ωψ שלום ไทยดีน้ำ ქართული Հայերեն አማርኛ "
        "がぎプヴー々「」。！？髙 的一是不了人我在有他龙凤鑫淼喆堃 門龍馬們 가각힣뷁뙤쀍 0123456789.,:%+-€₺";
    for (const FontRole role : {FontRole::Display, FontRole::Body}) {
        TextLayout layout;
        layout.Build(letters, {.Face = Font::Get(role)}, {1000, 100});
        for (const LaidGlyph& glyph : layout.Glyphs())
            EXPECT_NE(glyph.Picture, GlyphStore::MissingLetter())
                << std::string_view(letters).substr(glyph.Character, 4);
    }
}

TEST_F(Fonts, DrawHanLettersInTheStyleOfTheLanguage) {
    EXPECT_NE(PictureOf("直", FontRole::Display, "ja"), PictureOf("直", FontRole::Display, "zh"));
    // A name with Japanese syllables gets Japanese letter shapes, whatever the language of the game.
    TextLayout name;
    name.Build("直こ", {.Face = Font::Get(FontRole::Display), .Language = "en"}, {100, 100});
    EXPECT_EQ(name.Glyphs()[0].Picture, PictureOf("直", FontRole::Display, "ja"));
}

TEST_F(Fonts, KeepStrokesApartInCrowdedLetters) {
    const struct {
        const char *Letter, *Language;
        int Strokes; // horizontal strokes on top of each other, where there are most
    } cases[] = {{"를", "ko", 7}, {"最", "zh", 7}, {"着", "zh", 6}, {"鷹", "ja", 10}};
    for (const auto& [letter, language, strokes] : cases) {
        const std::uint32_t picture = PictureOf(letter, FontRole::Display, language);
        Glyphs::Finish();
        const GlyphPicture& shown = Glyphs::Get(picture);
        int most = 0;
        for (int column = 0; column < shown.Width; ++column) {
            int found = 0;
            for (int at = column + shown.Width; at < shown.Width * shown.Height; at += shown.Width)
                found += shown.Distance[at] >= 128 && shown.Distance[at - shown.Width] < 128;
            most = std::max(most, found);
        }
        EXPECT_EQ(most, strokes) << letter;
    }
}

TEST_F(Fonts, PaintOnAnotherThreadAndTellWhenDone) {
    const std::uint32_t version = Glyphs::Version();
    const GlyphPicture& letter = Glyphs::Get(PictureOf("骉")); // a rare letter, which is not painted in advance
    Glyphs::Finish();
    EXPECT_TRUE(letter.Ready);
    EXPECT_EQ(letter.Distance.size(), static_cast<std::size_t>(letter.Width * letter.Height));
    EXPECT_NE(Glyphs::Version(), version);
    EXPECT_EQ(Glyphs::Version(), Glyphs::Version());
}

TEST_F(Fonts, WorkWithMissingOrDamagedFontFiles) {
    const TemporaryFolder folder;
    const auto shipped = *Resources::File("Fonts/Nunito");
    std::filesystem::create_directories(folder.Path() / "Fonts");
    std::filesystem::copy(shipped, folder.Path() / "Fonts");
    std::filesystem::copy(shipped.parent_path() / "Faces.txt", folder.Path() / "Fonts");
    Font::ResetStatics();
    Resources::SetFolder(folder.Path());
    const Log::Recorder log;
    EXPECT_FALSE(Font::Get(FontRole::Display).IsComplete());
    EXPECT_TRUE(Font::Get(FontRole::Body).IsComplete());
    EXPECT_NE(PictureOf("A"), GlyphStore::MissingLetter());
    EXPECT_EQ(PictureOf("永"), GlyphStore::MissingLetter());
    EXPECT_EQ(log.Count("Headline is missing"), 1);

    Glyphs::Finish(); // the painter thread may still be reading the font file
    Font::ResetStatics();
    std::filesystem::resize_file(folder.Path() / "Fonts/Nunito.ttf", 20'000);
    EXPECT_EQ(PictureOf("A"), GlyphStore::MissingLetter());
    EXPECT_EQ(log.Count("Nunito is damaged"), 1);

    std::filesystem::remove_all(folder.Path() / "Fonts");
    Font::ResetStatics();
    EXPECT_EQ(PictureOf("A"), GlyphStore::MissingLetter());
    EXPECT_EQ(log.Count("list of fonts is missing"), 1);
}

TEST_F(Fonts, LookTheSamePaintedInAdvanceOrNow) {
    const std::uint32_t picture = PictureOf("g");
    Glyphs::Finish();
    const GlyphPicture& baked = Glyphs::Get(picture);
    GlyphPainter painter;
    const std::vector<std::uint8_t> painted = painter.Paint(GlyphStore::JobOf(picture));
    EXPECT_TRUE(std::ranges::equal(baked.Distance, painted));
}

TEST(DistanceFields, AreExact) {
    // A disc, because its exact distances are known. Its edge is smoothed as in rendered letters.
    constexpr int Side = 40, Detail = DistanceField::Detail, Fine = Side * Detail;
    constexpr float Radius = 11.3f, Reach = 10;
    const Vec2 middle(20.2f, 19.7f);
    std::vector<std::uint8_t> coverage;
    for (int row = 0; row < Fine; ++row)
        for (int column = 0; column < Fine; ++column) {
            const float depth = Radius * Detail - glm::distance(Vec2(column, row) + 0.5f, middle * float(Detail));
            coverage.push_back(static_cast<std::uint8_t>(Clamp01(depth + 0.5f) * 255.0f + 0.5f));
        }
    std::vector<std::uint8_t> distances(Side * Side);
    DistanceField field;
    for (const float grow : {0.0f, 1.5f}) {
        field.Make(coverage.data(), Side, Side, Reach, grow, distances.data());
        for (int row = 0; row < Side; ++row)
            for (int column = 0; column < Side; ++column) {
                const float depth = Radius + grow - glm::distance(Vec2(column, row) + 0.5f, middle);
                const float found = (static_cast<float>(distances[row * Side + column]) / 255.0f - 0.5f) * 2 * Reach;
                ASSERT_NEAR(found, Clamp(depth, -Reach, Reach), 0.13f + 0.01f * std::abs(depth))
                    << column << ", " << row;
            }
    }
}
