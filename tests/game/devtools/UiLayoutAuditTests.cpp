#include "game/devtools/UiLayoutAudit.h"

#include "engine/ui/ClipArea.h"
#include "game/ui/Ui.h"
#include "game/ui/UiKit.h"
#include "game/ui/effects/UiFx.h"
#include "tests/game/support/UiStage.h"

#include <gtest/gtest.h>

namespace {
struct LayoutAudit : testing::Test {
    UiStage stage;
    RectTransform& card = Ui::CreatePanel("Card", UiStage::Page(), UiArt::Navy, {.Size = {600, 400}}).Root;

    static std::string Kinds() {
        std::string kinds;
        for (const auto& finding : UiLayoutAudit::ScanAll().Findings) kinds += finding.Kind + " ";
        return kinds;
    }
    Image& Box(RectTransform& parent, Vec2 place, Vec2 size, Color color = Color::White) {
        return Ui::CreatePlain("Box", parent, color, {.Position = place, .Size = size});
    }
};

TEST_F(LayoutAudit, FindsWidgetsOnTheRimOfACard) {
    if (!UiKit::Get(KitShape::Plate, "Navy", false, 3)) GTEST_SKIP() << "the kit does not ship";
    EXPECT_EQ(Kinds(), "");
    Image& box = Box(card, {0, 0}, {80, 40});
    EXPECT_EQ(Kinds(), "");
    box.Rect().SetPosition({0, -180});
    EXPECT_EQ(Kinds(), "LIP ");
    box.Rect().SetPosition({270, 0});
    EXPECT_EQ(Kinds(), "EDGE ");
    box.Object().Add<UiOverhang>();
    EXPECT_EQ(Kinds(), "");
    EXPECT_EQ(UiLayoutAudit::ScanAll().AllowedOverhangs, 1);
}

TEST_F(LayoutAudit, FindsTextsThatDoNotFit) {
    Label& label =
        Ui::CreateLabel("Text", card, "Much too long for this", {UiTheme::BodyOnDark(), 30}, {.Size = {90, 40}});
    EXPECT_EQ(Kinds(), "TEXT ");
    Ui::AutoSize(label, 0.1f);
    EXPECT_EQ(Kinds(), "");
    label.Restyle([](TextStyle& style) { style.AutoSize = false, style.Overflow = TextOverflow::Ellipsis; });
    const auto findings = UiLayoutAudit::ScanAll().Findings;
    ASSERT_EQ(findings.size(), 1u);
    EXPECT_EQ(findings[0].ToString(), "TEXT    Card/Text - truncated \"Much too long for this\"");
}

TEST_F(LayoutAudit, FindsBackdropsThatDoNotFillTheScreen) {
    Image& dim = Ui::CreatePlain("Dim", UiStage::Page(), {0, 0, 0, 0.5f}, {});
    Ui::Stretch(dim.Rect());
    EXPECT_EQ(Kinds(), "");
    dim.Rect().SetOffsets({10, 0}, {0, 0});
    const auto findings = UiLayoutAudit::ScanAll().Findings;
    ASSERT_EQ(findings.size(), 1u);
    EXPECT_NE(findings[0].Detail.find("(10, 0, 0, 0 px"), std::string::npos) << findings[0].Detail;
}

TEST_F(LayoutAudit, FindsPicturesWhoseCornersDoNotFollowTheirFrame) {
    if (!UiKit::Get(KitShape::Plate, "Navy", false, 3)) GTEST_SKIP() << "the kit does not ship";
    const UiKit::FaceWindow face = UiKit::Window(KitShape::Plate, card.Size());
    const auto mask = [&](float radius) {
        Image& window = Ui::CreateImage("Window", card, UiArt::SolidPill(face.Area.Size(), radius), Color::White,
                                        {.Position = face.Area.Center(), .Size = face.Area.Size()});
        window.Object().Add<PictureMask>();
        const std::string kinds = Kinds();
        window.Object().Destroy();
        return kinds;
    };
    EXPECT_EQ(mask(4), "MASK ");
    EXPECT_EQ(mask(face.CornerRadius), "");
}
} // namespace
