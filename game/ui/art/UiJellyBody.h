#pragma once

#include "engine/scene/Component.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/PillStyle.h"
#include "game/ui/effects/UiAnim.h"

// The squashy body of buttons and tiles: it sinks when pressed, springs back, and jumps when tapped. Its owner moves
// the content along with ContentOffset and ContentScale.
class UiJellyBody final : public Component {
public:
    enum class Kind {
        Tile,    // kind of jelly body: drawn with art from UiKit
        Capsule, // kind of jelly body: wide, above a separate lip
        Bubble   // kind of jelly body: round
    };

    // Creates the body on an object "Jelly" behind the root's content. A tile is a pill when it is wide, else a bean.
    static UiJellyBody& Create(RectTransform& root, const UiArt::PillStyle& style, Vec2 size, bool round = false);
    static UiJellyBody& Create(RectTransform& root, const UiArt::PillStyle& style, Vec2 size, Kind kind,
                               KitShape piece = KitShape::Pill);

    void SetStyle(const UiArt::PillStyle& style);
    void Resize(Vec2 size);
    void SetShape(KitShape piece); // changes the shape of a tile
    void SetTint(Color tint);

    void SetHeld(bool on) { held = on; }
    void SetHovered(bool on);
    void Tap(float strength);
    void Pop(float strength);

    Kind Shape() const { return kind; }
    KitShape Piece() const { return piece; }
    const UiArt::PillStyle& Style() const { return style; }
    RectTransform* BodyRect() const;
    float Press() const { return press.Value; } // how far the body is pressed; 1 is fully

    Vec2 ContentOffset() const;
    Vec2 ContentScale() const;
    // How far a tile's face lies above its centre, and the height of its lip. 0 for capsules and bubbles.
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
    std::string_view color; // colour name of the art
    UiSpring press, stretch;
    bool held = false, shownPressed = false;
    float drop = 0;       // how far the face sinks when fully pressed, layout units
    float tapTime = 0;    // seconds left to look pressed after a tap
    float hoverPress = 0; // press value while the pointer only hovers; below 0 the body rises
    float scale = 3;      // texture pixels per layout unit, tiles only
    Vec2 size{0.0f};
    Color tint;
};
