/*
 * Creates the basic widgets: rectangles, images, icons and labels. Each creator goes through
 * CreateRect, which applies a UiPlace, and then sets up its component; the fill variants start
 * from an empty place and stretch afterwards. Icons are sized and centred by their visible pixels
 * in ShowSized. Localized labels leave their text to LocalizedText.
 */
#include "game/ui/Ui.h"

#include "game/ui/art/UiIcons.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>

RectTransform& Ui::CreateRect(std::string name, RectTransform& parent, const UiPlace& place) {
    RectTransform& rect = RectTransform::Create(std::move(name), parent);
    rect.SetAnchor(place.Anchor);
    rect.SetPivot(place.Pivot);
    rect.SetPosition(place.Position);
    rect.SetSizeDelta(place.Size);
    return rect;
}

// The anchors sit on the parent's corners, so the offsets alone set the size: with an outset of 5,
// a parent 100 wide gives a rectangle 110 wide.
void Ui::Stretch(RectTransform& rect, float outset) {
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetPivot(Vec2(0.5f));
    rect.SetOffsets(Vec2(-outset), Vec2(outset));
}

Image& Ui::CreateImage(std::string name, RectTransform& parent, Sprite* art, Color tint, const UiPlace& place) {
    Image& image = CreateRect(std::move(name), parent, place).Object().Add<Image>();
    image.SetSprite(art);
    image.SetTint(tint);
    return image;
}

Image& Ui::CreateFillImage(std::string name, RectTransform& parent, Sprite* art, Color tint, float outset) {
    Image& image = CreateImage(std::move(name), parent, art, tint, {});
    Stretch(image.Rect(), outset);
    return image;
}

// Does not go through CreateImage, whose null sprite would draw nothing instead of a flat colour.
Image& Ui::CreatePlain(std::string name, RectTransform& parent, Color color, const UiPlace& place) {
    Image& image = CreateRect(std::move(name), parent, place).Object().Add<Image>();
    image.SetTint(color);
    return image;
}

Image& Ui::CreateIcon(std::string name, RectTransform& parent, UiIcon icon, const UiPlace& place, Color tint) {
    // The image pivots on its centre whatever the place's pivot, so that centre is worked out
    // first: position 10, pivot 0 and size 40 put it at 30. Subtracting the ink's centre later
    // lays the visible part there.
    const Vec2 middle = place.Position + (Center - place.Pivot) * place.Size;
    Image& image = CreateImage(std::move(name), parent, nullptr, tint, {.Anchor = place.Anchor});
    const IconInk ink = ShowIcon(image, icon, place.Size.y);
    image.Rect().SetPosition(middle - ink.Center);
    return image;
}

namespace {
// Does not move the image: a caller who swaps icons has to shift it by the returned centre, as
// CreateIcon does. Null art clears the sprite, keeps the old size and returns zeros.
Ui::IconInk ShowSized(Image& image, Sprite* art, float height) {
    constexpr float Widest = 1.2f; // widest visible part of an icon, as a multiple of the requested height
    image.SetSprite(art);
    if (!art) return {};
    const Rect ink = UiIcons::InkOf(*art);
    // Ink of 0.8 by 0.8 at height 40 gives size 50, with 40 visible. Ink 0.9 wide and 0.5 high is
    // limited by its width: 40 / 0.75 = 53.3, which shows 48 across.
    const float size = height / std::max(ink.Width / Widest, ink.Height);
    image.Rect().SetSizeDelta(Vec2(size));
    return {ink.Width * size, (ink.Center() - 0.5f) * size};
}
} // namespace

Ui::IconInk Ui::ShowIcon(Image& image, UiIcon icon, float height) {
    Sprite* picture = UiIcons::Get(icon);
    return UiIcons::IsColored(icon) ? ShowArt(image, picture, height) : ShowSized(image, picture, height);
}

Ui::IconInk Ui::ShowArt(Image& image, Sprite* art, float height) { return ShowSized(image, art, 1.25f * height); }

void Ui::CatchPointers(RectTransform& rect, float padding) {
    rect.Object().GetOrAdd<HitArea>().SetPointerPadding(Vec4(padding));
}

namespace {
constexpr float SmallestAutoSize = 8; // smallest font size to which a text shrinks, in layout units
// Size 32 with 0.6 may shrink to 19.2, but size 10 stops at 8, not at 6.
float LeastSize(float size, float least) { return std::max(SmallestAutoSize, size * least); }
} // namespace

void Ui::AutoSize(Label& label, float least) {
    label.Restyle([&](TextStyle& style) {
        style.AutoSize = true;
        style.MaxSize = style.Size;
        style.MinSize = LeastSize(style.Size, least);
    });
}

// Does not switch AutoSize on, so the minimum counts only for a label that already shrinks.
void Ui::SetFontSize(Label& label, float size, float least) {
    label.Restyle([&](TextStyle& style) {
        style.Size = style.MaxSize = size;
        style.MinSize = LeastSize(size, least);
    });
}

void Ui::Wrap(Label& label) {
    label.Restyle([](TextStyle& style) { style.Wrap = true; });
}

Label& Ui::CreateLabel(std::string name, RectTransform& parent, std::string_view text, const UiText& letters,
                       const UiPlace& place) {
    Label& label = CreateRect(std::move(name), parent, place).Object().Add<Label>();
    TextStyle style{.Size = letters.Size,
                    .AutoSize = letters.Least < 1,
                    .MinSize = LeastSize(letters.Size, letters.Least),
                    .MaxSize = letters.Size,
                    .Align = letters.Lies.Align,
                    .Anchor = letters.Lies.Anchor,
                    .Wrap = letters.Wraps};
    LocalizedText::ApplyLanguage(style);
    label.SetStyle(style);
    UiFonts::Apply(label, letters.Look);
    label.SetText(text);
    return label;
}

Label& Ui::CreateFillLabel(std::string name, RectTransform& parent, std::string_view text, const UiText& letters) {
    Label& label = CreateLabel(std::move(name), parent, text, letters, {});
    Stretch(label.Rect());
    return label;
}

Label& Ui::CreateLocLabel(std::string name, RectTransform& parent, std::string_view key, const UiText& letters,
                          const UiPlace& place) {
    Label& label = CreateLabel(std::move(name), parent, {}, letters, place);
    LocalizedText::Bind(label, key);
    return label;
}
