/*
 * Builds the parts that menu pages share: chips, tiles, price buttons, scroll lists, picture
 * windows and ribbons, along with the styles and gradient sprites they use. The functions measure
 * their contents from the size in the given place, so that size has to be set. A picture window is
 * a mask and a rim, two small sprites stretched to size and made from the same corner radii. The
 * gradients are the one thing kept between calls: they are drawn on first use and stay until
 * ResetStatics.
 */
#include "game/menu/MenuUi.h"

#include "engine/base/Statics.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/ScrollView.h"
#include "game/look/SdfCanvas.h"
#include "game/menu/UiTickers.h"
#include "game/player/PlayerWallet.h"
#include "game/ui/UiButton.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

namespace {
constexpr float WindowRim = 3; // width of the rim around a picture window, in layout units
constexpr Color WindowRimColor{0.06f, 0.05f, 0.24f, 0.85f};

// Owns the gradients, keyed by direction and both end opacities. The keys compare exactly, so
// slightly different opacities make separate sprites.
std::map<std::tuple<bool, float, float>, std::unique_ptr<Sprite>> fades;
const Statics::Entry reset{&MenuUi::ResetStatics};

// The returned pointer stays valid until ResetStatics clears the cache; the caller must not delete
// it.
Sprite* Fade(bool upward, float from, float to) {
    // The gradient changes along one axis, so a few pixels are enough across it.
    constexpr int Long = 128, Short = 4; // size of the gradient's picture, in pixels
    std::unique_ptr<Sprite>& fade = fades[{upward, from, to}];
    if (!fade) {
        SdfCanvas canvas(upward ? Short : Long, upward ? Long : Short);
        canvas.Fill(Shapes::Everywhere(), [=](Vec2 point) {
            const float share = Shapes::SmoothStep(0, 1, (upward ? point.y : point.x) / Long);
            // White, so that the image's tint gives the color. From 0.92 to 0.7, the middle has an
            // opacity of 0.81.
            return Color::White.WithAlpha(from + (to - from) * share);
        });
        fade = canvas.ToSprite(upward ? "MenuVFade" : "MenuHFade");
    }
    return fade.get();
}

// Size of a window's sprite: just large enough for the corners, since the rest is stretched.
Vec2 Corners(float topRadius, float bottomRadius) { return Vec2(2 * std::ceil(std::max(topRadius, bottomRadius)) + 2); }
} // namespace

Sprite* MenuUi::VerticalFade(float bottom, float top) { return Fade(true, bottom, top); }
Sprite* MenuUi::HorizontalFade(float left, float right) { return Fade(false, left, right); }
void MenuUi::ResetStatics() { fades.clear(); }

// Starts from the common card style and replaces its colors. The faces keep the card's own
// opacity, and so does everything not set here, such as the border's width.
UiArt::PillStyle MenuUi::CardOf(const UiArt::PillStyle& color) {
    UiArt::PillStyle card = UiArt::CardStyle;
    card.Top = Lerp(color.Top, color.Bottom, 0.25f).WithAlpha(card.Top.A);
    card.Bottom = color.Bottom.WithAlpha(card.Bottom.A);
    card.Rim = Lerp(color.Top, Color::White, 0.4f);
    card.Shadow = (color.Border * Color(0.4f, 0.4f, 0.4f)).WithAlpha(0.5f);
    return card;
}

// A card with finer edges and a smaller shadow.
UiArt::PillStyle MenuUi::TileOf(const UiArt::PillStyle& color) {
    UiArt::PillStyle tile = CardOf(color);
    tile.BorderWidth = tile.RimWidth = 2.5f;
    tile.ShadowOffset = 4;
    tile.ShadowBlur = 8;
    return tile;
}

// Measures follow the height. At height 50, the icon is 26 wide and centered at x = 30, and the
// text starts at 53; without an icon it starts at 18.
MenuUi::ChipParts MenuUi::Chip(std::string name, RectTransform& parent, const UiChip& chip, const UiPlace& place) {
    RectTransform& root = Ui::CreatePill(std::move(name), parent, chip.Style, place).Root;
    const float height = place.Size.y;
    // The shape decides how far the face is lifted, and icon and text must be raised by the same
    // amount to look centered.
    const KitShape shape = UiKit::ColorOf(chip.Style) == "Ink" ? KitShape::Field : KitShape::Pill;
    const float lift = UiKit::FaceLift(shape, place.Size) + 1;
    const bool isLight = chip.Style.IsLight();

    Image* picture = nullptr;
    float textStart = 0.36f * height;
    if (chip.Icon != UiIcon::None) {
        const float room = 0.72f * height; // the icon's width with its margins
        picture = &Ui::CreateIcon(
            "Icon", root, chip.Icon,
            {.Anchor = Ui::Left, .Position = {0.24f * height + room / 2, lift}, .Size = Vec2(0.52f * height)},
            isLight && !UiIcons::IsColored(chip.Icon) ? UiTheme::PurpleDark : Color::White);
        textStart = 0.26f * height + room + 4;
    }
    Label& text = Ui::CreateFillLabel(
        "Text", root, {},
        {.Look = isLight ? UiTheme::HeadingOnLight() : UiTheme::PillLook(), .Size = chip.FontSize, .Least = 0.6f});
    text.Rect().SetOffsets({textStart, lift}, {-0.36f * height, lift});
    // Without a key the text stays empty for the caller to fill, as MatchmakingPanel does with its
    // counter.
    if (!chip.Key.empty()) LocalizedText::Bind(text, chip.Key);
    return {root, text, picture};
}

TextPlace MenuUi::NameAlignment() {
    // There may be no current language; the text then aligns as for left-to-right ones.
    const LanguageInfo* language = Loc::Current();
    return {TextAlign::Center, language && language->RightToLeft ? TextAnchor::Geometry : TextAnchor::Capline};
}

RectTransform& MenuUi::Panel(std::string name, RectTransform& parent, const UiArt::PillStyle& style,
                             const UiPlace& place) {
    return Ui::CreatePanel(std::move(name), parent, style, place).Root;
}

UiButton& MenuUi::Tile(std::string name, RectTransform& parent, const UiTile& tile, const UiPlace& place) {
    const auto [width, height] = std::pair(place.Size.x, place.Size.y);
    UiButton& button = Ui::CreateButton(std::move(name), parent, {tile.Key, tile.Style}, place);
    const float lift = button.Jelly->FaceLift();
    RectTransform& text = button.Label->Rect();
    UiPlace picture;
    // At 300 x 100, the picture is 90 wide and centered at x = 60, so it ends at 105, just where
    // the name starts.
    if (width > 2 * height) { // wide tile: the picture is left of the name
        const float size = RoundToWhole(0.9f * height);
        picture = {.Anchor = Ui::Left, .Position = {0.6f * height, lift + 2}, .Size = Vec2(size)};
        Ui::SetFontSize(*button.Label, RoundToWhole(0.4f * height), 0.6f);
        text.SetOffsets({1.05f * height, lift}, {-0.3f * height, lift});
    } else { // high tile: the picture is above the name and sticks out at the top
        const float band = RoundToWhole(std::min(0.38f * height, 38.0f)), foot = button.Jelly->LipUnits() + 3;
        // The picture has 60 percent of its height inside the tile, hence the division by 0.6:
        // that part must fit above the name's band and the foot. It is also limited by the tile's
        // width and by 1.1 times its height.
        const float size = RoundToWhole(std::min({1.1f * height, width, (height - band - foot) / 0.6f}));
        // Raises the picture by the 40 percent that stick out.
        picture = Ui::At(Ui::Top, {0, 0.4f * size}, Vec2(size));
        Ui::SetFontSize(*button.Label, RoundToWhole(std::min(0.32f * height, 32.0f)), 0.6f);
        text.SetAnchors(Ui::BottomLeft, Ui::BottomRight);
        text.SetPivot(Ui::Bottom);
        text.SetOffsets({6, foot}, {-6, foot + band});
    }
    Image& art = Ui::CreateImage("Icon", *button.Content, nullptr, Color::White, picture);
    art.SetKeepsAspect(true);
    button.Icon = art;
    // The picture named by Art wins; Icon is used when Art is empty.
    button.SetIconArt(tile.Art.empty() ? UiIcons::Get(tile.Icon) : UiIconArt::Get(tile.Art));
    return button;
}

UiButton& MenuUi::PriceButton(std::string name, RectTransform& parent, Price price, const UiArt::PillStyle& style,
                              const UiPlace& place) {
    UiButton& button = Ui::CreateButton(std::move(name), parent, {{}, style, price.Icon()}, place);
    SetPrice(button, price);
    return button;
}

// Both branches set icon and label, so a button can change between free and paid at any time.
void MenuUi::SetPrice(UiButton& button, Price price) {
    if (price.IsFree()) {
        button.SetIcon(UiIcon::Check);
        button.SetLabelKey("shop.free");
    } else {
        button.SetIcon(price.Icon());
        // Captures a copy of the price, since the text may be built again after this call.
        LocalizedText::Bind(*button.Label, [price] { return PlayerWallet::Format(price.Amount); });
    }
}

MenuUi::ScrollParts MenuUi::ScrollList(std::string name, RectTransform& parent, const UiPlace& place) {
    constexpr float SoftEdge = 18; // height of the soft edges at which rows fade out, in layout units
    RectTransform& root = Ui::CreateRect(std::move(name), parent, place);
    Ui::CatchPointers(root, 0);
    RectTransform& viewport = Ui::CreateRect("Viewport", root, {});
    Ui::Stretch(viewport);
    viewport.Object().Add<ClipArea>().SetSoftness({0, SoftEdge});
    // Starts with no height at the top edge; the rows have yet to give it one.
    RectTransform& content = Ui::CreateRect("Content", viewport, Ui::At(Ui::Top, {0, 0}, {place.Size.x, 0}));
    ScrollView& view = root.Object().Add<ScrollView>();
    view.SetParts(content, viewport);
    view.Horizontal = false;
    view.Elasticity = view.Deceleration = 0.12f;
    view.WheelSensitivity = 40;
    return {view, content};
}

// The sprite covers little more than the corners: radii of 20.5 and 10 give 2 * 21 + 2 = 44 units
// a side. It has to be drawn sliced, or the corners would be stretched too.
Sprite* MenuUi::WindowMask(float topRadius, float bottomRadius) {
    return UiArt::SolidRound(Corners(topRadius, bottomRadius), topRadius, bottomRadius);
}
Sprite* MenuUi::WindowFrame(float topRadius, float bottomRadius) {
    return UiArt::RoundRing(Corners(topRadius, bottomRadius), topRadius, bottomRadius, WindowRim);
}

RectTransform& MenuUi::PictureWindow(std::string name, RectTransform& parent, float topRadius, float bottomRadius,
                                     Color floor, const UiPlace& place) {
    // Larger radii would make opposite corners overlap. A window of 120 x 80 allows at most 40.
    const float largest = std::min(place.Size.x, place.Size.y) / 2;
    topRadius = std::min(topRadius, largest);
    bottomRadius = std::min(bottomRadius, largest);
    RectTransform& root = Ui::CreateRect(std::move(name), parent, place);
    Image& mask = Ui::CreateImage("Mask", root, WindowMask(topRadius, bottomRadius), floor, {.Size = place.Size});
    mask.SetSliced(true, UiArt::MaskDensity);
    mask.Object().Add<PictureMask>();
    // The rim lies around the picture, not on it: 3 units on each side, so 126 x 86 for a window
    // of 120 x 80.
    Ui::CreateImage("Rim", root, WindowFrame(topRadius, bottomRadius), WindowRimColor,
                    {.Size = place.Size + 2 * WindowRim})
        .SetSliced(true, UiArt::MaskDensity);
    // Returns the mask instead of the root, so that what the caller adds is clipped to the window.
    return mask.Rect();
}

// Makes room for the rim that PictureWindow adds outside its size. An area of 100 x 60 with radius
// 20 becomes 94 x 54 with radius 17, moved in by 3; tiny areas stop at 1 unit.
UiKit::FaceWindow MenuUi::InsetForRim(UiKit::FaceWindow window) {
    window.Area = {window.Area.X + WindowRim, window.Area.Y + WindowRim,
                   std::max(1.0f, window.Area.Width - 2 * WindowRim),
                   std::max(1.0f, window.Area.Height - 2 * WindowRim)};
    window.CornerRadius = std::max(0.0f, window.CornerRadius - WindowRim);
    return window;
}

void MenuUi::CornerRibbon(RectTransform& card, std::string_view key, const UiArt::PillStyle& style) {
    constexpr Vec2 Size{300, 46};
    // Clips the ribbon to the card's face, so that it seems to come out from under the rim.
    const UiKit::FaceWindow face = UiKit::Window(KitShape::Plate, card.Size());
    Image& clip = Ui::CreateImage("RibbonClip", card, WindowMask(face.CornerRadius, face.CornerRadius), Color::White,
                                  {.Position = face.Area.Center(), .Size = face.Area.Size()});
    clip.SetSliced(true, UiArt::MaskDensity);
    // The mask's shape clips the ribbon, but its own white picture must not cover the card.
    clip.Object().Add<PictureMask>().SetShowsPicture(false);
    // The ribbon's center is 54 units in from the top and right edges. Turned by 45 degrees, it
    // crosses the corner, and its ends reach beyond the clip.
    const auto [ribbon, art] =
        Ui::CreatePill("Ribbon", clip.Rect(), style, {.Anchor = Ui::TopRight, .Position = {-54, -54}, .Size = Size});
    art.SetSprite(UiArt::Pill(Size, 6, style));
    ribbon.SetRotation(-45);
    Label& text =
        Ui::CreateFillLabel("Text", ribbon, {}, {.Look = UiTheme::ButtonLook(style), .Size = 24, .Least = 0.6f});
    // Leaves 160 of the 300 units for the text, about the length that shows across the corner.
    text.Rect().SetOffsets({70, 2}, {-70, 2});
    LocalizedText::Bind(text, key);
}

// Binds the text to a function and adds the component that refreshes it. Calling this again on the
// same label replaces the function without adding a second refresher, which MatchmakingPanel
// relies on when it switches its title.
Label& MenuUi::LiveText(Label& label, std::function<std::string()> build) {
    LocalizedText::Bind(label, std::move(build));
    label.Object().GetOrAdd<LiveTextRefresher>();
    return label;
}
