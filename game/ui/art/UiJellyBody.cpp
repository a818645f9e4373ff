/*
 * Builds a jelly body from a shadow, a lip and a body image, depending on its kind, and animates
 * it with two springs. SetStyle picks the art and Resize computes the layout and the sink
 * distance, so creation runs both in that order. Input calls only change spring velocities, timers
 * or flags; Update then steps the springs and Apply turns their values into position and scale.
 * Tiles differ from the other kinds in that their sprite also depends on size, shape and pressed
 * state, so ApplySprite has to run when one of these changes.
 */
#include "game/ui/art/UiJellyBody.h"

#include "engine/base/Clock.h"
#include "engine/ui/Image.h"
#include "game/ui/art/UiJellyArt.h"

namespace {
Image& AddImage(const char* name, RectTransform& parent) {
    Image& image = RectTransform::Create(name, parent).Object().Add<Image>();
    image.SetSprite(nullptr);
    return image;
}

void Show(Image& image, Sprite* art) {
    image.SetSprite(art);
    // Without art the image is switched off, so no image without a picture stays enabled.
    image.SetEnabled(art);
}

// Shadow below capsules and bubbles. Height and size are fractions of the body's size.
struct Shadow {
    float Alpha, Height;
    Vec2 Size;
};
constexpr Shadow CapsuleShadow{0.30f, 0.02f, {1.02f, 0.42f}}, BubbleShadow{0.28f, -0.02f, {0.9f, 0.34f}};
} // namespace

UiJellyBody& UiJellyBody::Create(RectTransform& root, const UiArt::PillStyle& style, Vec2 size, bool round) {
    // A size of 200 by 100 passes the limit of 160 and gives a pill, while 150 by 100 gives a
    // bean. The shape has no effect on a bubble.
    const bool isWide = size.x >= 1.6f * size.y;
    return Create(root, style, size, round ? Kind::Bubble : Kind::Tile, isWide ? KitShape::Pill : KitShape::Bean);
}

UiJellyBody& UiJellyBody::Create(RectTransform& root, const UiArt::PillStyle& style, Vec2 size, Kind kind,
                                 KitShape piece) {
    RectTransform& rect = RectTransform::Create("Jelly", root);
    rect.SetAnchors(Vec2(0), Vec2(1));
    rect.Object().MoveToBack();
    UiJellyBody& jelly = rect.Object().Add<UiJellyBody>();
    jelly.kind = kind;
    jelly.piece = piece;
    if (kind != Kind::Tile) {
        const auto& [alpha, height, share] = kind == Kind::Capsule ? CapsuleShadow : BubbleShadow;
        Image& shadow = AddImage("Shadow", rect);
        shadow.SetSprite(UiArt::SoftDot());
        shadow.SetTint({0.04f, 0.02f, 0.14f, alpha});
        shadow.Rect().SetAnchor({0.5f, 0});
        shadow.Rect().SetPosition({0, size.y * height});
        // A capsule of 200 by 50 gets a shadow of 204 by 21, placed 1 unit above the bottom edge.
        shadow.Rect().SetSizeDelta(size * share);
        jelly.shadow = shadow;
    }
    if (kind == Kind::Capsule) jelly.lip = AddImage("Lip", rect);
    jelly.body = AddImage("Body", rect);
    // For a tile this first sprite is chosen with a size of zero and the default scale. Resize
    // must follow, because it stores the real values and chooses the sprite again.
    jelly.SetStyle(style);
    jelly.Resize(size);
    return jelly;
}

void UiJellyBody::SetStyle(const UiArt::PillStyle& newStyle) {
    style = newStyle;
    const std::string_view wanted = kind == Kind::Tile ? UiKit::ColorOf(style) : UiJellyArt::ColorOf(style);
    // Different styles can map to the same colour name. The new style is still stored, but the art
    // is left alone.
    if (wanted == color) return;
    color = wanted;
    if (kind == Kind::Tile) return ApplySprite();
    if (body) Show(*body, kind == Kind::Capsule ? UiJellyArt::Body(color) : UiJellyArt::Bubble(color));
    if (lip) Show(*lip, UiJellyArt::Lip(color));
}

void UiJellyBody::ApplySprite() {
    if (body) Show(*body, UiKit::Get(piece, UiKit::Tone(color, size, true), shownPressed, scale));
}

void UiJellyBody::Resize(Vec2 newSize) {
    size = newSize;
    if (!body) return;
    RectTransform& rect = body->Rect();
    switch (kind) {
    case Kind::Tile:
        // The scale comes first, because both the sink distance and the sprite chosen below depend
        // on it.
        scale = UiKit::ScaleFor(piece, size);
        drop = UiKit::SinkUnits(piece, scale);
        UiKit::Fit(*body);
        rect.SetPivot({0.5f, 0}); // the body squashes toward its bottom edge
        rect.SetOffsets(Vec2(-UiKit::Padding), Vec2(UiKit::Padding));
        ApplySprite();
        break;
    case Kind::Bubble: {
        const float side = std::max(size.x, size.y);
        // A side of 80 gives 3.2 units; sides below 50 stay at 2 and sides above 100 at 4.
        drop = Clamp(0.04f * side, 2, 4);
        rect.SetPivot({0.5f, 0.12f});
        // The pivot lies 0.5 - 0.12 = 0.38 of the side below the middle, so this offset keeps the
        // picture centred while it squashes toward its lower end. Apply repeats the same 0.38.
        rect.SetPosition({0, -0.38f * side});
        rect.SetSizeDelta(Vec2(side));
        break;
    }
    case Kind::Capsule: {
        // Layout units per pixel of art.
        const float height = std::max(size.y, 8.0f), unit = height / JellyPieces::ArtHeight;
        // The frame is larger than the requested size, because the art has margins around the
        // capsule. The width is never taken as less than the height.
        const Vec2 frame(std::max(size.x, height) + 2 * JellyPieces::ArtLeft * unit, JellyPieces::FrameHeight * unit);
        drop = Clamp(0.7f * JellyPieces::Lip * unit, 2, 5);
        for (const Ref<Image>& image : {lip, body}) {
            if (!image) continue;
            // The slices get the inverse of the unit, art pixels per layout unit, so the end caps
            // scale with the capsule's height.
            image->SetSliced(true, 1 / unit);
            image->Rect().SetSizeDelta(frame);
        }
        if (shadow) shadow->Rect().SetSizeDelta({CapsuleShadow.Size.x * size.x, CapsuleShadow.Size.y * height});
        break;
    }
    }
}

void UiJellyBody::SetShape(KitShape newPiece) {
    // Resize runs again because the scale, the sink distance and the sprite of a tile all depend
    // on its shape.
    if (kind != Kind::Tile || piece == newPiece) return;
    piece = newPiece;
    Resize(size);
}

void UiJellyBody::SetTint(Color newTint) {
    tint = newTint;
    if (body) body->SetTint(tint);
    if (lip) lip->SetTint(tint);
}

void UiJellyBody::SetHovered(bool on) { hoverPress = on ? -0.12f : 0.0f; }

void UiJellyBody::Tap(float strength) {
    // A strength of 1 holds the pressed look for 0.08 seconds, and 2 or more for 0.16. A weaker
    // tap never shortens a hold that is still running.
    tapTime = std::max(tapTime, strength < 0.3f ? 0.024f : 0.08f * std::min(strength, 2.0f));
    press.Velocity += 14 * strength;
}

// Kicks add up on a moving spring. A strength of 0.1 adds 1.2, 1 adds 6, and 3 or more adds 18.
void UiJellyBody::Pop(float strength) { stretch.Velocity += strength < 0.2f ? 1.2f : 6 * std::min(strength, 3.0f); }

RectTransform* UiJellyBody::BodyRect() const { return body ? &body->Rect() : nullptr; }
// The press is clamped, so content neither rises with a hovered body nor sinks further when the
// spring overshoots.
Vec2 UiJellyBody::ContentOffset() const { return {0, 2 * stretch.Value - drop * Clamp01(press.Value)}; }
Vec2 UiJellyBody::ContentScale() const {
    return {1 + 0.015f * press.Value - 0.03f * stretch.Value, 1 - 0.03f * press.Value + 0.05f * stretch.Value};
}
float UiJellyBody::FaceLift() const { return kind == Kind::Tile ? UiKit::FaceLift(piece, size) : 0; }
float UiJellyBody::LipUnits() const { return kind == Kind::Tile ? UiKit::LipUnits(piece, size) : 0; }

void UiJellyBody::Update() {
    const float dt = std::min(Clock::UnscaledDelta(), 0.05f);
    // Holding wins over hovering, and a running tap wins over both.
    float target = held ? 1 : hoverPress;
    if (tapTime > 0) {
        tapTime -= dt;
        target = 1;
    }
    // Damping of 16 is far below the critical 2 * sqrt(520), about 45.6, so the body overshoots
    // and wobbles before it settles.
    press.Step(target, 520, 16, dt);
    stretch.Step(0, 300, 9, dt);
    Apply();
}

void UiJellyBody::Disabled() {
    // A disabled body gets no further updates, so the rest pose is applied at once and it does not
    // reappear half pressed.
    press = stretch = {};
    held = false;
    tapTime = 0;
    Apply();
}

void UiJellyBody::Apply() {
    if (!body) return;
    const float pressed = press.Value, stretched = stretch.Value;
    RectTransform& rect = body->Rect();
    switch (kind) {
    case Kind::Tile:
        // The greater-than test binds first, so the sprite is exchanged only when the press
        // crosses 0.4. The flag flips before ApplySprite, which reads it.
        if (shownPressed != pressed > 0.4f) {
            shownPressed = !shownPressed;
            ApplySprite();
        }
        rect.SetScale(
            {1 + 0.012f * pressed - 0.014f * stretched, 1 - 0.02f * std::max(pressed, 0.0f) + 0.035f * stretched});
        break;
    case Kind::Bubble:
        // Resize stored the side as the width, so this yields the same rest position, lowered by
        // the press.
        rect.SetPosition({0, -0.38f * rect.SizeDelta().x - pressed * drop});
        rect.SetScale({1 + 0.05f * pressed - 0.04f * stretched, 1 - 0.08f * pressed + 0.06f * stretched});
        if (shadow) shadow->Rect().SetScale({1 + 0.05f * pressed, 1});
        break;
    case Kind::Capsule:
        rect.SetPosition({0, 1.5f * stretched - pressed * drop});
        rect.SetScale({1 + 0.012f * pressed - 0.015f * stretched, 1 - 0.05f * pressed + 0.04f * stretched});
        if (lip) lip->Rect().SetScale({1, 1 - 0.1f * pressed});
        break;
    }
}
