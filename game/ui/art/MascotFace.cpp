/*
 * Assembles a face from atlas pictures and animates it through a few independent timers. Update
 * lets moods run out, works out the blink and the glance, then picks pictures for eyes and mouth
 * from the mood and the outfit's designs, and finally rolls loose pupils. The whole face shifts
 * with the gaze, so looking around needs no separate eye movement. The other calls mostly set
 * timers, targets or designs, which show at the next Update.
 */
#include "game/ui/art/MascotFace.h"

#include "engine/base/Random.h"
#include "engine/ui/Image.h"
#include "game/ui/Ui.h"
#include "game/ui/effects/UiAnim.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {
using FaceAtlas::Cell;

constexpr float BlinkSeconds = 0.13f;
// A surprise above this limit is not counted down, so OnDrop can set a face that stays however
// long the fall takes.
constexpr float Held = 50; // seconds; surprises longer than this last until the landing
constexpr float HeldSurprise = 99;
constexpr float AccessoryScale = 0.62f;
constexpr int SmallCell = 128; // pixels

// Skips a picture that is already shown, so that the canvas need not be rebuilt.
void Show(Image& part, Cell& shown, Cell wanted, int pixels) {
    // Relies on the record matching the image, so a sprite set elsewhere must keep the two in
    // step.
    if (shown == wanted) return;
    shown = wanted;
    part.SetSprite(&FaceAtlas::CellSprite(wanted, pixels));
}
} // namespace

// The eye texture has at least twice the eye's size, rounded up to a power of two within 64 and
// 256: a mascot of 300 has eyes of 51, needs 102 and gets 128. Members initialise in the order the
// class declares them, so size must come before eyeSize, and eyeSize before eyePixels.
MascotFace::MascotFace(RectTransform& body, Vec2 feet, float mascotSize)
    : size(mascotSize),
      root(Ui::CreateRect("Face", body, {.Anchor = feet})),
      eyeHome(Vec2(-0.105f, 0.285f) * size),
      eyeSize(0.17f * size),
      eyePixels(std::clamp(static_cast<int>(std::bit_ceil(static_cast<unsigned>(std::ceil(2 * eyeSize)))), 64, 256)),
      blinkTimer(Random::Range(0.8f, 3.0f)) {
    for (const float side : {-1.0f, 1.0f})
        AddPart(side < 0 ? "BlushL" : "BlushR", Cell::Blush, SmallCell, Vec2(0.2f * side, 0.205f) * size, 0.12f * size)
            .SetTint({1, 1, 1, 0.75f});
    // Starts with the picture named in shownEye, so the first comparison in Show is already right.
    eyeLeft = AddPart("EyeL", shownEye, eyePixels, eyeHome, eyeSize);
    eyeRight = AddPart("EyeR", shownEye, eyePixels, {-eyeHome.x, eyeHome.y}, eyeSize);
    mouth = AddPart("Mouth", shownMouth, SmallCell, {0, 0.2f * size}, 0.085f * size);
}

Image& MascotFace::AddPart(std::string name, Cell cell, int pixels, Vec2 place, float partSize) {
    return Ui::CreateImage(std::move(name), *root, &FaceAtlas::CellSprite(cell, pixels), Color::White,
                           {.Position = place, .Size = Vec2(partSize)});
}

void MascotFace::AddPupils() {
    Sprite* art = &FaceAtlas::CellSprite(Cell::EyePupil, std::max(eyePixels / 2, 64));
    const UiPlace place{.Size = Vec2(0.46f * eyeSize)};
    // As children of the eyes, the pupils take over their scale and are hidden with them.
    pupils[0] = Ui::CreateImage("PupilL", eyeLeft->Rect(), art, Color::White, place);
    pupils[1] = Ui::CreateImage("PupilR", eyeRight->Rect(), art, Color::White, place);
}

void MascotFace::SetVisible(bool visible) { root->Object().SetActive(visible); }

void MascotFace::SetOutfit(const CosmeticLook& outfit) {
    eyeDesign = outfit.EyeDesign();
    mouthDesign = outfit.MouthDesign();
    Sprite* worn = CosmeticCatalog::Worn(outfit.Def(CosmeticSlot::Accessory));
    if (worn && !accessory)
        accessory = Ui::CreateImage("Accessory", *root, worn, Color::White,
                                    {.Position = {0, 0.278f * size}, .Size = Vec2(AccessoryScale * size)});
    if (accessory) {
        accessory->SetSprite(worn);
        accessory->Object().SetActive(worn != nullptr);
        accessory->Object().MoveToFront();
    }

    // Pupils are made once and kept; Update hides them whenever another eye picture is shown.
    if (eyeDesign == EyeDesign::Googly && !pupils[0]) AddPupils();
    // The one-eyed design hides the right eye and moves the left to the middle at 1.6 times the
    // size. Each value is also set for the other designs, so changing back restores the pair.
    const bool oneEye = eyeDesign == EyeDesign::Monster;
    eyeRight->Object().SetActive(!oneEye);
    eyeLeft->Rect().SetPosition(oneEye ? Vec2(0, eyeHome.y + 0.01f * size) : eyeHome);
    eyeLeft->Rect().SetSizeDelta(Vec2(oneEye ? 1.6f * eyeSize : eyeSize));
}

void MascotFace::Happy(float seconds) {
    // Happiness ends a surprise at once, even one held for a drop, and Surprised does the reverse.
    // Taking the longer time means that a short call can't cut a running mood.
    surprisedTime = 0;
    happyTime = std::max(happyTime, seconds);
}

void MascotFace::Surprised(float seconds) {
    happyTime = 0;
    surprisedTime = std::max(surprisedTime, seconds);
}

void MascotFace::OnDrop() { surprisedTime = HeldSurprise; }

void MascotFace::OnLanding() {
    // Just a held surprise is shortened; an ordinary one runs on through the landing.
    if (surprisedTime > Held) surprisedTime = 0.25f;
}

void MascotFace::LookAt(Vec2 direction) {
    const float length = glm::length(direction);
    // Limits the gaze to length 1 and keeps shorter directions as they are. A zero vector is not
    // divided and means straight ahead.
    lookTarget = length > 1 ? direction / length : direction;
    looksWhereTold = true;
}

void MascotFace::Update(float dt, float bodySpeed, bool starEyes) {
    happyTime = std::max(happyTime - dt, 0.0f);
    if (surprisedTime < Held) surprisedTime = std::max(surprisedTime - dt, 0.0f);
    const float openness = Blink(dt);
    Glance(dt);
    clock += dt;
    ShowEyes(EyeCell(starEyes), openness);
    ShowMouth();
    if (!pupils[0]) return;
    const bool rolling = shownEye == Cell::EyeWhite;
    // RollPupils divides by the time step, and SetOutfit in BootMascot updates the face with a
    // step of zero.
    if (rolling && dt > 0) RollPupils(dt, bodySpeed);
    for (std::size_t eye = 0; eye < pupils.size(); ++eye) {
        pupils[eye]->Object().SetActive(rolling);
        pupils[eye]->Rect().SetPosition(0.19f * eyeSize * pupilPlaces[eye]);
    }
}

// Returns how open the eyes are. During a blink this falls from 1 to 0 and rises again: 0.5 after
// a quarter of the time, 0 at half. A negative blinkTime means that no blink is running.
float MascotFace::Blink(float dt) {
    blinkTimer -= dt;
    if (blinkTime < 0 && blinkTimer <= 0) blinkTime = 0;
    if (blinkTime < 0) return 1;
    blinkTime += dt;
    const float age = blinkTime / BlinkSeconds;
    if (age < 1) return std::abs(1 - 2 * age);
    blinkTime = -1;
    // One blink in four is followed quickly by another. The second one clears the flag, so there
    // is never a third in a row.
    secondBlink = !secondBlink && Random::Value() < 0.25f;
    blinkTimer = secondBlink ? 0.09f : Random::Range(2.0f, 4.5f);
    return 1;
}

void MascotFace::Glance(float dt) {
    if (!looksWhereTold && (lookTimer -= dt) <= 0) {
        lookTimer = Random::Range(1.2f, 3.0f);
        // Four glances in ten go straight ahead; the others pick a random direction.
        const bool ahead = Random::Value() < 0.4f;
        lookTarget = ahead ? Vec2(0.0f) : Vec2(Random::Range(-1.0f, 1.0f), Random::Range(-0.6f, 0.8f));
    }
    look += (lookTarget - look) * UiAnim::Share(10, dt);
    root->SetPosition(Vec2(0.035f, 0.022f) * size * look);
}

Cell MascotFace::EyeCell(bool starEyes) const {
    const bool happy = happyTime > 0;
    // These designs are settled before the happy eyes are considered: heart, button and hypno eyes
    // keep their picture in every mood, and the robot has its own happy one. Other designs give
    // way to the common happy eyes.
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
        // Star eyes replace just the classic ones, so an outfit's eye design wins over them.
        return starEyes ? Cell::EyeStar : Cell::EyeOpen;
    }
}

Cell MascotFace::MouthCell() const {
    const bool happy = happyTime > 0;
    // Both moods can be active at once, because OnDrop leaves happiness running. The smile then
    // wins until its time is up.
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

void MascotFace::ShowEyes(Cell cell, float openness) {
    // The right eye must come first: Show updates shownEye, after which the right eye would look
    // unchanged and keep its old picture.
    if (cell != shownEye) eyeRight->SetSprite(&FaceAtlas::CellSprite(cell, eyePixels));
    Show(*eyeLeft, shownEye, cell, eyePixels);

    const bool happy = happyTime > 0;
    const bool stares = eyeDesign == EyeDesign::Button || eyeDesign == EyeDesign::Hypno;
    // These eyes don't blink: their openness is replaced by 1.
    if (stares || eyeDesign == EyeDesign::Googly || happy) openness = 1;
    float scale = surprisedTime > 0 ? 1.12f : 1;
    if (eyeDesign == EyeDesign::Heart) {
        // Beats about every 0.75 seconds. The sixth power keeps the eye near its normal size for
        // most of that time and makes the beat a short pulse.
        const float beat = std::abs(std::sin(4.2f * clock));
        scale *= 1 + (happy ? 0.16f : 0.08f) * std::pow(beat, 6.0f);
    }
    // A closed eye keeps 8% of its height, so it shows as a thin line instead of vanishing.
    const float high = scale * std::max(openness, 0.08f);
    const float spin = eyeDesign == EyeDesign::Hypno ? std::fmod(220 * clock, 360.0f) : 0; // degrees
    // One-sided art is mirrored for the left eye by a negative width and used as drawn for the
    // right.
    eyeLeft->Rect().SetScale({FaceAtlas::IsSided(cell) ? -scale : scale, high});
    eyeRight->Rect().SetScale({scale, high});
    eyeLeft->Rect().SetRotation(spin);
    eyeRight->Rect().SetRotation(-spin);
}

void MascotFace::ShowMouth() {
    const Cell cell = MouthCell();
    Show(*mouth, shownMouth, cell, SmallCell);
    const float mood = happyTime > 0 ? 1.35f : surprisedTime > 0 ? 0.9f : 1;
    mouth->Rect().SetScale(mood * (cell == Cell::MouthGrin || cell == Cell::MouthShark ? 1.25f : 1));
}

// Moves the loose pupils of googly eyes: they follow the body's jumps and bounce off the rim.
void MascotFace::RollPupils(float dt, float bodySpeed) {
    // The change of speed over time is the body's acceleration. In free fall, at -5200, the
    // downward pull drops from 7 to about 3.9, so the pupils float; a hard landing reaches the
    // limit and doubles the pull to 14.2.
    const float push = (bodySpeed - pupilsSawSpeed) / dt;
    pupilsSawSpeed = bodySpeed;
    // The sideways part is subtracted below, so the pupils lag behind a turning gaze.
    const Vec2 pull{(lookTarget.x - look.x) * 30 * dt, (Clamp(push, -12000, 12000) * -0.0006f - 7) * dt};
    float roll = 0.1f; // push along the rim, in opposite directions for the two eyes
    for (std::size_t eye = 0; eye < pupils.size(); ++eye, roll = -roll) {
        Vec2 &place = pupilPlaces[eye], &speed = pupilSpeeds[eye];
        // The exponential makes the drag depend on elapsed time, not on the number of frames.
        speed = (speed + Vec2(-pull.x, pull.y)) * std::exp(-1.8f * dt);
        place += speed * dt;
        // Places are measured in units of the rim's radius, so length 1 is the rim.
        if (glm::length(place) <= 1) continue;
        place = glm::normalize(place);
        const float outward = glm::dot(place, speed);
        // Taking away 1.55 times the outward speed reverses it at 55%: 2 outwards becomes 1.1
        // inwards. Speed along the rim is kept.
        if (outward > 0) speed -= 1.55f * outward * place;
        speed += roll * Vec2(-place.y, place.x);
    }
}
