/*
 * Builds and animates the backdrop of the launch screen: turning rays, a pulsing glow, rising
 * discs and twinkling stars, with the version and the player's name in the corners. Build and
 * BuildCorners must both run before Update, which uses both of their groups. Everything starts
 * transparent, and Update fades it in and out. Turning, pulsing and swaying follow from the total
 * time; only the height of the discs carries over from one frame to the next.
 */
#include "game/director/launch/BootDecor.h"

#include "engine/app/Device.h"
#include "engine/base/Random.h"
#include "engine/ui/CanvasGroup.h"
#include "game/look/SdfCanvas.h"
#include "game/ui/Ui.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int DiscCount = 24, DiscSeed = 7;
// Larger than the radius of the biggest disc, which is 60, so a disc is out of sight when it jumps
// back down.
constexpr float Beyond = 80; // units past the edge before a disc comes back from below

// A soft light that fades out without a visible edge, even when drawn large.
std::unique_ptr<Sprite> PaintLight() {
    // The curve is flat at the centre and at the rim, which hides the edge. Halfway out, 24 units
    // from the centre, alpha is 0.5; at 36 units it is about 0.16. The corners of the square lie
    // outside the circle and stay clear.
    SdfCanvas canvas(96, 96);
    canvas.Fill(Shapes::Everywhere(), [](Vec2 point) {
        const float near = Clamp01(1 - glm::length(point - 48.0f) / 48);
        return Color(1, 1, 1, near * near * (3 - 2 * near));
    });
    return canvas.ToSprite("Light");
}

CanvasGroup& AddGroup(RectTransform& layer) {
    CanvasGroup& group = layer.Object().Add<CanvasGroup>();
    group.SetCatchesPointers(false);
    group.SetAlpha(0);
    return group;
}
} // namespace

// The sprite is painted once and owned here. The glow only gets a pointer to it.
BootDecor::BootDecor() : light(PaintLight()) {}
BootDecor::~BootDecor() = default;

void BootDecor::Build(RectTransform& screen) {
    root = screen;
    RectTransform& layer = Ui::CreateRect("Decor", screen, {});
    Ui::Stretch(layer);
    group = AddGroup(layer);
    rays =
        Ui::CreateImage("Rays", layer, UiArt::Rays(), {1, 0.92f, 1, 0.13f}, {.Position = {0, 150}, .Size = Vec2(1300)})
            .Rect();
    glow = Ui::CreateImage("LogoGlow", layer, light.get(), {0.95f, 0.72f, 1, 0.42f},
                           {.Position = {0, 160}, .Size = {1260, 720}})
               .Rect();
    AddDiscs(layer);
    AddStars(layer);
}

// A fixed seed places the discs the same way at every launch: they are part of the picture.
void BootDecor::AddDiscs(RectTransform& layer) {
    constexpr Color Palette[] = {{1, 1, 1}, {1, 0.75f, 0.95f}, {0.7f, 0.9f, 1}, {1, 0.92f, 0.7f}};
    // Each disc takes eight values from this generator in a fixed order. Adding, removing or
    // swapping a draw changes that disc and all that follow.
    SeededRandom random(DiscSeed);
    const auto draw = [&random](float from, float to) {
        return Lerp(from, to, static_cast<float>(random.NextDouble()));
    };
    for (int disc = 0; disc < DiscCount; ++disc) {
        // The power favours small discs: a draw of 0.5 gives a size of about 44, not the 67 of an
        // even spread.
        const float size = Lerp(14.0f, 120.0f, std::pow(draw(0, 1), 1.8f));
        const Color color = Palette[random.Next(4)];
        // Large discs are fainter, so that they don't stand out too much.
        const float alpha = (size > 70 ? 0.7f : 1) * draw(0.05f, 0.17f);
        const float x = draw(-980, 980), y = draw(-560, 560);
        const Image& image = Ui::CreateImage("Bokeh", layer, BootArt::SoftDisc(), color.WithAlpha(alpha),
                                             {.Position = {x, y}, .Size = Vec2(size)});
        // Small discs rise faster, at 14 to 64 units a second against 10 to 46 for the others. The
        // phase covers more than a full turn of the sine, so the discs sway out of step.
        const float speed = (size < 40 ? 1.4f : 1) * draw(10, 46), sway = draw(6, 26), phase = draw(0, 10);
        // Keeps the starting x as the middle of the sway. Update adds the sway to it anew each
        // time, so discs don't drift sideways.
        floaters.push_back({image.Rect(), speed, sway, phase, x});
    }
}

void BootDecor::AddStars(RectTransform& layer) {
    constexpr Vec2 Places[] = {{-470, 300}, {480, 255}, {-400, 110}, {420, 90}, {60, 395}, {-150, 380}};
    for (int star = 0; star < static_cast<int>(std::size(Places)); ++star) {
        const auto number = static_cast<float>(star);
        RectTransform& rect =
            Ui::CreateImage("Twinkle", layer, BootArt::Sparkle(), {1, 0.97f, 0.85f, 0.95f},
                            {.Position = Places[star], .Size = Vec2(40 + 18 * static_cast<float>(star % 3))})
                .Rect();
        // Hidden until Update scales it up. Sizes repeat as 40, 58 and 76.
        rect.SetScale(0);
        // Speed and phase differ from star to star, so they don't twinkle together: the first gets
        // 1.6 and 0, the last 3.45 and 8.5.
        twinkles.push_back({rect, 1.6f + 0.37f * number, 1.7f * number});
    }
}

void BootDecor::BuildCorners(RectTransform& safeArea, std::string_view playerName) {
    RectTransform& layer = Ui::CreateRect("Corners", safeArea, {});
    Ui::Stretch(layer);
    corners = AddGroup(layer);
    Label& version = Ui::CreateLabel("Version", layer, {}, {UiTheme::BodyOnDark(), 19, Ui::RightOnCapitals},
                                     Ui::At(Ui::BottomRight, {-24, 16}, {360, 34}));
    version.SetTint(Color::White.WithAlpha(0.6f));
    LocalizedText::Bind(version, "settings.version", {Device::Facts().Version});
    // Without a name there is no tag. The corners group already exists at this point, so Update
    // works either way.
    if (playerName.empty()) return;

    constexpr float Height = 52, TextStart = 58, WidestName = 420, End = 24;
    const TextLook look = UiTheme::PillLook();
    RectTransform& tag = Ui::CreateRect("PlayerTag", layer, Ui::At(Ui::BottomLeft, {24, 18}, {300, Height}));
    Label& name = Ui::CreateLabel("Name", tag, playerName, {look, 27, Ui::LeftOnCapitals, 0.6f},
                                  {Ui::Left, Ui::Left, {TextStart, 3}, {WidestName, Height}});
    // The tag fits its text up to a limit: a name 200 units wide gives a tag of 282, while one of
    // 500 is held to 420 and gives 502.
    const float width = std::min(name.PreferredSize().x, WidestName);
    name.Rect().SetSizeDelta({width + 4, Height});
    tag.SetSizeDelta({TextStart + width + End, Height});
    // The pill needs the measured width, so it is created after the name and then moved behind it.
    Ui::CreatePill("Pill", tag, UiArt::Glass, {.Size = tag.SizeDelta()}).Root.Object().MoveToBack();
    const Image& disc =
        Ui::CreateDisc("IconBg", tag, UiArt::Purple, {.Anchor = Ui::Left, .Position = {28, 2}, .Size = Vec2(40)});
    Ui::CreateIcon("Icon", disc.Rect(), UiIcon::User, {.Position = {0, 2}, .Size = Vec2(22)});
}

void BootDecor::Update(const BootMoment& moment) {
    // Fades out over the first 0.3 of the reveal. This is multiplied with the fade-in, which takes
    // half a second, so a reveal that starts early doesn't make the picture jump.
    const float gone = moment.Stage == BootStage::Revealing ? Clamp01(moment.StageTime / 0.3f) : 0;
    const float alpha = (1 - gone) * Clamp01(2 * moment.Time);
    group->SetAlpha(alpha);
    corners->SetAlpha(alpha);
    rays->SetRotation(-5 * moment.Time);
    glow->SetScale(1 + 0.04f * std::sin(1.3f * moment.Time));

    // Measured on every call, so the discs follow a change of the screen's size. A height of 1080
    // gives an edge of 620.
    const float edge = root->Size().y / 2 + Beyond;
    for (const Floater& floater : floaters) {
        float y = floater.Disc->Position().y + floater.Speed * moment.Step;
        if (y > edge) y = -edge;
        floater.Disc->SetPosition({floater.Home + floater.Sway * std::sin(0.6f * moment.Time + floater.Phase), y});
    }
    // Stars stay hidden until 1.9 seconds and reach full size at 2.3.
    const float shown = Clamp01((moment.Time - 1.9f) / 0.4f);
    for (const Twinkle& twinkle : twinkles) {
        // The negative half of the sine counts as 0, so a star is dark for half of its cycle.
        // Squaring below narrows the flash: a pulse of 0.5 shows the star at a quarter of its
        // size.
        const float pulse = std::max(std::sin(moment.Time * twinkle.Speed + twinkle.Phase), 0.0f);
        twinkle.Star->SetScale(shown * pulse * pulse);
        twinkle.Star->SetRotation(40 * moment.Time + 30 * twinkle.Phase);
    }
}
