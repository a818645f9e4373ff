#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/look/FaceAtlas.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/effects/UiAnim.h"

#include <algorithm>
#include <array>
#include <functional>
#include <string>

class CanvasGroup;
class Image;

// A round mascot on a canvas: it blinks, looks around, hops, drops in from above, and wears the player's outfit.
class BootMascot final : public Component {
public:
    // The mascot stands on the ground point, relative to the parent's centre. Its size is in layout units.
    static BootMascot& Create(std::string name, RectTransform& parent, MascotKind kind, float size, Vec2 ground);
    static BootMascot& Create(std::string name, RectTransform& parent, Sprite* body, Color tint, float size,
                              Vec2 ground);

    std::function<void(BootMascot&, float speed)> Landed;
    bool IdleHops = false;       // hops now and then by itself
    float IdleHopStrength = 520; // layout units a second
    bool StarEyes = false;       // star-shaped eyes instead of the classic ones
    Color Tint;                  // colour for effects that match the mascot

    MascotKind Kind() const { return kind; }
    float Size() const { return size; }
    float Lift() const { return std::max(height, 0.0f); } // height above its ground, layout units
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
    void ClearLook() { looksWhereTold = false; }
    bool IsGrounded() const { return !airborne && pendingHop <= 0; }

    void Update() override;

private:
    void Build();
    Image& AddFacePart(std::string name, FaceAtlas::Cell cell, int pixels, Vec2 place, float partSize);
    void ShowHat();
    void AddPupils();

    bool Wait(float dt); // true until the drop begins
    void Fly(float dt);
    void Land();
    void HopByItself(float dt);

    // Defined in MascotFace.cpp.
    void UpdateFace(float dt);
    float Blink(float dt); // how far the eyes are open
    void Glance(float dt);
    void ShowEyes(float openness);
    void ShowMouth();
    void RollPupils(float dt);
    FaceAtlas::Cell EyeCell() const;
    FaceAtlas::Cell MouthCell() const;

    void Layout();

    MascotKind kind = MascotKind::Blue;
    float size = 0;
    Ref<RectTransform> root, body, face;
    Ref<Image> bodyImage, eyeLeft, eyeRight, mouth, shadow, hat, accessory;
    std::array<Ref<Image>, 2> pupils; // left and right
    Ref<CanvasGroup> group;
    bool silhouette = false;

    EyeDesign eyeDesign = EyeDesign::Classic;
    MouthDesign mouthDesign = MouthDesign::Smile;
    FaceAtlas::Cell shownEye = FaceAtlas::Cell::EyeOpen, shownMouth = FaceAtlas::Cell::MouthSmile;
    Vec2 eyeHome{0.0f}; // resting place of the left eye
    float eyeSize = 0;
    int eyePixels = 128;
    std::array<Vec2, 2> pupilPlaces{Vec2(0, -0.5f), Vec2(0.1f, -0.5f)}, pupilSpeeds{Vec2(0.0f), Vec2(0.0f)};
    float pupilsSawSpeed = 0; // the body's speed when the pupils last moved

    float height = 0, velocity = 0; // above the ground, layout units
    bool airborne = false;
    float pendingHop = 0, pendingHopStrength = 0; // seconds until the hop
    float dropDelay = -1, dropVelocity = 0;       // seconds until the drop begins; below 0 when none is planned
    UiSpring squash{1};

    float faceClock = 0, blinkTimer = 0, blinkTime = -1; // seconds; a blinkTime below 0 means the eyes are open
    bool secondBlink = false;
    float happyTime = 0, surprisedTime = 0, idleTimer = 0, lookTimer = 0; // seconds left
    Vec2 look{0.0f}, lookTarget{0.0f};
    bool looksWhereTold = false;
    float swayPhase = 0;
};
