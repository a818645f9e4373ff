/*
 * Checks how the body of a jelly button moves and which art it shows. Each of the three movement
 * tests builds a body through the helper below, holds or taps it, lets the stage run its frames
 * and then checks the press depth. The last two tests look at sizes and colours without running
 * time. The stage must exist before a body is created, and the press changes as the stage
 * advances.
 */
#include "game/ui/art/UiJellyBody.h"

#include "engine/ui/Image.h"
#include "game/ui/art/UiJellyArt.h"
#include "tests/game/support/UiStage.h"

#include <gtest/gtest.h>

namespace {
struct Jelly {
    UiStage Stage;
    // Members are initialised in this order, so the stage is there before the button is placed on
    // its page.
    RectTransform& Root = RectTransform::Create("Button", UiStage::Page());

    UiJellyBody& Make(Vec2 size, UiJellyBody::Kind kind = UiJellyBody::Kind::Tile) {
        Root.SetSizeDelta(size);
        return UiJellyBody::Create(Root, UiArt::Green, size, kind);
    }
    static const std::string& ArtOf(const UiJellyBody& body) {
        return body.BodyRect()->Object().Get<Image>()->Art()->Name();
    }
};
} // namespace

TEST(UiJellyBody, SinksWhileHeldAndSpringsBack) {
    Jelly jelly;
    UiJellyBody& body = jelly.Make({200, 66});
    EXPECT_EQ(Jelly::ArtOf(body), "Kit_Pill_Green_N@3091p9");
    EXPECT_EQ(body.ContentOffset(), Vec2(0, 0));

    body.SetHeld(true);
    jelly.Stage.Run(0.05f);
    EXPECT_GT(body.Press(), 0.4f); // the button sinks faster than a finger can lift
    EXPECT_EQ(Jelly::ArtOf(body), "Kit_Pill_Green_P@3091p9");
    jelly.Stage.Run(1.5f);
    // 204 / 66 is 3.09, the same ratio as the 3091 in the sprite's name. So 26 shrinks to 8.41
    // units, and the content settles 0.7 of that, about 5.89, below its place at rest.
    EXPECT_NEAR(body.ContentOffset().y, -0.7f * 26 / (204 / 66.0f), 0.01f);

    body.SetHeld(false);
    float highest = 0;
    for (int frame = 0; frame < 90; ++frame) {
        jelly.Stage.Frame();
        highest = std::max(highest, -body.Press());
    }
    EXPECT_GT(highest, 0.1f); // the button swings past its resting position
    // Exactly zero, so the motion has to end and not merely fade towards rest.
    EXPECT_EQ(body.Press(), 0);
    EXPECT_EQ(Jelly::ArtOf(body), "Kit_Pill_Green_N@3091p9");
}

TEST(UiJellyBody, EvenAShortTapIsVisible) {
    Jelly jelly;
    UiJellyBody& body = jelly.Make({200, 66});
    body.Tap(1);
    float deepest = 0;
    for (int frame = 0; frame < 12; ++frame) {
        jelly.Stage.Frame();
        deepest = std::max(deepest, body.Press());
    }
    EXPECT_GT(deepest, 0.9f);
    jelly.Stage.Run(2);
    EXPECT_EQ(body.Press(), 0);
}

TEST(UiJellyBody, IsAtRestAfterItWasHidden) {
    Jelly jelly;
    UiJellyBody& body = jelly.Make({200, 66});
    body.SetHeld(true);
    jelly.Stage.Run(0.5f);
    jelly.Root.Object().SetActive(false);
    jelly.Root.Object().SetActive(true);
    // Checked before another frame runs, so hiding or showing must reset the press by itself.
    EXPECT_EQ(body.Press(), 0);
    EXPECT_EQ(Jelly::ArtOf(body), "Kit_Pill_Green_N@3091p9");
    jelly.Stage.Run(0.1f);
    EXPECT_EQ(body.Press(), 0); // the hidden button is no longer held
}

TEST(UiJellyBody, FitsItsArtToAnySize) {
    Jelly jelly;
    EXPECT_EQ(UiJellyBody::Create(jelly.Root, UiArt::Red, {200, 100}).Piece(), KitShape::Pill);
    UiJellyBody& bean = UiJellyBody::Create(jelly.Root, UiArt::Red, {150, 100});
    EXPECT_EQ(bean.Piece(), KitShape::Bean);
    bean.SetShape(KitShape::Hero);
    EXPECT_EQ(Jelly::ArtOf(bean), "Kit_Hero_Red_N@2700p9");
    // The lip is 44 / 2.7 = 16.3 units, with the same scale as the 2700 in the name.
    EXPECT_FLOAT_EQ(bean.LipUnits(), 44 / 2.7f);

    const UiJellyBody& capsule = jelly.Make({300, 80}, UiJellyBody::Kind::Capsule);
    EXPECT_NEAR(capsule.BodyRect()->Size().x, 315.21f, 0.01f);
    EXPECT_NEAR(capsule.BodyRect()->Size().y, 84.63f, 0.01f);
    EXPECT_EQ(capsule.LipUnits(), 0);
    const UiJellyBody& bubble = jelly.Make({70, 60}, UiJellyBody::Kind::Bubble);
    // The body is square although 70 by 60 was asked for.
    EXPECT_EQ(bubble.BodyRect()->Size(), Vec2(70, 70));
    EXPECT_NEAR(bubble.BodyRect()->Position().y, -26.6f, 1e-4f);
}

TEST(UiJellyBody, TakesTheColorOfItsStyle) {
    const UiStage stage;
    const std::pair<const UiArt::PillStyle&, const char*> colors[] = {{UiArt::Glass, "Glass"},
                                                                      {UiArt::White, "White"},
                                                                      {UiArt::Teal, "Teal"},
                                                                      {UiArt::Purple, "Purple"},
                                                                      {UiArt::Mint, "Mint"}};
    for (const auto& [style, color] : colors) {
        EXPECT_EQ(UiJellyArt::ColorOf(style), color);
        // A missing sprite is a null pointer, and the message names its colour.
        for (const Sprite* art : {UiJellyArt::Body(color), UiJellyArt::Lip(color), UiJellyArt::Bubble(color)})
            EXPECT_TRUE(art) << color;
    }
}
