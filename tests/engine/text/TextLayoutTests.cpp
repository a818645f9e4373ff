#include "engine/text/TextLayout.h"

#include <gtest/gtest.h>

TEST(TextLayout, LaysOutALabelWithItsGlyphPictures) {
    TextLayout layout;
    layout.Build("Play", {.Face = Font::Get(FontRole::Display), .Size = 100, .Align = TextAlign::Center}, {400, 120});
    ASSERT_EQ(layout.Glyphs().size(), 4u);
    EXPECT_NEAR(layout.TextBounds().Center().x, 200, 0.1f);
    Glyphs::Finish();
    EXPECT_TRUE(Glyphs::Get(layout.Glyphs()[0].Picture).Ready);
}
