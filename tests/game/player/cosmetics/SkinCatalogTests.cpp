/*
 * Checks how a class id and a colour id lead to a portrait, an accent colour, a style and a
 * repaired profile. A portrait comes from an image in the game folder or, without one, from a
 * painted mascot, and ids that cannot be used end at a default. GameFolder has to exist before the
 * first lookup, because the picture is put there.
 */
#include "game/player/cosmetics/SkinCatalog.h"

#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "engine/render/Sprite.h"
#include "game/player/PlayerProfile.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/ui/art/BootArt.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

TEST(SkinCatalog, ShowsPortraitsAndReportsMissingOnesOnce) {
    const GameFolder game;
    const std::vector<std::uint8_t> png = ImageFile::EncodePng(Picture{2, 4, std::vector<Color32>(8)});
    game.Ship("Quorbel/Boot/Mascot_Green.png", {reinterpret_cast<const char*>(png.data()), png.size()});
    const Log::Recorder log;
    Sprite* mascot = SkinCatalog::Portrait("jelly", "green");
    ASSERT_NE(mascot, nullptr);
    EXPECT_EQ(mascot->Area(), (Rect{0, 0, 2, 4}));
    EXPECT_EQ(mascot->Pivot(), Vec2(0.5f, 0.127f)); // the point where the creature stands
    EXPECT_EQ(SkinCatalog::Portrait("gone", "green"), mascot);

    EXPECT_EQ(SkinCatalog::LoadPortraitOrNull("Quorbel/Skins/Skin_Chrome"), nullptr);
    // The lookup that may return null writes nothing to the log. The message counted below comes
    // from Portrait().
    EXPECT_EQ(log.All(), "");
    ASSERT_NE(SkinCatalog::Portrait("chrome", "green"), nullptr);
    // There is no picture for it, so one is painted.
    EXPECT_EQ(SkinCatalog::Portrait("chrome", "green"), BootArt::Mascot(MascotKind::Blue));
    // Another colour of the same skin must not add a second message, so the count stays at 1.
    SkinCatalog::Portrait("chrome", "red");
    EXPECT_EQ(log.Count("[Quorbel] Kaplama görseli yok: Resources/Quorbel/Skins/Skin_Chrome"), 1);
}

TEST(SkinCatalog, OnlyJellyAndInkHaveAChoiceOfColours) {
    EXPECT_EQ(SkinCatalog::Accent("jelly", "red"), Color(1, 0.2f, 0.3f));
    EXPECT_EQ(SkinCatalog::Accent("gold", "red"), SkinCatalog::Accent("gold", "blue"));
    EXPECT_EQ(SkinCatalog::BuildStyle("ink", "red"), NorbleStyle::Create(NorbleMaterialKind::Ink, Color::Black));
}

TEST(SkinCatalog, RemovesColoursThatAreNotUnlocked) {
    PlayerProfile profile;
    while (PlayerLevel::LevelOf(profile.Xp) < 6) profile.Xp += 10;
    // At level 6 orange may stay. The other ids, even an empty one, are replaced by blue.
    const struct {
        const char *Worn, *Kept;
    } cases[] = {{"orange", "orange"}, {"teal", "blue"}, {"gone", "blue"}, {"", "blue"}};
    for (const auto& [worn, kept] : cases) {
        profile.Color = worn;
        SkinCatalog::Repair(profile);
        EXPECT_EQ(profile.Color, kept);
    }
}
