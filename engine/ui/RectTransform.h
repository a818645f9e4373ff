#pragma once

#include "engine/base/Math.h"
#include "engine/scene/SceneObject.h"

#include <string>

class Canvas;

// Where a canvas object lies: a rectangle that hangs between two anchors of its parent's rectangle.
// Anchors and pivot are fractions, (0, 0) the lower left corner. Everything can be read at once,
// also right after creation; nothing waits for the next frame.
// Objects without a rectangle may stand between two that have one; their own placement counts too.
class RectTransform final : public Component {
public:
    RectTransform();

    // A new object with a rectangle of its parent's centre and no size.
    static RectTransform& Create(std::string name, RectTransform& parent);
    // The same under an object without one (its own size is then its size delta).
    static RectTransform& Create(std::string name, SceneObject* parent = nullptr);

    Vec2 AnchorMin() const { return anchorMin; }
    Vec2 AnchorMax() const { return anchorMax; }
    Vec2 Pivot() const { return pivot; }
    Vec2 Position() const { return position; }   // of the pivot from the anchors' own pivot point
    Vec2 SizeDelta() const { return sizeDelta; } // size beyond the distance of the anchors
    float Rotation() const { return rotation; }  // degrees counter-clockwise
    Vec2 Scale() const { return scale; }

    void SetAnchors(Vec2 min, Vec2 max);
    void SetAnchor(Vec2 both) { SetAnchors(both, both); }
    void SetPivot(Vec2 value) { Set(pivot, value); }
    void SetPosition(Vec2 value) { Set(position, value); }
    void SetSizeDelta(Vec2 value) { Set(sizeDelta, value); }
    void SetRotation(float degrees) { Set(rotation, degrees); }
    void SetScale(Vec2 value) { Set(scale, value); }
    void SetScale(float both) { SetScale(Vec2(both)); }
    // Distances of the lower left and upper right corners from their anchors.
    Vec2 OffsetMin() const { return position - sizeDelta * pivot; }
    Vec2 OffsetMax() const { return position + sizeDelta * (Vec2(1.0f) - pivot); }
    void SetOffsets(Vec2 min, Vec2 max);
    void SetSize(Vec2 size); // whatever the anchors are

    RectTransform* ParentRect() const;
    Vec2 Size() const;
    Rect LocalRect() const; // around its own pivot, which is (0, 0)

    // From its own units to the picture's pixels, and back. Columns x, y, origin.
    const glm::mat3x2& ToScreen() const;
    Vec2 ToScreen(Vec2 local) const;
    // What is scaled to nothing holds no pixel: the answer then lies far outside.
    Vec2 FromScreen(Vec2 pixel) const;
    // The smallest upright rectangle around it, or around a part of it, in pixels.
    Rect ScreenRect() const { return ScreenRect(LocalRect()); }
    Rect ScreenRect(const Rect& local) const;
    // A point of this rectangle's space as another one sees it.
    Vec2 Convert(Vec2 local, const RectTransform& other) const { return other.FromScreen(ToScreen(local)); }

    // The canvas it is drawn on; none outside of one.
    Canvas* Root() const;

    // Changes with its size and with its place in the picture.
    std::uint32_t Version() const;
    // Whether objects without a rectangle lie between it and its canvas. Nobody hears when those move.
    bool HangsFree() const;

    void Destroyed() override;
    void Moved() override;

private:
    friend class Canvas;

    template <class T> void Set(T& field, const T& value) {
        if (field == value) return;
        field = value;
        Changed();
    }
    void Changed(); // place or size: its canvas is drawn anew, what lies below follows when it is read
    void Link() const;
    void Resolve() const;
    static void Unlink(const SceneObject& below);

    Vec2 anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f}, position{0.0f}, sizeDelta{0.0f}, scale{1.0f};
    float rotation = 0;

    // Found when first needed, forgotten when an object above gets another place in the tree.
    mutable RectTransform* parent = nullptr;
    mutable Canvas* root = nullptr;
    mutable bool linked = false;
    mutable bool hangsFree = false; // an object without a rectangle lies between it and its canvas

    mutable Vec2 size{0.0f};
    mutable glm::mat3x2 toScreen{1.0f};
    mutable bool stale = true;
    mutable std::uint32_t version = 0, parentVersion = 0, placeVersion = 0; // of itself, and as it last saw them
    mutable std::uint32_t checkedAt = 0;                                    // change count when it was last right
};
