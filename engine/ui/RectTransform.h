#pragma once

#include "engine/base/Math.h"
#include "engine/scene/SceneObject.h"

#include <string>

class Canvas;

// Position and size of a canvas object: a rectangle attached to two anchors in its parent's rectangle. Anchors and
// pivot are fractions; (0, 0) is the lower left corner. All values are up to date at once, also right after creation.
// Objects without a rectangle may stand between two that have one; their own transforms apply too.
class RectTransform final : public Component {
public:
    RectTransform();

    // Creates an object with a rectangle of size zero at the centre of its parent.
    static RectTransform& Create(std::string name, RectTransform& parent);
    // Creates an object with a rectangle below an object without one. The rectangle's size is then the size delta.
    static RectTransform& Create(std::string name, SceneObject* parent = nullptr);

    Vec2 AnchorMin() const { return anchorMin; }
    Vec2 AnchorMax() const { return anchorMax; }
    Vec2 Pivot() const { return pivot; }
    Vec2 Position() const { return position; }   // the pivot's offset from its place between the anchors
    Vec2 SizeDelta() const { return sizeDelta; } // size in addition to the distance between the anchors
    float Rotation() const { return rotation; }  // rotation in degrees counter-clockwise
    Vec2 Scale() const { return scale; }

    void SetAnchors(Vec2 min, Vec2 max);
    void SetAnchor(Vec2 both) { SetAnchors(both, both); }
    void SetPivot(Vec2 value) { Set(pivot, value); }
    void SetPosition(Vec2 value) { Set(position, value); }
    void SetSizeDelta(Vec2 value) { Set(sizeDelta, value); }
    void SetRotation(float degrees) { Set(rotation, degrees); }
    void SetScale(Vec2 value) { Set(scale, value); }
    void SetScale(float both) { SetScale(Vec2(both)); }
    // Offsets of the lower left and upper right corners from their anchors.
    Vec2 OffsetMin() const { return position - sizeDelta * pivot; }
    Vec2 OffsetMax() const { return position + sizeDelta * (Vec2(1.0f) - pivot); }
    void SetOffsets(Vec2 min, Vec2 max);
    void SetSize(Vec2 size); // sets the rectangle's size, whatever its anchors are

    RectTransform* ParentRect() const;
    Vec2 Size() const;
    Rect LocalRect() const; // the rectangle relative to its own pivot, which is (0, 0)

    // Transform from layout units to screen pixels. Its columns are the x axis, the y axis and the origin.
    const glm::mat3x2& ToScreen() const;
    Vec2 ToScreen(Vec2 local) const;
    // The reverse of ToScreen. For a rectangle that is scaled to zero, the result lies far outside.
    Vec2 FromScreen(Vec2 pixel) const;
    // The upright box around the whole rectangle, or around a part of it, in pixels.
    Rect ScreenRect() const { return ScreenRect(LocalRect()); }
    Rect ScreenRect(const Rect& local) const;
    // Converts a point to the coordinates of another rectangle.
    Vec2 Convert(Vec2 local, const RectTransform& other) const { return other.FromScreen(ToScreen(local)); }

    // The canvas that the rectangle is drawn on; null outside of any canvas.
    Canvas* Root() const;

    // A number that changes whenever the rectangle's size or its place on the screen does.
    std::uint32_t Version() const;
    // Whether objects without a rectangle lie between this one and its canvas. Nobody is notified when those move.
    bool HangsFree() const;

    void Destroyed() override;
    void HierarchyChanged() override;

private:
    friend class Canvas;

    template <class T> void Set(T& field, const T& value) {
        if (field == value) return;
        field = value;
        Changed();
    }
    void Changed(); // redraws the canvas; rectangles below this one update when they are read
    void Link() const;
    void Resolve() const;
    static void Unlink(const SceneObject& below);

    Vec2 anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f}, position{0.0f}, sizeDelta{0.0f}, scale{1.0f};
    float rotation = 0;

    // The parent rectangle and the canvas are looked up when first needed, and cleared when an object above moves in
    // the hierarchy.
    mutable RectTransform* parent = nullptr;
    mutable Canvas* root = nullptr;
    mutable bool linked = false;
    mutable bool hangsFree = false; // true when an object without a rectangle lies between this one and its canvas

    mutable Vec2 size{0.0f};
    mutable glm::mat3x2 toScreen{1.0f};
    mutable bool stale = true;
    // This rectangle's version, and the last seen ones of the parent rectangle and the parent object.
    mutable std::uint32_t version = 0, parentVersion = 0, placeVersion = 0;
    mutable std::uint32_t checkedAt = 0; // global change count at the last check
};
