// Builders for widgets that consist of several parts.

#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFloatIcon.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>

namespace {
// Padding of the touch area, which makes every button at least as large as a touch target.
float HitPadding(float height) { return std::max(6.0f, (UiTheme::MinTouch - height) / 2); }

// The content fills the root, so icon and label can move with the body while the root and its
// touch area stay in place.
RectTransform& AddContent(RectTransform& root) {
    RectTransform& content = Ui::CreateRect("Content", root, {});
    Ui::Stretch(content);
    return content;
}
} // namespace

// The art is drawn for place.Size, with half the height as corner radius, so the place needs a
// real size even if its anchors stretch.
Ui::ArtRect Ui::CreatePill(std::string name, RectTransform& parent, const UiArt::PillStyle& style,
                           const UiPlace& place) {
    RectTransform& root = CreateRect(std::move(name), parent, place);
    Image& art = CreateImage("Art", root, UiArt::Pill(place.Size, place.Size.y / 2, style), Color::White, {});
    UiKit::Fit(art);
    return {root, art};
}

Ui::ArtRect Ui::CreatePanel(std::string name, RectTransform& parent, const UiArt::PillStyle& style,
                            const UiPlace& place) {
    constexpr float SmallestPlate = 140;
    RectTransform& root = CreateRect(std::move(name), parent, place);
    // The shorter side decides: 300 by 120 becomes a Bean, 300 by 140 a Plate.
    const bool isPlate = std::min(place.Size.x, place.Size.y) >= SmallestPlate;
    return {root,
            UiKit::AddStatic(root, UiKit::ColorOf(style), place.Size, isPlate ? KitShape::Plate : KitShape::Bean)};
}

Image& Ui::CreateDisc(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place) {
    UiPlace padded = place;
    padded.Size += 2 * UiArt::Padding;
    // The image grows by the padding on each side, which would move the visible circle unless the
    // pivot is central. With pivot 0 the position shifts by -Padding, with 0.5 by nothing and with
    // 1 by +Padding, so the circle stays where the place asks.
    padded.Position += (2.0f * place.Pivot - 1.0f) * UiArt::Padding;
    Image& disc = CreateImage(std::move(name), parent, UiArt::Circle(place.Size.y, style), Color::White, padded);
    disc.SetSliced(true, UiKit::Density);
    return disc;
}

Image& Ui::CreateInset(std::string name, RectTransform& parent, bool dark, float cornerRadius, const UiPlace& place) {
    Sprite* art = dark ? UiArt::InsetDark(place.Size.y, cornerRadius) : UiArt::InsetLight(place.Size.y, cornerRadius);
    Image& well = CreateImage(std::move(name), parent, art, Color::White, place);
    well.SetSliced(true, UiKit::Density);
    return well;
}

// Scales size and font by UiTheme::Compact but leaves the position as given. Only anchor, position
// and size are taken from the place; its pivot is not passed on. With an empty titleKey the label
// stays blank for the caller to fill.
Ui::Ribbon Ui::CreateRibbon(std::string name, RectTransform& parent, std::string_view titleKey,
                            const UiArt::PillStyle& style, const UiPlace& place, float fontSize) {
    const Vec2 size = UiTheme::Compact * place.Size;
    RectTransform& root =
        CreateRect(std::move(name), parent, {.Anchor = place.Anchor, .Position = place.Position, .Size = size});
    root.Object().Add<UiOverhang>();
    UiKit::AddStatic(root, UiKit::ColorOf(style), size, KitShape::Pill).Object().SetName("Art");
    // The title gives up 0.7 of the height in width to stay off the round ends: a ribbon of 400 by
    // 80 leaves 344. FaceLift centres it on the face rather than on the whole shape.
    Label& title = CreateLabel(
        "Title", root, {}, {.Look = UiTheme::ButtonLook(style), .Size = UiTheme::Compact * fontSize, .Least = 0.55f},
        {.Position = {0, UiKit::FaceLift(KitShape::Pill, size)}, .Size = {size.x - 0.7f * size.y, size.y}});
    if (!titleKey.empty()) LocalizedText::Bind(title, titleKey);
    return {root, title};
}

// Returns a rectangle covering the front face of a card, for placing content. It can be called
// again: an existing "Face" is reused and gets the new padding.
RectTransform& Ui::Face(RectTransform& card, float padding) {
    std::optional<UiKit::Insets> insets;
    // The first direct child whose sprite is a kit shape decides. Badge and Fill shapes are
    // skipped, because they lie on a card and do not form its body.
    for (int index = 0; index < card.Object().ChildCount() && !insets; ++index) {
        const Image* image = card.Object().Child(index).Get<Image>();
        const auto cut = image ? UiKit::TryParse(image->Art()) : std::nullopt;
        if (cut && cut->Shape != KitShape::Badge && cut->Shape != KitShape::Fill)
            insets = UiKit::FaceInsets(cut->Shape, cut->Scale);
    }
    // Without a kit shape the card itself is returned and the padding has no effect.
    if (!insets) return card;
    SceneObject* known = card.Object().Find("Face");
    RectTransform& face = known ? *known->Get<RectTransform>() : CreateRect("Face", card, {});
    Stretch(face);
    // Offsets point right and up, so the left and bottom insets are positive and the right and top
    // ones negative. An inset of 10 with a padding of 8 gives 18 and -18.
    face.SetOffsets({insets->Left + padding, insets->Bottom + padding},
                    {-insets->Right - padding, -insets->Top - padding});
    return face;
}

Vec2 Ui::ButtonArea(UiButtonSize size, float slotWidth) {
    const float height = UiTheme::ButtonHeight(size);
    // The lower limit keeps the button clearly wider than high. A height of 80 in a slot of 300
    // gives 270, but in a slot of 120 it gives 128, so the result can be wider than the slot.
    return {std::max(1.6f * height, 0.9f * slotWidth), height};
}

UiButton& Ui::CreateButton(std::string name, RectTransform& parent, const UiButtonFace& face, const UiPlace& place) {
    const float height = place.Size.y;
    RectTransform& root = CreateRect(std::move(name), parent, place);
    UiJellyBody& body = UiJellyBody::Create(root, face.Style, place.Size);
    RectTransform& content = AddContent(root);
    const float lift = body.FaceLift() + 1;
    const bool hasIcon = face.Icon != UiIcon::None;

    Image* picture = nullptr;
    if (hasIcon) {
        picture = &CreateImage("Icon", content, nullptr, Color::White, {});
        picture->SetKeepsAspect(true);
    }
    // The label never starts below MinLabel or the share of the height, so a small face.FontSize
    // has no effect on a tall button.
    const float size = std::max({face.FontSize, RoundToWhole(UiTheme::ButtonLabelRatio * height), UiTheme::MinLabel});
    Label& text =
        CreateFillLabel("Label", content, {}, {.Look = UiTheme::ButtonLook(face.Style), .Size = size, .Least = 0.58f});
    // Both vertical offsets are the same, so the label moves up by lift and keeps its height.
    text.Rect().SetOffsets({0.3f * height, lift}, {-0.3f * height, lift});

    // The parts and measures below must be set before SetIcon, which reads Icon, IconSize,
    // CentreContent and ContentLift to place the picture.
    UiButton& button = UiButton::Attach(root, body, &text, HitPadding(height));
    button.Content = content;
    button.Icon = picture;
    button.ContentLift = lift;
    button.IconSize = 0.44f * height; // the icon is slightly taller than the label's capital letters
    // With an icon, Update places icon and label as a group; without one, the label keeps the
    // offsets set above.
    button.CentreContent = hasIcon;
    button.SetStyle(face.Style, height / 2);
    if (hasIcon) button.SetIcon(face.Icon);
    if (!face.Key.empty()) button.SetLabelKey(face.Key);
    return button;
}

// The diameter alone sets the size; place.Size is replaced by a square. There is no label, so
// CentreContent stays false and SetIcon centres the picture on the face.
UiButton& Ui::CreateIconButton(std::string name, RectTransform& parent, UiIcon icon, const UiArt::PillStyle& style,
                               float diameter, const UiPlace& place) {
    const float size = RoundToWhole(UiTheme::Compact * diameter);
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

UiButton& Ui::CreateArtButton(std::string name, RectTransform& parent, std::string_view art, float diameter,
                              const UiPlace& place) {
    const float size = RoundToWhole(UiTheme::Compact * diameter);
    UiPlace fitted = place;
    fitted.Size = Vec2(size);
    RectTransform& root = CreateRect(std::move(name), parent, fitted);
    // The picture rests slightly above the middle, which leaves space for the shadow below it. The
    // floater gets the same rest position, so both must agree.
    const Vec2 rest{0, 0.04f * size};
    Image& picture =
        CreateImage("Icon", root, UiIconArt::Get(art), Color::White, {.Position = rest, .Size = Vec2(1.08f * size)});
    picture.SetKeepsAspect(true);
    UiFloatIcon& floater = UiFloatIcon::Attach(picture, rest, 2);
    floater.AddShadow({0, -0.44f * size}, {0.72f * size, 0.22f * size}, 0.26f);

    UiButton& button = UiButton::Attach(root, floater, nullptr, HitPadding(size));
    button.Icon = picture;
    // Blue is never seen here, because art icons are tinted white. The call is still needed:
    // without a style, ApplyStyle returns early and SetInteractable(false) would not grey the
    // picture.
    button.SetStyle(UiArt::Blue, 0);
    button.SetIconArt(picture.Art());
    return button;
}

// Stacks a floating picture above its label and derives the root's size from both, ignoring
// place.Size. An IconSize of 100, a LabelSize of 20 and a Gap of 4 give a root of 130 by 130.
UiButton& Ui::CreateFloatItem(std::string name, RectTransform& parent, const UiFloatItem& item, const UiPlace& place) {
    const float labelHeight = RoundToWhole(1.3f * item.LabelSize), high = item.IconSize;
    UiPlace fitted = place;
    fitted.Size = {RoundToWhole(1.3f * high), RoundToWhole(labelHeight + high + item.Gap)};
    RectTransform& root = CreateRect(std::move(name), parent, fitted);

    Sprite* sprite = UiIconArt::Get(item.Art);
    // Wide art gets a wider box at the same height. Tall art, or a missing sprite, keeps a square
    // box.
    const float aspect = sprite ? std::max(1.0f, sprite->Area().Width / sprite->Area().Height) : 1.0f;
    // This puts the top of the icon at the top of the root: in a root 130 high, an icon of 100
    // rests at 15, and 15 + 50 is half of 130.
    const Vec2 rest{0, (fitted.Size.y - high) / 2};
    Image& picture = CreateImage("Icon", root, sprite, Color::White, {.Position = rest, .Size = {aspect * high, high}});
    picture.SetKeepsAspect(true);
    UiFloatIcon& floater = UiFloatIcon::Attach(picture, rest, 2.5f);
    floater.AddShadow({0, rest.y - 0.44f * high}, {0.72f * high, 0.2f * high}, 0.26f);

    Label& text =
        CreateLabel("Label", root, {}, {.Look = UiTheme::FloatLabelLook(), .Size = item.LabelSize, .Least = 0.6f},
                    At(Bottom, {0, 0}, {fitted.Size.x + 24, labelHeight}));
    if (!item.Key.empty()) LocalizedText::Bind(text, item.Key);

    UiButton& button = UiButton::Attach(root, floater, &text, 6);
    button.Icon = picture;
    button.SetStyle(UiArt::Blue, 0);
    button.SetIconArt(sprite);
    return button;
}
