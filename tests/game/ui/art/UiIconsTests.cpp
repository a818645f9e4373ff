/*
 * Checks where icons come from: a picture file if there is one, otherwise a painted shape. It also
 * checks which icons keep their own colours and which icon stands for an ability.
 */
#include "game/ui/art/UiIcon.h"
#include "game/ui/art/UiIcons.h"

#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "engine/render/Sprite.h"
#include "game/core/AbilityKind.h"
#include "game/player/PlayerWallet.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>
#include <set>

TEST(UiIcons, PaintsEveryIconWithinItsPicture) {
    const GameFolder game;
    EXPECT_EQ(UiIcons::Get(UiIcon::None), nullptr);
    std::set<std::vector<std::uint8_t>> pictures;
    // Starts at 1, because None has no picture, and takes Hourglass as the last icon.
    for (int number = 1; number <= static_cast<int>(UiIcon::Hourglass); ++number) {
        const Sprite& icon = *UiIcons::Get(static_cast<UiIcon>(number));
        const Texture& picture = *icon.Image();
        // The set refuses a picture whose bytes it already holds, which exposes two icons that
        // were painted alike.
        EXPECT_TRUE(pictures.emplace(picture.Bytes().begin(), picture.Bytes().end()).second)
            << icon.Name() << " looks like another one";
        int covered = 0;
        for (const Color32& pixel : picture.Pixels()) covered += pixel.A == 255;
        EXPECT_GT(covered, 700) << icon.Name();
        // Opaque pixels may cover less than half of the picture, 8192 of 16384, so a filled square
        // would fail.
        EXPECT_LT(covered, 128 * 128 / 2) << icon.Name();
    }
    EXPECT_EQ(UiIcons::Get(UiIcon::Gear), UiIcons::Get(UiIcon::Gear));
    EXPECT_EQ(UiIcons::Get(UiIcon::Gear)->Name(), "UiIcon_Gear");
    // A number without a name still gives a sprite, named after the number.
    EXPECT_EQ(UiIcons::Get(static_cast<UiIcon>(99))->Name(), "UiIcon_99");
}

TEST(UiIcons, PrefersPicturesFromFiles) {
    const GameFolder game;
    const std::vector<std::uint8_t> png = ImageFile::EncodePng(Picture{4, 4, std::vector<Color32>(16)});
    game.Ship("Quorbel/UiIcons/Icon_Leaderboard.png", {reinterpret_cast<const char*>(png.data()), png.size()});
    const Log::Recorder log;
    // The file is 4 pixels wide and a painted icon 128, so the width tells which one was used.
    EXPECT_EQ(UiIcons::Get(UiIcon::Trophy)->Area().Width, 4);
    // Both icons share one file and therefore one sprite.
    EXPECT_EQ(UiIcons::Get(UiIcon::Medal), UiIcons::Get(UiIcon::Trophy));
    EXPECT_TRUE(UiIcons::IsColored(UiIcon::Trophy));
    EXPECT_EQ(log.All(), "");

    // Icons without a file are painted. Only currencies keep their own colours.
    EXPECT_EQ(UiIcons::Get(UiIcon::Crown)->Area().Width, 128);
    EXPECT_FALSE(UiIcons::IsColored(UiIcon::Crown));
    EXPECT_TRUE(UiIcons::IsColored(UiIcon::Gem));
    EXPECT_FALSE(UiIcons::IsColored(UiIcon::None));
    // The missing file is reported once, although the icon was asked about twice.
    EXPECT_EQ(log.Count("[Quorbel] UI ikonu yok: Resources/Quorbel/UiIcons/Icon_Crown"), 1);
    EXPECT_EQ(UiIconArt::Of(Currency::Kristal), nullptr);
}

TEST(UiIcons, HasAnIconForEveryAbility) {
    EXPECT_EQ(UiIcons::Of(AbilityKind::BounceWave), UiIcon::AbilityWave);
    EXPECT_EQ(UiIcons::Of(AbilityKind::WaterJet), UiIcon::AbilityJet);
    // Numbers without an icon of their own get the ink icon, even a negative one.
    for (const int number : {7, 8, -1}) EXPECT_EQ(UiIcons::Of(static_cast<AbilityKind>(number)), UiIcon::AbilityInk);
}
