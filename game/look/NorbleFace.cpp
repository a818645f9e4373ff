#include "game/look/NorbleFace.h"

#include "engine/base/Random.h"
#include "engine/render/Drawable.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/look/JellyBody.h"
#include "game/look/NorbleRenderer.h"
#include "game/scene/RenderKit.h"
#include "game/ui/effects/UiAnim.h"

#include <cmath>

using Cell = FaceAtlas::Cell;

namespace {
// Where the parts of the face sit: latitudes on the body, see JellyBody.
constexpr float EyeLatitude = 4.3f, MonsterLatitude = 4.45f, MouthLatitude = 3.25f, BlushLatitude = 3.5f;
constexpr float EyeSpread = 0.72f; // angle between the eyes, in radians
constexpr float LookSharpness = 8, LookTurn = 0.8f, LookRise = 0.9f;
constexpr float BlinkTime = 0.14f, SleepyBlinkTime = 0.3f, NearlyShut = 0.1f;
constexpr float PupilReach = 0.42f; // how far pupils can move, as a fraction of the eye's width
constexpr float PupilLift = 0.0264f;
constexpr float Thinnest = 0.005f; // smallest width and height at which a part of the face is drawn
constexpr std::size_t UsualCorners = 48;

// An eye's usual picture. Sizes are multiples of the standard one.
struct EyeRecipe {
    Cell Picture;
    float Width = 1, Height = 1;
    bool IsRound = false; // whether the eye keeps its proportions, so that its height depends on its width
};
EyeRecipe RecipeOf(EyeDesign design, bool starry) {
    switch (design) {
    case EyeDesign::Dot:
        return {Cell::EyeDot, 0.95f, 0.95f};
    case EyeDesign::Sparkle:
        return {Cell::EyeSparkle, 1.08f, 1.08f};
    case EyeDesign::Cat:
        return {Cell::EyeCat, 1.05f, 0.92f};
    case EyeDesign::Sleepy:
        return {Cell::EyeSleepy};
    case EyeDesign::Lashes:
        return {Cell::EyeLashes, 1.12f, 1.12f};
    case EyeDesign::Angry:
        return {Cell::EyeAngry, 1.05f, 1.05f};
    case EyeDesign::Heart:
        return {Cell::EyeHeart, 1.05f, 0.95f};
    case EyeDesign::Googly:
        return {Cell::EyeWhite, 1.12f, 1.12f, true};
    case EyeDesign::Monster:
        return {Cell::EyeMonster, 1.55f, 1.55f, true};
    case EyeDesign::Robot:
        return {Cell::EyeRobot};
    case EyeDesign::Button:
        return {Cell::EyeButton, 1.05f, 0.84f};
    case EyeDesign::Hypno:
        return {Cell::EyeHypno, 1.1f, 0.88f};
    case EyeDesign::Classic:
        break;
    }
    return {starry ? Cell::EyeStar : Cell::EyeOpen};
}

struct MouthRecipe {
    Cell Picture;
    float Width, Height, WhenHappy; // WhenHappy scales the width and height of a happy mouth
};
MouthRecipe RecipeOf(MouthDesign design, bool isHappy) {
    switch (design) {
    case MouthDesign::Big:
        return {Cell::MouthHappy, 1.05f, 1.05f, 1.15f};
    case MouthDesign::Cat:
        return {Cell::MouthCat, 1.05f, 1.05f, 1.25f};
    case MouthDesign::Grin:
        return {Cell::MouthGrin, 1.3f, 1.15f, 1.15f};
    case MouthDesign::Fangs:
        return {Cell::MouthFangs, 1.15f, 1.15f, 1.15f};
    case MouthDesign::Tongue:
        return {Cell::MouthTongue, 1.12f, 1.12f, 1.15f};
    case MouthDesign::Buck:
        return {Cell::MouthBuck, 1.08f, 1.08f, 1.15f};
    case MouthDesign::Shark:
        return {Cell::MouthShark, 1.35f, 1.2f, 1.15f};
    case MouthDesign::Kiss:
        return {Cell::MouthKiss, 1.08f, 1.08f, 1.15f};
    case MouthDesign::Smile:
        break;
    }
    return {isHappy ? Cell::MouthHappy : Cell::MouthSmile, 1, 1, 0.34f / 0.3f};
}

bool Blinks(EyeDesign design) {
    return design != EyeDesign::Googly && design != EyeDesign::Button && design != EyeDesign::Hypno;
}
// Whether eyes of this design look the same when the creature is happy.
bool KeepsEyesWhenHappy(EyeDesign design) {
    return design == EyeDesign::Heart || design == EyeDesign::Button || design == EyeDesign::Hypno;
}
bool IsDizzy(EyeDesign design, bool isFalling, bool isHappy) {
    const bool evenWhenHappy = design == EyeDesign::Heart || design == EyeDesign::Robot || design == EyeDesign::Button;
    return isFalling && design != EyeDesign::Hypno && (!isHappy || evenWhenHappy);
}
} // namespace

NorbleFace::NorbleFace(SceneObject& parent)
    : mesh(std::make_unique<Mesh>("NorbleFace")), azimuth(JellyBody::Front), untilBlink(Random::Range(1.5f, 4.0f)) {
    renderer = RenderKit::CreateMeshObject("Face", &parent, RenderKit::FaceMaterial(), 1002, mesh.get());
    for (Pupil& pupil : pupils) pupil = {{Random::Range(-0.2f, 0.2f), -0.4f}, Vec2(0.0f)};
    places.reserve(UsualCorners);
    uvs.reserve(UsualCorners);
    shownUvs.reserve(UsualCorners);
    colors.reserve(UsualCorners);
    shownColors.reserve(UsualCorners);
    triangles.reserve(UsualCorners * 3 / 2);
}

NorbleFace::~NorbleFace() = default;

void NorbleFace::Reset() {
    blink = -1;
    surprisedFor = 0;
    hasLast = false;
    look = Vec2(0.0f);
}

void NorbleFace::SetSortingOrder(int order) {
    if (renderer) renderer->SortingOrder = order;
}

// Returns how far the eyes are open, from 0 to 1.
float NorbleFace::Blink(float dt) {
    if (blink >= 0) {
        blink += dt / (Eyes == EyeDesign::Sleepy ? SleepyBlinkTime : BlinkTime);
        if (blink < 1) return Blinks(Eyes) ? std::max(std::abs(2 * blink - 1), NearlyShut) : 1.0f;
        blink = -1;
        untilBlink = Random::Range(2.0f, 5.0f);
    } else if ((untilBlink -= dt) <= 0) {
        blink = 0;
    }
    return 1;
}

void NorbleFace::Tick(float dt, const NorbleRenderer& owner, Vec2 targetLook) {
    clock += dt;
    look += (targetLook - look) * UiAnim::Share(LookSharpness, dt);
    if (surprisedFor > 0) surprisedFor -= dt;
    azimuth = JellyBody::Front + LookTurn * Clamp(look.x, -1, 1);
    latitudeOffset = LookRise * Clamp(look.y, -1, 1);

    const NorbleBody* body = owner.Body();
    const bool isHappy = owner.IsHappy();
    const Mood mood{.Radius = owner.VisualRadius(),
                    .IsHappy = isHappy,
                    .IsSurprised = surprisedFor > 0 && !isHappy,
                    .IsFalling = body && body->State == NorbleState::Falling,
                    .IsDashing = body && body->IsDashing(),
                    .Open = Blink(dt)};
    places.clear();
    uvs.clear();
    colors.clear();

    const Patch eye = EyeFor(mood);
    if (Eyes == EyeDesign::Monster) {
        Add(owner, eye, azimuth, latitudeOffset + MonsterLatitude);
    } else {
        const bool isGoogly = eye.Cell == Cell::EyeWhite;
        if (isGoogly && owner.VisualRoot()) RollPupils(dt, owner.VisualRoot()->WorldPosition());
        for (const float side : {-1.0f, 1.0f}) {
            const float at = azimuth + side * EyeSpread / 2, latitude = latitudeOffset + EyeLatitude;
            Add(owner, {eye.Cell, eye.Width, eye.Height, eye.Turn * side}, at, latitude,
                side < 0 && FaceAtlas::IsSided(eye.Cell));
            if (!isGoogly) continue;
            const Vec2 pupil = pupils[side < 0 ? 0 : 1].Place;
            const float size = 0.46f * eye.Width;
            Add(owner, {Cell::EyePupil, size, size},
                at + eye.Width * PupilReach * pupil.x / std::max(0.85f * mood.Radius, 0.01f),
                latitude + PupilReach * 1.2f * pupil.y, false, 1, PupilLift);
        }
    }
    Add(owner, MouthFor(mood), azimuth, latitudeOffset + MouthLatitude);
    const float blush = (isHappy ? 0.85f : 0.45f) * (Eyes == EyeDesign::Robot ? 0.4f : 1.0f);
    for (const float side : {-1.0f, 1.0f})
        Add(owner, {Cell::Blush, 0.28f * mood.Radius, 0.18f * mood.Radius}, azimuth + side * EyeSpread * 0.9f,
            latitudeOffset + BlushLatitude, false, blush);
    Show();
}

NorbleFace::Patch NorbleFace::EyeFor(const Mood& mood) const {
    const float excited = mood.IsSurprised || mood.IsFalling ? 1.15f : 1.0f;
    const float width = 0.4f * mood.Radius * excited;
    const float height = 0.5f * mood.Radius * excited * (mood.IsDashing ? 0.8f : 1.0f);
    const bool isSingle = Eyes == EyeDesign::Monster;

    if (IsDizzy(Eyes, mood.IsFalling, mood.IsHappy)) {
        const float size = isSingle ? 1.55f * width : width;
        return {Cell::EyeDizzy, size, isSingle ? size : height, clock * 720};
    }
    if (mood.IsHappy && !KeepsEyesWhenHappy(Eyes)) {
        if (isSingle) return {Cell::EyeHappy, 1.3f * width, 1.1f * height};
        return {Eyes == EyeDesign::Robot ? Cell::EyeRobotHappy : Cell::EyeHappy, width, height};
    }
    const EyeRecipe recipe = RecipeOf(Eyes, StarEyes);
    Patch eye{recipe.Picture, recipe.Width * width, recipe.Height * (recipe.IsRound ? width : height)};
    if (!mood.IsHappy) eye.Height *= mood.Open;
    if (Eyes == EyeDesign::Hypno) eye.Turn = clock * -220;
    if (Eyes == EyeDesign::Heart) {
        const float beat = 1 + (mood.IsHappy ? 0.16f : 0.08f) * std::pow(std::abs(std::sin(4.2f * clock)), 6.0f);
        eye.Width *= beat;
        eye.Height *= beat;
    }
    return eye;
}

NorbleFace::Patch NorbleFace::MouthFor(const Mood& mood) const {
    const float size = 0.3f * mood.Radius;
    if (mood.IsFalling) return {Cell::MouthWavy, size, size};
    if (mood.IsSurprised) return {Cell::MouthO, 0.2f * mood.Radius, 0.24f * mood.Radius};
    const MouthRecipe recipe = RecipeOf(Mouth, mood.IsHappy);
    const float scale = size * (mood.IsHappy ? recipe.WhenHappy : 1);
    return {recipe.Picture, recipe.Width * scale, recipe.Height * scale};
}

// Moves googly pupils: they hang down in the eyes, swing when the creature moves, and roll in opposite directions.
void NorbleFace::RollPupils(float dt, Vec3 place) {
    const Vec3 speed = hasLast && dt > 0 ? (place - lastPlace) / dt : Vec3(0.0f);
    Vec3 push = hasLast && dt > 0 ? (speed - lastSpeed) / dt : Vec3(0.0f);
    lastPlace = place;
    lastSpeed = speed;
    hasLast = true;
    if (const float strength = glm::length(push); strength > 80) push *= 80 / strength;

    const float kept = std::exp(-1.6f * dt);
    for (Pupil& pupil : pupils) {
        pupil.Speed += Vec2(-0.05f * push.x, -5.5f - 0.05f * (push.y + 0.4f * push.z)) * dt;
        pupil.Speed *= kept;
        pupil.Place += pupil.Speed * dt;
        const float out = glm::length(pupil.Place);
        if (out <= 1) continue;
        const Vec2 wall = pupil.Place / out;
        pupil.Place = wall;
        if (const float against = glm::dot(pupil.Speed, wall); against > 0) pupil.Speed -= 1.55f * against * wall;
        pupil.Speed += (&pupil == &pupils[0] ? 0.08f : -0.08f) * Vec2(-wall.y, wall.x);
    }
}

void NorbleFace::Add(const NorbleRenderer& owner, const Patch& patch, float atAzimuth, float latitude, bool isMirrored,
                     float alpha, float lift) {
    if (patch.Width < Thinnest || patch.Height < Thinnest) return;
    Vec3 place, normal;
    owner.SurfaceFrame(atAzimuth, latitude, place, normal);
    Vec3 right = glm::cross(normal, ::Up);
    right = glm::length(right) < 0.001f ? ::Right : glm::normalize(right);
    Vec3 up = Normalized(glm::cross(right, normal));
    if (patch.Turn != 0) {
        const Quat turn = glm::angleAxis(Radians(patch.Turn), normal);
        right = turn * right;
        up = turn * up;
    }
    const Rect area = FaceAtlas::UvRect(patch.Cell);
    for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
        places.push_back(place + normal * lift + right * (patch.Width * (corner.x - 0.5f))
                         + up * (patch.Height * (corner.y - 0.5f)));
        uvs.push_back(area.Min() + area.Size() * Vec2(isMirrored ? 1 - corner.x : corner.x, corner.y));
        colors.push_back(Color::White.WithAlpha(alpha));
    }
}

void NorbleFace::Show() {
    const bool hasNewCorners = places.size() != shownUvs.size();
    if (hasNewCorners) mesh->Clear();
    mesh->SetPositions(places);
    if (hasNewCorners) {
        triangles.clear();
        for (std::uint32_t first = 0; first < places.size(); first += 4)
            triangles.insert(triangles.end(), {first, first + 2, first + 1, first, first + 3, first + 2});
        mesh->SetTriangles(triangles);
    }
    if (uvs != shownUvs) mesh->SetUvs(shownUvs = uvs);
    if (colors != shownColors) mesh->SetColors(shownColors = colors);
    mesh->RecalculateBounds();
}
