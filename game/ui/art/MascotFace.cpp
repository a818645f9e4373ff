// The mascot's face: blinking, glances, moods and rolling pupils.

#include "engine/base/Random.h"
#include "engine/ui/Image.h"
#include "game/ui/art/BootMascot.h"

#include <algorithm>
#include <cmath>

namespace {
using FaceAtlas::Cell;

constexpr float BlinkSeconds = 0.13f;
constexpr float HeldSurprise = 50; // seconds; longer surprises last until the landing

// Skips a picture that is already shown, so that the canvas need not be rebuilt.
void Show(Image& part, Cell& shown, Cell wanted, int pixels) {
    if (shown == wanted) return;
    shown = wanted;
    part.SetSprite(&FaceAtlas::CellSprite(wanted, pixels));
}
} // namespace

void BootMascot::UpdateFace(float dt) {
    happyTime = std::max(happyTime - dt, 0.0f);
    if (surprisedTime < HeldSurprise) surprisedTime = std::max(surprisedTime - dt, 0.0f);
    const float openness = Blink(dt);
    Glance(dt);
    faceClock += dt;
    ShowEyes(openness);
    ShowMouth();
    if (!pupils[0]) return;
    const bool rolling = shownEye == Cell::EyeWhite;
    if (rolling && dt > 0) RollPupils(dt);
    for (std::size_t eye = 0; eye < pupils.size(); ++eye) {
        pupils[eye]->Object().SetActive(rolling);
        pupils[eye]->Rect().SetPosition(0.19f * eyeSize * pupilPlaces[eye]);
    }
}

float BootMascot::Blink(float dt) {
    blinkTimer -= dt;
    if (blinkTime < 0 && blinkTimer <= 0) blinkTime = 0;
    if (blinkTime < 0) return 1;
    blinkTime += dt;
    const float age = blinkTime / BlinkSeconds;
    if (age < 1) return std::abs(1 - 2 * age);
    blinkTime = -1;
    secondBlink = !secondBlink && Random::Value() < 0.25f;
    blinkTimer = secondBlink ? 0.09f : Random::Range(2.0f, 4.5f);
    return 1;
}

void BootMascot::Glance(float dt) {
    if (!looksWhereTold && (lookTimer -= dt) <= 0) {
        lookTimer = Random::Range(1.2f, 3.0f);
        const bool ahead = Random::Value() < 0.4f;
        lookTarget = ahead ? Vec2(0.0f) : Vec2(Random::Range(-1.0f, 1.0f), Random::Range(-0.6f, 0.8f));
    }
    look += (lookTarget - look) * UiAnim::Share(10, dt);
}

Cell BootMascot::EyeCell() const {
    const bool happy = happyTime > 0;
    switch (eyeDesign) {
    case EyeDesign::Heart:
        return Cell::EyeHeart;
    case EyeDesign::Robot:
        return happy ? Cell::EyeRobotHappy : Cell::EyeRobot;
    case EyeDesign::Button:
        return Cell::EyeButton;
    case EyeDesign::Hypno:
        return Cell::EyeHypno;
    default:
        break;
    }
    if (happy) return Cell::EyeHappy;
    switch (eyeDesign) {
    case EyeDesign::Dot:
        return Cell::EyeDot;
    case EyeDesign::Sparkle:
        return Cell::EyeSparkle;
    case EyeDesign::Cat:
        return Cell::EyeCat;
    case EyeDesign::Sleepy:
        return Cell::EyeSleepy;
    case EyeDesign::Lashes:
        return Cell::EyeLashes;
    case EyeDesign::Angry:
        return Cell::EyeAngry;
    case EyeDesign::Googly:
        return Cell::EyeWhite;
    case EyeDesign::Monster:
        return Cell::EyeMonster;
    default:
        return StarEyes ? Cell::EyeStar : Cell::EyeOpen;
    }
}

Cell BootMascot::MouthCell() const {
    const bool happy = happyTime > 0;
    if (surprisedTime > 0 && !happy) return Cell::MouthO;
    switch (mouthDesign) {
    case MouthDesign::Big:
        return Cell::MouthHappy;
    case MouthDesign::Cat:
        return Cell::MouthCat;
    case MouthDesign::Grin:
        return Cell::MouthGrin;
    case MouthDesign::Fangs:
        return Cell::MouthFangs;
    case MouthDesign::Tongue:
        return Cell::MouthTongue;
    case MouthDesign::Buck:
        return Cell::MouthBuck;
    case MouthDesign::Shark:
        return Cell::MouthShark;
    case MouthDesign::Kiss:
        return Cell::MouthKiss;
    default:
        return happy ? Cell::MouthHappy : Cell::MouthSmile;
    }
}

void BootMascot::ShowEyes(float openness) {
    const Cell cell = EyeCell();
    if (cell != shownEye) eyeRight->SetSprite(&FaceAtlas::CellSprite(cell, eyePixels));
    Show(*eyeLeft, shownEye, cell, eyePixels);

    const bool happy = happyTime > 0;
    const bool stares = eyeDesign == EyeDesign::Button || eyeDesign == EyeDesign::Hypno;
    if (stares || eyeDesign == EyeDesign::Googly || happy) openness = 1;
    float scale = surprisedTime > 0 ? 1.12f : 1;
    if (eyeDesign == EyeDesign::Heart) {
        const float beat = std::abs(std::sin(4.2f * faceClock));
        scale *= 1 + (happy ? 0.16f : 0.08f) * std::pow(beat, 6.0f);
    }
    const float high = scale * std::max(openness, 0.08f);
    const float spin = eyeDesign == EyeDesign::Hypno ? std::fmod(220 * faceClock, 360.0f) : 0; // degrees
    eyeLeft->Rect().SetScale({FaceAtlas::IsSided(cell) ? -scale : scale, high});
    eyeRight->Rect().SetScale({scale, high});
    eyeLeft->Rect().SetRotation(spin);
    eyeRight->Rect().SetRotation(-spin);
}

void BootMascot::ShowMouth() {
    const Cell cell = MouthCell();
    Show(*mouth, shownMouth, cell, 128);
    const float mood = happyTime > 0 ? 1.35f : surprisedTime > 0 ? 0.9f : 1;
    mouth->Rect().SetScale(mood * (cell == Cell::MouthGrin || cell == Cell::MouthShark ? 1.25f : 1));
}

// Moves the loose pupils of googly eyes: they follow the body's jumps and bounce off the rim.
void BootMascot::RollPupils(float dt) {
    const float push = (velocity - pupilsSawSpeed) / dt;
    pupilsSawSpeed = velocity;
    const Vec2 pull{(lookTarget.x - look.x) * 30 * dt, (Clamp(push, -12000, 12000) * -0.0006f - 7) * dt};
    float roll = 0.1f; // push along the rim, in opposite directions for the two eyes
    for (std::size_t eye = 0; eye < pupils.size(); ++eye, roll = -roll) {
        Vec2 &place = pupilPlaces[eye], &speed = pupilSpeeds[eye];
        speed = (speed + Vec2(-pull.x, pull.y)) * std::exp(-1.8f * dt);
        place += speed * dt;
        if (glm::length(place) <= 1) continue;
        place = glm::normalize(place);
        const float outward = glm::dot(place, speed);
        if (outward > 0) speed -= 1.55f * outward * place;
        speed += roll * Vec2(-place.y, place.x);
    }
}
