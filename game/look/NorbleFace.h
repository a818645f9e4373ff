#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "game/look/FaceAtlas.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class Mesh;
class MeshRenderer;
class NorbleRenderer;
class SceneObject;

// Eyes, mouth and blush: small pictures that ride on the moving jelly. They blink, look where the creature goes, and
// show how it fares.
class NorbleFace {
public:
    explicit NorbleFace(SceneObject& parent);
    ~NorbleFace();

    EyeDesign Eyes = EyeDesign::Classic;
    MouthDesign Mouth = MouthDesign::Smile;
    bool StarEyes = false;

    void Reset();
    void Surprise(float seconds) { surprisedFor = std::max(surprisedFor, seconds); }
    void SetSortingOrder(int order);
    // The look is a plane direction, at most of length 1.
    void Tick(float dt, const NorbleRenderer& owner, Vec2 targetLook);

    // Where the face points now: an azimuth, and rings above its usual place.
    float Azimuth() const { return azimuth; }
    float LatitudeOffset() const { return latitudeOffset; }

private:
    struct Mood {
        float Radius;
        bool IsHappy, IsSurprised, IsFalling, IsDashing;
        float Open; // of the eyes
    };
    struct Patch {
        FaceAtlas::Cell Cell;
        float Width, Height;
        float Turn = 0; // degrees
    };
    struct Pupil {
        Vec2 Place, Speed; // within the eye, whose radius is 1
    };

    float Blink(float dt);
    Patch EyeFor(const Mood& mood) const;
    Patch MouthFor(const Mood& mood) const;
    void RollPupils(float dt, Vec3 place);
    void Add(const NorbleRenderer& owner, const Patch& patch, float atAzimuth, float latitude, bool isMirrored = false,
             float alpha = 1, float lift = 0.012f);
    void Show();

    std::unique_ptr<Mesh> mesh;
    Ref<MeshRenderer> renderer;
    std::vector<Vec3> places;
    std::vector<Vec2> uvs, shownUvs;
    std::vector<Color> colors, shownColors;
    std::vector<std::uint32_t> triangles;

    float azimuth, latitudeOffset = 0;
    Vec2 look{0.0f};
    float untilBlink, blink = -1; // the share of a blink that is over; below 0 there is none
    float surprisedFor = 0, clock = 0;
    std::array<Pupil, 2> pupils; // the left one first
    Vec3 lastPlace{0.0f}, lastSpeed{0.0f};
    bool hasLast = false;
};
