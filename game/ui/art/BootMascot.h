#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/effects/UiAnim.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <string>

class CanvasGroup;
class Image;
class MascotFace;

// A round mascot on a canvas: it blinks, looks around, hops, drops in from above, and wears the player's outfit.
class BootMascot final : public Component {
public:
    BootMascot();
    ~BootMascot() override;

    // The mascot stands on the ground point, relative to the parent's centre. Its size is in layout units.
    static BootMascot& Create(std::string name, RectTransform& parent, MascotKind kind, float size, Vec2 ground);
    static BootMascot& Create(std::string name, RectTransform& parent, Sprite* body, Color tint, float size,
                              Vec2 ground);

    std::function<void(BootMascot&, float speed)> Landed;
    bool IdleHops = false;       // whether the mascot hops now and then by itself
    float IdleHopStrength = 520; // speed of these hops, in layout units a second
    bool StarEyes = false;       // whether the mascot has star-shaped eyes instead of the classic ones
    Color Tint;                  // colour for effects that match the mascot

    MascotKind Kind() const { return kind; }
    float Size() const { return size; }
    float Lift() const { return std::max(height, 0.0f); } // height of the mascot above its ground, in layout units
    RectTransform& Root() const { return *root; }
    float Alpha() const;
    void SetAlpha(float alpha);

    void SetBody(Sprite* sprite, Color tint);
    void SetSilhouette(bool on); // shows only a dark shape, for creatures the player does not own yet
    void SetOutfit(const CosmeticLook& look);

    void DropIn(float delay, float fromHeight, float speed = 0);
    void Hop(float strength);
    void Jiggle(float amount) { squash.Velocity += amount; }
    void Happy(float seconds);
    void Surprised(float seconds);
    void LookAt(Vec2 direction);
    void ClearLook();
    bool IsGrounded() const { return !airborne && pendingHop <= 0; }

    void Update() override;

private:
    void Build();
    void ShowHat();

    bool Wait(float dt); // counts down to the drop; returns true until it begins
    void Fly(float dt);
    void Land();
    void HopByItself(float dt);
    void Layout();

    MascotKind kind = MascotKind::Blue;
    float size = 0;
    Ref<RectTransform> root, body;
    Ref<Image> bodyImage, shadow, hat;
    Ref<CanvasGroup> group;
    std::unique_ptr<MascotFace> face;
    bool silhouette = false;

    float height = 0, velocity = 0; // height above the ground and upward speed, in layout units
    bool airborne = false;
    float pendingHop = 0, pendingHopStrength = 0; // seconds until a planned hop, and its speed
    float dropDelay = -1, dropVelocity = 0;       // seconds until the drop begins; below 0 when none is planned
    float idleTimer = 0;                          // seconds until the mascot hops by itself
    UiSpring squash{1};
    float swayPhase = 0;
};
