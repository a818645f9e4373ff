#include "game/ui/Ui.h"

#include "game/ui/LocalizedText.h"
#include "game/ui/UiIcons.h"

#include <algorithm>

RectTransform& Ui::CreateRect(std::string name, RectTransform& parent, const UiPlace& place) {
    RectTransform& rect = RectTransform::Create(std::move(name), parent);
    rect.SetAnchor(place.Anchor);
    rect.SetPivot(place.Pivot);
    rect.SetPosition(place.Position);
    rect.SetSizeDelta(place.Size);
    return rect;
}

void Ui::Stretch(RectTransform& rect, float outset) {
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetPivot(Vec2(0.5f));
    rect.SetOffsets(Vec2(-outset), Vec2(outset));
}

Image& Ui::CreateImage(std::string name, RectTransform& parent, Sprite* art, Color tint, const UiPlace& place,
                       bool sliced, float density) {
    Image& image = CreateRect(std::move(name), parent, place).Object().Add<Image>();
    image.SetSprite(art);
    image.SetTint(tint);
    if (sliced) image.SetSliced(true, density);
    return image;
}

Image& Ui::CreateFillImage(std::string name, RectTransform& parent, Sprite* art, Color tint, float outset,
                           bool sliced) {
    Image& image = CreateImage(std::move(name), parent, art, tint, {}, sliced, 1.5f);
    Stretch(image.Rect(), outset);
    return image;
}

namespace {
Ui::IconInk ShowSized(Image& image, Sprite* art, float inkSize) {
    constexpr float Widest = 1.2f; // of the height that is asked for
    image.SetSprite(art);
    if (!art) return {};
    const Rect ink = UiIcons::InkOf(*art);
    const float size = inkSize / std::max(ink.Width / Widest, ink.Height);
    image.Rect().SetSizeDelta(Vec2(size));
    return {ink.Width * size, (ink.Center() - 0.5f) * size};
}
} // namespace

Ui::IconInk Ui::ShowIcon(Image& image, UiIcon icon, float inkSize) {
    Sprite* picture = UiIcons::Get(icon);
    return UiIcons::IsColored(icon) ? ShowArt(image, picture, inkSize) : ShowSized(image, picture, inkSize);
}

Ui::IconInk Ui::ShowArt(Image& image, Sprite* art, float inkSize) { return ShowSized(image, art, 1.25f * inkSize); }

void Ui::CatchPointers(RectTransform& rect, float padding) {
    rect.Object().GetOrAdd<HitArea>().SetPointerPadding(Vec4(padding));
}

Image& Ui::CreatePlain(std::string name, RectTransform& parent, Color color, const UiPlace& place) {
    Image& image = CreateRect(std::move(name), parent, place).Object().Add<Image>();
    image.SetTint(color);
    return image;
}

Label& Ui::CreateLabel(std::string name, RectTransform& parent, std::string_view text, const TextLook& look,
                       float fontSize, const UiPlace& place, TextPlace lies) {
    Label& label = CreateRect(std::move(name), parent, place).Object().Add<Label>();
    TextStyle style{.Size = fontSize, .MaxSize = fontSize, .Align = lies.Align, .Anchor = lies.Anchor};
    LocalizedText::Speak(style);
    label.SetStyle(style);
    UiFonts::Apply(label, look);
    label.SetText(text);
    return label;
}

Label& Ui::CreateFillLabel(std::string name, RectTransform& parent, std::string_view text, const TextLook& look,
                           float fontSize, TextPlace lies) {
    Label& label = CreateLabel(std::move(name), parent, text, look, fontSize, {}, lies);
    Stretch(label.Rect());
    return label;
}

Label& Ui::CreateLocLabel(std::string name, RectTransform& parent, std::string_view key, const TextLook& look,
                          float fontSize, const UiPlace& place, TextPlace lies) {
    Label& label = CreateLabel(std::move(name), parent, {}, look, fontSize, place, lies);
    LocalizedText::Bind(label, key);
    return label;
}

namespace {
constexpr float SmallestAutoSize = 8; // layout units
float LeastSize(float size, float minFraction) { return std::max(SmallestAutoSize, size * minFraction); }
} // namespace

void Ui::AutoSize(Label& label, float minFraction) {
    label.Restyle([&](TextStyle& style) {
        style.AutoSize = true;
        style.MaxSize = style.Size;
        style.MinSize = LeastSize(style.Size, minFraction);
    });
}

void Ui::SetFontSize(Label& label, float size, float minFraction) {
    label.Restyle([&](TextStyle& style) {
        style.Size = style.MaxSize = size;
        style.MinSize = LeastSize(size, minFraction);
    });
}

void Ui::Wrap(Label& label) {
    label.Restyle([](TextStyle& style) { style.Wrap = true; });
}
