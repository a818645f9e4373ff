#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "game/look/JellyBody.h"
#include "game/look/NorbleStyle.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <memory>
#include <optional>

class Material;
class Mesh;
class MeshRenderer;
class NorbleBody;
class NorbleDroplets;
class NorbleFace;
class NorbleOutfit;
class TrailRenderer;

// The drawn look of one creature: soft jelly with a face that follows its body's motion and answers what happens to
// it. It moves after all updates, so it is never behind the physics, and changes nothing there.
class NorbleRenderer final : public Component {
public:
    static constexpr float VisualScale = 1.22f; // drawn radius over that of the physics

    NorbleRenderer();
    ~NorbleRenderer() override;

    // Until then there is nothing to see, and nothing below does anything.
    void Init(NorbleBody& owner, const NorbleStyle& initialStyle);
    void SetStyle(const NorbleStyle& newStyle);
    void SetOutfit(const CosmeticLook& look);
    // A ring on the ground in the team's colour; none hides it.
    void SetTeamColor(std::optional<Color> color);
    void SetStarEyes(bool on);
    // At rest; it pops in again.
    void ResetVisual();

    // What happens to it. Directions are those of the ground; impacts are closing speeds.
    void OnBump(Vec2 toContact, float impact, bool burst);
    void Poke(Vec2 toContact, float strength); // dents the jelly
    void Burst(Vec2 away, float impact);       // drops splash off and crawl back
    void Hop(float speed);
    void Cheer(float seconds);
    void OnDash(Vec2 direction);
    void DropIn(float height);
    void Explode();
    void OnFallStart();
    void OnFallComplete();

    // Where the face looks, instead of where the creature goes.
    std::optional<Vec2> LookOverride;

    NorbleBody* Body() const { return body.Get(); }
    const NorbleStyle& Style() const { return style; }
    const CosmeticLook& Outfit() const;
    SceneObject* VisualRoot() const { return root.Get(); }
    float VisualRadius() const;
    bool IsHappy() const;
    bool IsAirborne() const { return hopHeight > 0 || hopSpeed > 0; }
    bool StarEyes() const;

    // Of the jelly as it is now, relative to the visual root.
    float CurrentHeight() const { return jelly.Height(); }
    float HeightSquash() const { return jelly.HeightSquash(); }
    Vec2 Lean() const { return jelly.LeanNow(); }
    Vec3 TopLocal() const;
    Vec3 SurfacePoint(float azimuth, float latitude) const { return jelly.SurfacePoint(azimuth, latitude); }
    void SurfaceFrame(float azimuth, float latitude, Vec3& position, Vec3& normal) const {
        jelly.SurfaceFrame(azimuth, latitude, position, normal);
    }
    // How far a worn hat reaches above the top.
    float HatHeight() const;

    void LateUpdate() override;

    static void ResetStatics();

private:
    struct Pose {
        float Size = 1, Sink = 0, Rise = 0, Stretch = 1;
        Quat Turn{1, 0, 0, 0};
    };

    void BuildPlayerMarks();
    void BuildBody();
    void BuildTrail();
    void UploadShape();

    void SimulateHop(float dt);
    void SimulateJelly(float dt);
    Pose FallingPose();
    void Place();
    void PlaceOnGround(const Pose& pose);
    void PlaceArrow(float rise);
    void Sort();
    Vec2 ComputeLook() const;

    bool IsFalling() const;
    Vec3 Foot() const; // in the world
    Vec3 Inside(float heightShare) const;
    void Splash();

    Ref<NorbleBody> body;
    NorbleStyle style;
    JellyBody jelly;
    int number; // in order of creation

    std::unique_ptr<Material> bodyMaterial, teamMaterial;
    std::unique_ptr<Mesh> bodyMesh, markerMesh, arrowMesh, teamMesh, teamLineMesh;
    std::unique_ptr<NorbleFace> face;
    std::unique_ptr<NorbleOutfit> outfit;
    std::unique_ptr<NorbleDroplets> droplets;
    Ref<SceneObject> root, shadow, marker, arrow, teamRing, teamLine;
    Ref<MeshRenderer> bodyRenderer;
    Ref<TrailRenderer> trail;

    float clock = 0, phase = 0;             // seconds
    float volume = 1, flash = 0, popIn = 1; // shares
    float arrowFor = 0, happyFor = 0;       // seconds
    bool hasTeam = false;
    float hopHeight = 0, hopSpeed = 0;
    std::optional<float> splashedAt; // fall time
};
