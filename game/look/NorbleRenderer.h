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

// Draws a creature: a soft jelly body with a face, which follows the motion of a NorbleBody and reacts to events. It
// updates after everything else, so it always shows the current physics state, which it never changes.
class NorbleRenderer final : public Component {
public:
    static constexpr float VisualScale = 1.22f; // drawn radius divided by the physics radius

    NorbleRenderer();
    ~NorbleRenderer() override;

    // Creates everything that is drawn. The other functions do nothing before this.
    void Init(NorbleBody& owner, const NorbleStyle& initialStyle);
    void SetStyle(const NorbleStyle& newStyle);
    void SetOutfit(const CosmeticLook& look);
    // Shows a ring on the ground in the team's colour, or hides it.
    void SetTeamColor(std::optional<Color> color);
    void SetStarEyes(bool on);
    // Resets all movement; the creature pops in again.
    void ResetVisual();

    // Reactions to events. Directions lie on the ground plane, and impacts are closing speeds.
    void OnBump(Vec2 toContact, float impact, bool burst);
    void Poke(Vec2 toContact, float strength); // dents the jelly
    void Burst(Vec2 away, float impact);       // splashes off drops, which crawl back later
    void Hop(float speed);
    void Cheer(float seconds);
    void OnDash(Vec2 direction);
    void DropIn(float height);
    void Explode();
    void OnFallStart();
    void OnFallComplete();

    // Makes the face look in this direction instead of the way the creature moves.
    std::optional<Vec2> LookOverride;

    NorbleBody* Body() const { return body.Get(); }
    const NorbleStyle& Style() const { return style; }
    const CosmeticLook& Outfit() const;
    SceneObject* VisualRoot() const { return root.Get(); }
    float VisualRadius() const;
    bool IsHappy() const;
    bool IsAirborne() const { return hopHeight > 0 || hopSpeed > 0; }
    bool StarEyes() const;

    // The jelly's current shape, relative to VisualRoot.
    float CurrentHeight() const { return jelly.Height(); }
    float HeightSquash() const { return jelly.HeightSquash(); }
    Vec2 Lean() const { return jelly.LeanNow(); }
    Vec3 TopLocal() const;
    Vec3 SurfacePoint(float azimuth, float latitude) const { return jelly.SurfacePoint(azimuth, latitude); }
    void SurfaceFrame(float azimuth, float latitude, Vec3& position, Vec3& normal) const {
        jelly.SurfaceFrame(azimuth, latitude, position, normal);
    }
    // How far the hat rises above the creature's top.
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
    Vec3 Foot() const; // position of the creature's foot in the world
    Vec3 Inside(float heightShare) const;
    void Splash();

    Ref<NorbleBody> body;
    NorbleStyle style;
    JellyBody jelly;
    int number; // number of the creature, in order of creation

    std::unique_ptr<Material> bodyMaterial, teamMaterial;
    std::unique_ptr<Mesh> bodyMesh, markerMesh, arrowMesh, teamMesh, teamLineMesh;
    std::unique_ptr<NorbleFace> face;
    std::unique_ptr<NorbleOutfit> outfit;
    std::unique_ptr<NorbleDroplets> droplets;
    Ref<SceneObject> root, shadow, marker, arrow, teamRing, teamLine;
    Ref<MeshRenderer> bodyRenderer;
    Ref<TrailRenderer> trail;

    float clock = 0, phase = 0;             // animation time and offset in seconds
    float volume = 1, flash = 0, popIn = 1; // progress or strength of effects, 0..1
    float arrowFor = 0, happyFor = 0;       // remaining seconds
    bool hasTeam = false;
    float hopHeight = 0, hopSpeed = 0;
    std::optional<float> splashedAt; // the body's FallTime at the splash
};
