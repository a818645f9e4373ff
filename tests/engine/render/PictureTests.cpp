/*
 * Draws small scenes and checks the pixels that come out, from the axes and colors to blending,
 * shadows, billboards and post-processing. A test aims the camera with Look, adds meshes with
 * Show, renders with Draw and then reads one pixel or lets Find measure the area that matches a
 * condition. Pictures are 320 by 180 pixels unless a capture asks for a multiple. Settings are
 * changed between draws of the same scene, so that a difference in the picture can come only from
 * that setting.
 */
#include "engine/app/Device.h"
#include "engine/base/Log.h"
#include "engine/render/Environment.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/SceneObject.h"
#include "tests/support/Screen.h"

namespace {
struct Drawing : ScreenTest {};

bool IsRed(Color32 pixel) { return pixel.R > 150 && pixel.G < 80; }
// The channels are added as int, so bright pixels do not wrap around: white gives 765.
bool IsLit(Color32 pixel) { return pixel.R + pixel.G + pixel.B > 60; }
Color32 Middle(const Picture& picture) { return picture.At(picture.Width / 2, picture.Height / 2); }

// Takes the direction in which the light travels, not the direction toward the sun: {0, -1, 0}
// would be light from straight above.
void AddSun(Vec3 travels) {
    SceneObject& sun = SceneObject::Create("Sun");
    sun.SetRotation(LookRotation(travels));
    sun.Add<DirectionalLight>();
}
} // namespace

TEST_F(Drawing, ShowsPlusXToTheRightAndPlusZFarther) {
    Look({0, 10, -10}, {0, -1, 1});
    SceneObject& object = Show(Square(), {1, 0, 0}).Object();
    const Spot middle = Find(Draw(), IsRed);
    // The picture is 320 wide, so an object at x = 0 has its center at column 160.
    EXPECT_NEAR(middle.Center.x, 160, 1);
    object.SetPosition({3, 0, 0});
    const Spot right = Find(Draw(), IsRed);
    EXPECT_GT(right.Center.x, 175);
    EXPECT_NEAR(right.Center.y, middle.Center.y, 2);
    object.SetPosition({0, 0, 3});
    const Spot away = Find(Draw(), IsRed);
    // Rows count upward, so a farther object on the ground appears at a larger y, and it covers
    // fewer pixels.
    EXPECT_GT(away.Center.y, middle.Center.y + 10);
    EXPECT_LT(away.Pixels, middle.Pixels);
    // The camera's conversions between world and screen must agree with the picture.
    const Vec3 told = Camera::Main()->ToScreen({0, 0, 3});
    EXPECT_NEAR(told.x, away.Center.x, 1);
    EXPECT_NEAR(told.y, away.Center.y, 1.5);
    const Ray back = Camera::Main()->ScreenRay(Vec2(told));
    // The length of the cross product is the distance of the point from the ray, given a direction
    // of length 1. The ray through the pixel must lead back to the place it came from.
    EXPECT_LT(glm::length(glm::cross(back.Direction, Vec3(0, 0, 3) - back.Origin)), 0.01f);
}

TEST_F(Drawing, ShowsOnlyTheFrontOfTriangles) {
    AddSun({0, -1, 0.5f});
    const auto top = [] {
        auto mesh = std::make_unique<Mesh>("Top");
        const Vec3 a(-1, 0, -1), b(-1, 0, 1), c(1, 0, 1);
        // Here (0, 0, 2) x (2, 0, 2) = (0, 4, 0), so this order of corners makes the front face
        // up. Swapping two corners would turn the triangle over.
        EXPECT_GT(glm::cross(b - a, c - a).y, 0.0f); // the triangle's front side faces up
        mesh->SetPositions(std::array{a, b, c});
        mesh->SetTriangles(std::array{0u, 1u, 2u});
        mesh->RecalculateNormals();
        return mesh;
    };
    Show(top(), Color::White, "Quorbel/LitVertex");
    SceneObject& viewer = Look({0, 4, -4}, {0, -1, 1}).Object();
    EXPECT_GT(Find(Draw(), IsLit).Pixels, 500);
    // From below, the camera looks straight at the same triangle, so the empty picture is due to
    // the hidden back and not to the view.
    viewer.SetPosition({0, -4, -4});
    viewer.SetRotation(LookRotation({0, 1, 1}));
    EXPECT_EQ(Find(Draw(), IsLit).Pixels, 0);
}

TEST_F(Drawing, KeepsDisplayColors) {
    Look({0, 0, -1}, Forward);
    Material& look = *Show(Square(), {}).Look();
    for (const Color32 color :
         {Color32(12, 34, 56), Color32(200, 120, 40), Color32(255, 255, 255), Color32(128, 1, 250)}) {
        look.Set(Material::ColorId, Color(color.R / 255.0f, color.G / 255.0f, color.B / 255.0f));
        EXPECT_TRUE(Near(Middle(Draw()), color, 1));
        // Colours from a texture are kept, too.
        look.Set(Material::ColorId, Color::White);
        // The color is white here because it multiplies the texture, and another value would tint
        // the result.
        look.Set(Material::TextureId, Ref<Texture>(Paint(1, 1, [&](int, int) { return color; })));
        EXPECT_TRUE(Near(Middle(Draw()), color, 1));
        // Without this the next color in the list would be multiplied by the texture of this one.
        look.Set(Material::TextureId, Ref<Texture>());
    }
}

TEST_F(Drawing, BlendsByOrderThenFromFarToNear) {
    Look({0, 0, -5}, Forward);
    MeshRenderer& red = Show(Square(), {1, 0, 0, 0.5f});
    MeshRenderer& blue = Show(Square(), {0, 0, 1, 0.5f});
    blue.Object().SetPosition({0, 0, 1});
    Color32 seen = Middle(Draw()); // the red square is nearer, so it covers the blue one
    EXPECT_GT(seen.R, seen.B);
    // Now red is farther than blue and is drawn first, so blue covers it.
    red.Object().SetPosition({0, 0, 2});
    seen = Middle(Draw());
    EXPECT_GT(seen.B, seen.R);
    // The sorting order is compared before the distance: red is still farther away but is drawn
    // last.
    red.SortingOrder = 10;
    seen = Middle(Draw());
    EXPECT_GT(seen.R, seen.B);
    // Opaque objects hide everything behind them, whatever its sorting order.
    AddSun(Forward);
    Show(Square(), Color::White, "Quorbel/LitVertex").Object().SetPosition({0, 0, -1});
    // Neither the red nor the blue square has any green, so green in the middle can come only from
    // the white square in front.
    EXPECT_GT(Middle(Draw()).G, 100);
}

TEST_F(Drawing, WritesDepthWhenTheMaterialSaysSo) {
    Look({0, 0, -5}, Forward);
    MeshRenderer& near = Show(Square(), {1, 0, 0});
    MeshRenderer& far = Show(Square(), {0, 0, 1});
    far.Object().SetPosition({0, 0, 1});
    // Draws the far square after the near one. As long as the near one leaves no depth, the far
    // one paints over it.
    far.SortingOrder = 1;
    EXPECT_GT(Middle(Draw()).B, 200);
    // With the depth of the near square written first, the far square fails the depth test
    // although it is still drawn later.
    near.Look()->WritesDepth = true;
    EXPECT_GT(Middle(Draw()).R, 200);
}

TEST_F(Drawing, CapturesAtSeveralTimesTheSize) {
    Look({0, 0, -5}, {0.1f, 0, 1}); // slanted, so that edges fall between pixels
    Show(Square(), Color::White);
    const Picture once = Draw(), thrice = Draw({}, 3);
    ASSERT_EQ(thrice.Width, 960);
    ASSERT_EQ(thrice.Height, 540);
    // The larger capture has more detail, not just larger pixels.
    const Spot coarse = Find(once, IsLit), fine = Find(thrice, IsLit);
    EXPECT_NEAR(fine.Center.x / 3, coarse.Center.x, 0.5);
    // If each pixel had only been enlarged to a block of 3 by 3, the number of lit pixels would be
    // a multiple of 9.
    EXPECT_NE(fine.Pixels % 9, 0);
}

TEST_F(Drawing, ReportsTheGraphicsDevice) {
    EXPECT_EQ(Device::Facts().Graphics.Name, renderer->DeviceName());
    EXPECT_FALSE(Device::Facts().Graphics.Name.empty());
}

TEST_F(Drawing, SurvivesALostContext) {
    Look({0, 0, -2}, Forward);
    MeshRenderer& shown = Show(Square(), {});
    // The four texels differ, so a texture that came back empty, turned or mirrored would change
    // the picture.
    shown.Look()->Set(Material::TextureId,
                      Ref<Texture>(Paint(2, 2, [](int x, int y) { return Color32(x ? 255 : 0, y ? 255 : 0, 90); })));
    const Picture before = Draw();
    // Makes sure that there is something to see, since two black pictures would be equal as well.
    ASSERT_GT(Find(before, IsLit).Pixels, 1000);
    renderer->ContextLost();
    EXPECT_EQ(Draw().Pixels, before.Pixels);
}

TEST_F(Drawing, ThrowsShadowsAlongTheSun) {
    AddSun({1, -1, 0}); // sunlight from the upper left
    auto ground = Square();
    // The corners go around in the same order as those of the upward triangle in
    // ShowsOnlyTheFrontOfTriangles, so the ground faces up. Its normals must be computed anew,
    // because the square stood upright before.
    ground->SetPositions(std::array{Vec3(-5, 0, -5), Vec3(-5, 0, 5), Vec3(5, 0, 5), Vec3(5, 0, -5)});
    ground->RecalculateNormals();
    MeshRenderer& floor = Show(std::move(ground), Color::White, "Quorbel/LitVertex");
    MeshRenderer& lid = Show(Square(), Color::White, "Quorbel/LitVertex");
    // Light along (1, -1, 0) that passes the lid at (-1, 1, 0) reaches the ground at (0, 0, 0),
    // which is why the shadow is looked for there.
    lid.Object().SetPosition({-1, 1, 0});
    lid.Object().SetRotation(Euler(90, 0, 0));
    // The small z keeps the view off the exact vertical, where a direction alone does not settle
    // which way is up in the picture.
    Camera& camera = Look({0, 10, 0}, {0, -1, 0.001f});
    const auto at = [&](const Picture& picture, Vec3 place) {
        const Vec3 pixel = camera.ToScreen(place);
        return static_cast<int>(picture.At(static_cast<int>(pixel.x), static_cast<int>(pixel.y)).G);
    };
    for (const ShadowKind kind : {ShadowKind::Soft, ShadowKind::Hard}) {
        RenderQuality::Current().Shadows = kind;
        const Picture picture = Draw();
        EXPECT_LT(at(picture, {0, 0, 0}), 60); // the shadow moves one unit to the right for each unit down
        EXPECT_GT(at(picture, {1, 0, 0}), 150);
        EXPECT_GT(at(picture, {0, 0, 1}), 150);
        EXPECT_GT(at(picture, {-1, 1, 0}), 150); // the upper object itself is in the sun
    }
    // From here one condition for the shadow is taken away at a time and put back before the next,
    // so each bright result has a single cause.
    floor.ReceivesShadows = false;
    EXPECT_GT(at(Draw(), {0, 0, 0}), 150);
    floor.ReceivesShadows = true;
    lid.CastsShadows = false;
    EXPECT_GT(at(Draw(), {0, 0, 0}), 150);
    lid.CastsShadows = true;
    RenderQuality::Current().ShadowDistance = 0;
    EXPECT_GT(at(Draw(), {0, 0, 0}), 150);
}

TEST_F(Drawing, FacesBillboardsToTheCamera) {
    struct Swarm : InstanceRenderer {
        // The list is a member, so it is filled before the constructor body runs and lives as long
        // as the renderer that shows it.
        std::vector<Instance> Sparks{{.Position = {-1, 0, 0}, .Size = 0.5f, .Tint = Color32(255, 0, 0)},
                                     {.Position = {1, 0, 0}, .Size = 1.0f, .Tint = Color32(0, 0, 255)}};
        Swarm() { Instances = Sparks; }
    };
    SceneObject::Create("Sparks").Add<Swarm>().SetLook(Make("Quorbel/Unlit"));
    // Seen from above, squares standing upright would be thin lines. They cover an area only if
    // they turn toward the camera.
    Look({0, 4, 0}, {0, -1, 0.001f});
    const Picture picture = Draw();
    const Spot red = Find(picture, IsRed), blue = Find(picture, [](Color32 pixel) { return pixel.B > 150; });
    EXPECT_LT(red.Center.x, 140);
    EXPECT_GT(blue.Center.x, 180);
    // Twice the size on each side makes four times the area; a tenth is allowed for pixels at the
    // edges.
    EXPECT_NEAR(blue.Pixels, 4 * red.Pixels, blue.Pixels * 0.1);
    EXPECT_EQ(renderer->Counters().DrawCalls, 0); // captures do not change the frame's counters
}

TEST_F(Drawing, ShowsSolidThingsThroughJelly) {
    Look({0, 0, -5}, Forward);
    AddSun(Forward);
    auto wall = Square();
    wall->SetColors(std::array{Color(0, 1, 0), Color(0, 1, 0), Color(0, 1, 0), Color(0, 1, 0)});
    SceneObject& behind = Show(std::move(wall), {}, "Quorbel/LitVertex").Object();
    behind.SetPosition({0, 0, 1});
    behind.SetScale(6);
    Material& jelly = *Show(Square(), {}, "Quorbel/NorbleBody").Look();
    // The base color has equal channels and the extra lights are set to 0, so a surplus of green
    // must come from the wall behind.
    jelly.Set(PropertyId("_BaseColor"), Color(0.5f, 0.5f, 0.5f));
    for (const char* light : {"_InnerGlow", "_SpecIntensity", "_GlossSpot"}) jelly.Set(PropertyId(light), 0.0f);
    const Color32 seen = Middle(Draw());
    EXPECT_GT(seen.G, seen.R + 10);
    // Without the copied picture the jelly cannot show the wall, so less green arrives.
    Camera::Main()->CopiesPicture = false;
    EXPECT_LT(Middle(Draw()).G, seen.G);
}

TEST_F(Drawing, AppliesQualitySettingsWhileRunning) {
    // Records whatever is logged during the test. The check at the end fails on a single message,
    // even when the pictures look right.
    const Log::Recorder log;
    Look({0, 0, -2}, {0.02f, 0.03f, 1});
    Show(Square(), {1, 0.5f, 0});
    PostProcessing& effects = SceneObject::Create("Effects").Add<PostProcessing>();
    effects.Bloom = {.Active = true, .Threshold = 0.5f, .Intensity = 1, .Scatter = 0.7f};
    effects.Aberration = {.Active = true, .Intensity = 0.5f};
    RenderQuality& quality = RenderQuality::Current();
    // The type of the list is deduced from its first entry, so that one has to name std::tuple
    // while the others may be plain braces.
    for (const auto& [scale, samples, smooths, half] : {std::tuple(1.0f, 4, false, true),
                                                        {0.5f, 1, false, true},
                                                        {0.75f, 2, false, false},
                                                        {1.0f, 1, true, false},
                                                        {0.75f, 1, true, true}}) {
        quality.Scale = scale;
        quality.Samples = samples;
        quality.SmoothsEdges = smooths;
        quality.HalfFloats = half;
        quality.PostProcessing = false;
        // Without effects, {1, 0.5, 0} must come out as (255, 128, 0) whatever the scale, the
        // samples or the format.
        EXPECT_TRUE(Near(Middle(Draw()), Color32(255, 128, 0), 2)) << scale << " " << samples << " " << half;
        quality.PostProcessing = true;
        const Picture glowing = Draw();
        // The red channel lies above the bloom threshold of 0.5, and the glow lifts green above
        // its plain 128.
        EXPECT_GT(Middle(glowing).G, 135) << "no glow at " << scale << " " << samples << " " << half;
        // The scale changes the size of the drawing inside, not that of the finished picture.
        EXPECT_EQ(glowing.Width, 320);
    }
    EXPECT_EQ(log.All(), "");
}

TEST_F(Drawing, SmoothsEdgesWithOrWithoutMultisampling) {
    Look({0, 0, -2}, Forward);
    SceneObject& square = Show(Square(), Color::White).Object();
    // Tilting the up vector by 0.4 to 1 rolls the square by about 22 degrees, so its edges cross
    // the pixel rows and columns at a slant.
    square.SetRotation(LookRotation(Forward, {0.4f, 1, 0}));
    // Counts the pixels that are neither black nor white. In a white square on black they arise
    // only where an edge is smoothed.
    const auto grays = [this](int samples, bool smooths) {
        RenderQuality::Current().Samples = samples;
        RenderQuality::Current().SmoothsEdges = smooths;
        return Find(Draw(), [](Color32 pixel) { return pixel.G > 20 && pixel.G < 235; }).Pixels;
    };
    EXPECT_EQ(grays(1, false), 0);
    EXPECT_GT(grays(4, false), 200);
    EXPECT_GT(grays(1, true), 200);
    square.SetRotation(LookRotation(Forward));
    EXPECT_LT(grays(1, true), 40) << "only the corners: an edge between pixels stays sharp";
}

TEST_F(Drawing, DarkensTheCornersUnderAVignette) {
    // From this close the square fills the whole picture, so a dark corner is the work of the
    // vignette and not the background.
    Look({0, 0, -0.3f}, Forward);
    Show(Square(), Color::White);
    PostProcessing& effects = SceneObject::Create("Effects").Add<PostProcessing>();
    effects.Vignette = {.Active = true, .Intensity = 0.5f, .Smoothness = 0.6f};
    const Picture picture = Draw();
    EXPECT_GT(Middle(picture).G, 250);
    EXPECT_LT(picture.At(3, 3).G, 150);
    effects.Vignette.Active = false;
    EXPECT_GT(Draw().At(3, 3).G, 250);
}
