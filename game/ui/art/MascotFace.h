#pragma once

#include "engine/ui/RectTransform.h"
#include "game/look/FaceAtlas.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <array>
#include <string>

class Image;

// The face of a BootMascot: eyes, mouth, blush and whatever is worn there, such as glasses. It blinks, glances around
// and shows moods.
class MascotFace {
public:
    // `feet` is where the mascot stands, as fractions of the body's picture. The mascot's size is in layout units.
    MascotFace(RectTransform& body, Vec2 feet, float mascotSize);

    void SetVisible(bool visible);
    void SetOutfit(const CosmeticLook& outfit); // puts on the eyes, mouth and accessory of an outfit
    // Animates the face. bodySpeed is the body's upward speed in layout units a second: loose pupils roll with it.
    void Update(float dt, float bodySpeed, bool starEyes);

    void Happy(float seconds);
    void Surprised(float seconds);
    void OnDrop(); // makes the mascot look surprised until it lands
    void OnLanding();
    void LookAt(Vec2 direction);
    void ClearLook() { looksWhereTold = false; }

private:
    Image& AddPart(std::string name, FaceAtlas::Cell cell, int pixels, Vec2 place, float partSize);
    void AddPupils();
    float Blink(float dt); // returns how far the eyes are open
    void Glance(float dt);
    FaceAtlas::Cell EyeCell(bool starEyes) const;
    FaceAtlas::Cell MouthCell() const;
    void ShowEyes(FaceAtlas::Cell cell, float openness);
    void ShowMouth();
    void RollPupils(float dt, float bodySpeed);

    float size; // size of the mascot, in layout units
    Ref<RectTransform> root;
    Ref<Image> eyeLeft, eyeRight, mouth, accessory;
    std::array<Ref<Image>, 2> pupils; // pupils of the left and right eye; only googly eyes have them
    EyeDesign eyeDesign = EyeDesign::Classic;
    MouthDesign mouthDesign = MouthDesign::Smile;
    FaceAtlas::Cell shownEye = FaceAtlas::Cell::EyeOpen, shownMouth = FaceAtlas::Cell::MouthSmile;
    Vec2 eyeHome; // resting place of the left eye
    float eyeSize;
    int eyePixels;

    std::array<Vec2, 2> pupilPlaces{Vec2(0, -0.5f), Vec2(0.1f, -0.5f)}, pupilSpeeds{Vec2(0.0f), Vec2(0.0f)};
    float pupilsSawSpeed = 0; // the body's speed when the pupils last moved

    float clock = 0, blinkTimer, blinkTime = -1; // seconds; a blinkTime below 0 means the eyes are open
    bool secondBlink = false;
    float happyTime = 0, surprisedTime = 0, lookTimer = 0; // seconds left of each mood, and until the next glance
    Vec2 look{0.0f}, lookTarget{0.0f};
    bool looksWhereTold = false;
};
