// The widgets that are put together from several parts.

#include "game/ui/LocalizedText.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiFloatIcon.h"
#include "game/ui/UiFx.h"
#include "game/ui/UiIcons.h"
#include "game/ui/UiJellyBody.h"
#include "game/ui/UiKit.h"

#include <algorithm>

namespace {
float Rounded(float value) { return static_cast<float>(RoundToInt(value)); }

// Every button can be hit where a fingertip lands.
float HitPadding(float height) { return std::max(6.0f, (UiTheme::MinTouch - height) / 2); }

RectTransform& AddContent(RectTransform& root) {
    RectTransform& content = Ui::CreateRect("Content", root, {});
    Ui::Stretch(content);
    return content;
}
} // namespace

Ui::ArtRect Ui::CreatePill(std::string name, RectTransform& parent, const UiArt::PillStyle& style,
                           const UiPlace& place) {
    RectTransform& root = CreateRect(std::move(name), parent, place);
    Sprite* art = UiArt::Pill(place.Size, place.Size.y / 2, style);
    return {root, CreateFillImage("Art", root, art, Color::White, UiArt::Padding, true)};
}

Ui::ArtRect Ui::CreatePanel(std::string name, RectTransform& parent, const UiArt::PillStyle& style,
                            const UiPlace& place) {
    constexpr float SmallestPlate = 140;
    RectTransform& root = CreateRect(std::move(name), parent, place);
    const bool isPlate = std::min(place.Size.x, place.Size.y) >= SmallestPlate;
    return {root,
            UiKit::AddStatic(root, UiKit::ColorOf(style), place.Size, isPlate ? KitShape::Plate : KitShape::Bean)};
}

Image& Ui::CreateInset(std::string name, RectTransform& parent, bool dark, float cornerRadius, const UiPlace& place) {
    Sprite* art = dark ? UiArt::InsetDark(place.Size.y, cornerRadius) : UiArt::InsetLight(place.Size.y, cornerRadius);
    return CreateImage(std::move(name), parent, art, Color::White, place, true, 1.5f);
}

Ui::Ribbon Ui::CreateRibbon(std::string name, RectTransform& parent, std::string_view titleKey,
                            const UiArt::PillStyle& style, const UiPlace& place, float fontSize) {
    const Vec2 size = UiTheme::Compact * place.Size;
    RectTransform& root =
        CreateRect(std::move(name), parent, {.Anchor = place.Anchor, .Position = place.Position, .Size = size});
    root.Object().Add<UiOverhang>();
    UiKit::AddStatic(root, UiKit::ColorOf(style), size, KitShape::Pill).Object().SetName("Art");
    Label& title =
        CreateLabel("Title", root, {}, UiTheme::ButtonLook(style), UiTheme::Compact * fontSize,
                    {.Position = {0, UiKit::FaceLift(KitShape::Pill, size)}, .Size = {size.x - 0.7f * size.y, size.y}});
    AutoSize(title, 0.55f);
    if (!titleKey.empty()) LocalizedText::Bind(title, titleKey);
    return {root, title};
}

RectTransform& Ui::Face(RectTransform& card, float padding) {
    std::optional<UiKit::Insets> insets;
    for (int index = 0; index < card.Object().ChildCount() && !insets; ++index) {
        const Image* image = card.Object().Child(index).Get<Image>();
        const auto cut = image ? UiKit::TryParse(image->Art()) : std::nullopt;
        if (cut && cut->Shape != KitShape::Badge && cut->Shape != KitShape::Fill)
            insets = UiKit::FaceInsets(cut->Shape, cut->Scale);
    }
    if (!insets) return card;
    SceneObject* known = card.Object().Find("Face");
    RectTransform& face = known ? *known->Get<RectTransform>() : CreateRect("Face", card, {});
    Stretch(face);
    face.SetOffsets({insets->Left + padding, insets->Bottom + padding},
                    {-insets->Right - padding, -insets->Top - padding});
    return face;
}

UiButton& Ui::CreateFreeButton(std::string name, RectTransform& parent, std::string_view label, float fontSize,
                               const UiArt::PillStyle& style, const UiPlace& place, UiIcon icon) {
    const float height = place.Size.y;
    RectTransform& root = CreateRect(std::move(name), parent, place);
    UiJellyBody& body = UiJellyBody::Create(root, style, place.Size);
    RectTransform& content = AddContent(root);
    const float lift = body.FaceLift() + 1;
    const bool hasIcon = icon != UiIcon::None;

    Image* picture = nullptr;
    if (hasIcon) {
        picture = &CreateImage("Icon", content, nullptr, Color::White, {});
        picture->SetKeepsAspect(true);
    }
    const float size = std::max({fontSize, Rounded(UiTheme::ButtonLabelRatio * height), UiTheme::MinLabel});
    Label& text = CreateLabel("Label", content, label, UiTheme::ButtonLook(style), size, {});
    Stretch(text.Rect());
    text.Rect().SetOffsets({0.3f * height, lift}, {-0.3f * height, lift});
    AutoSize(text, 0.58f);

    UiButton& button = UiButton::Attach(root, body, &text, HitPadding(height));
    button.Content = content;
    button.Icon = picture;
    button.ContentLift = lift;
    button.IconSize = 0.44f * height; // a little more than the capitals
    button.CentreContent = hasIcon;
    button.SetStyle(style, height / 2);
    if (hasIcon) button.SetIcon(icon);
    return button;
}

UiButton& Ui::CreateButton(std::string name, RectTransform& parent, std::string_view labelKey,
                           const UiArt::PillStyle& style, UiButtonSize size, float width, const UiPlace& place,
                           UiIcon icon) {
    const float height = UiTheme::ButtonHeight(size);
    UiPlace fitted = place;
    fitted.Size = {std::max(1.6f * height, 0.9f * width), height};
    UiButton& button = CreateFreeButton(std::move(name), parent, {}, UiTheme::ButtonFont(size), style, fitted, icon);
    if (!labelKey.empty()) button.SetLabelKey(labelKey);
    return button;
}

UiButton& Ui::CreateIconButton(std::string name, RectTransform& parent, UiIcon icon, const UiArt::PillStyle& style,
                               float diameter, const UiPlace& place) {
    const float size = Rounded(UiTheme::Compact * diameter);
    UiPlace fitted = place;
    fitted.Size = Vec2(size);
    RectTransform& root = CreateRect(std::move(name), parent, fitted);
    UiJellyBody& body = UiJellyBody::Create(root, style, fitted.Size);
    RectTransform& content = AddContent(root);
    Image& picture = CreateImage("Icon", content, nullptr, Color::White, {});
    picture.SetKeepsAspect(true);

    UiButton& button = UiButton::Attach(root, body, nullptr, HitPadding(size));
    button.Content = content;
    button.Icon = picture;
    button.ContentLift = body.FaceLift();
    button.IconSize = 0.46f * size;
    button.SetStyle(style, size / 2);
    button.SetIcon(icon);
    return button;
}

UiButton& Ui::CreateArtButton(std::string name, RectTransform& parent, std::string_view art,
                              const UiArt::PillStyle& style, float diameter, const UiPlace& place) {
    const float size = Rounded(UiTheme::Compact * diameter);
    UiPlace fitted = place;
    fitted.Size = Vec2(size);
    RectTransform& root = CreateRect(std::move(name), parent, fitted);
    const Vec2 rest{0, 0.04f * size};
    Image& picture =
        CreateImage("Icon", root, UiIconArt::Get(art), Color::White, {.Position = rest, .Size = Vec2(1.08f * size)});
    picture.SetKeepsAspect(true);
    UiFloatIcon& floater = UiFloatIcon::Attach(picture, rest, 2);
    floater.AddShadow({0, -0.44f * size}, {0.72f * size, 0.22f * size}, 0.26f);

    UiButton& button = UiButton::Attach(root, floater, nullptr, HitPadding(size));
    button.Icon = picture;
    button.SetStyle(style, size / 2);
    button.SetIconArt(picture.Art());
    return button;
}

UiButton& Ui::CreateFloatItem(std::string name, RectTransform& parent, std::string_view art, std::string_view labelKey,
                              const UiArt::PillStyle& style, float iconSize, float labelSize, const UiPlace& place,
                              float gap) {
    const float labelHeight = Rounded(1.3f * labelSize);
    UiPlace fitted = place;
    fitted.Size = {Rounded(1.3f * iconSize), Rounded(labelHeight + iconSize + gap)};
    RectTransform& root = CreateRect(std::move(name), parent, fitted);

    Sprite* sprite = UiIconArt::Get(art);
    const float aspect = sprite ? std::max(1.0f, sprite->Area().Width / sprite->Area().Height) : 1.0f;
    const Vec2 rest{0, (fitted.Size.y - iconSize) / 2};
    Image& picture =
        CreateImage("Icon", root, sprite, Color::White, {.Position = rest, .Size = {aspect * iconSize, iconSize}});
    picture.SetKeepsAspect(true);
    UiFloatIcon& floater = UiFloatIcon::Attach(picture, rest, 2.5f);
    floater.AddShadow({0, rest.y - 0.44f * iconSize}, {0.72f * iconSize, 0.2f * iconSize}, 0.26f);

    Label& text = CreateLabel("Label", root, {}, UiTheme::FloatLabelLook(), labelSize,
                              {.Anchor = {0.5f, 0}, .Pivot = {0.5f, 0}, .Size = {fitted.Size.x + 24, labelHeight}});
    AutoSize(text, 0.6f);
    if (!labelKey.empty()) LocalizedText::Bind(text, labelKey);

    UiButton& button = UiButton::Attach(root, floater, &text, 6);
    button.Icon = picture;
    button.SetStyle(style, 0);
    button.SetIconArt(sprite);
    return button;
}
