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

// A creature's eyes, mouth and blush: small pictures that move with the jelly surface. They blink, look where the
// creature goes, and show its mood.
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
    // targetLook is a direction on the ground, with a length of at most 1.
    void Tick(float dt, const NorbleRenderer& owner, Vec2 targetLook);

    // Where the face points at the moment: an angle in radians, and how far it is above its usual latitude.
    float Azimuth() const { return azimuth; }
    float LatitudeOffset() const { return latitudeOffset; }

private:
    struct Mood {
        float Radius;
        bool IsHappy, IsSurprised, IsFalling, IsDashing;
        float Open; // how far the eyes are open, 0..1
    };
    struct Patch {
        FaceAtlas::Cell Cell;
        float Width, Height;
        float Turn = 0; // rotation of the picture in degrees
    };
    struct Pupil {
        Vec2 Place, Speed; // pupil position and speed, for an eye with radius 1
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
    float untilBlink, blink = -1; // progress of a blink, 0..1; below 0 when not blinking
    float surprisedFor = 0, clock = 0;
    std::array<Pupil, 2> pupils; // pupils of the left and the right eye
    Vec3 lastPlace{0.0f}, lastSpeed{0.0f};
    bool hasLast = false;
};
