#pragma once

#include "engine/scene/Component.h"
#include "game/ui/UiKit.h"
#include "game/ui/effects/UiAnim.h"

// The squashy body behind buttons and tiles: it sinks when pressed, springs back, jumps when tapped and tells its owner
// how the content rides on its face.
class UiJellyBody final : public Component {
public:
    enum class Kind {
        Tile,    // a piece of the kit
        Capsule, // wide, on a lip of its own
        Bubble   // a ball
    };

    // On a new object "Jelly" behind the root's content. A tile is a pill when it is wide, else a bean.
    static UiJellyBody& Create(RectTransform& root, const UiArt::PillStyle& style, Vec2 size, bool round = false);
    static UiJellyBody& Create(RectTransform& root, const UiArt::PillStyle& style, Vec2 size, Kind kind,
                               KitShape piece = KitShape::Pill);

    void SetStyle(const UiArt::PillStyle& style);
    void Resize(Vec2 size);
    void SetShape(KitShape piece); // of a tile
    void SetTint(Color tint);

    void SetHeld(bool on) { held = on; }
    void SetHovered(bool on);
    void Tap(float strength);
    void Pop(float strength);

    Kind Shape() const { return kind; }
    KitShape Piece() const { return piece; }
    const UiArt::PillStyle& Style() const { return style; }
    RectTransform* BodyRect() const;
    float Press() const { return press.Value; } // 1 when fully pressed

    Vec2 ContentOffset() const;
    Vec2 ContentScale() const;
    // Of a tile; 0 for the others.
    float FaceLift() const;
    float LipUnits() const;

    void Update() override;
    void Disabled() override;

private:
    void ApplySprite();
    void Apply();

    Kind kind = Kind::Tile;
    KitShape piece = KitShape::Pill;
    Ref<Image> shadow, lip, body;
    UiArt::PillStyle style;
    std::string_view color; // of the art
    UiSpring press, stretch;
    bool held = false, shownPressed = false;
    float drop = 0;       // of the face when fully pressed, layout units
    float tapTime = 0;    // seconds for which it still counts as pressed
    float hoverPress = 0; // pressed by so much while nobody holds it
    float scale = 3;      // of a tile
    Vec2 size{0.0f};
    Color tint;
};
