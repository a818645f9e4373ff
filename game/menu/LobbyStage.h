#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/scene/LobbyShot.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class BotBrain;
class Camera;
class CameraRig;
class NorbleBody;
class NorbleRenderer;
class NorbleWorld;
class SumoArena;

// The island behind the menu: the player's creature ("hero") in front, and bots as guests that wander behind it. The
// hero reacts to taps and drags, previews what the player looks at in the menu, and celebrates rewards.
class LobbyStage final : public Component {
public:
    struct Guest {
        std::string_view NameKey, Style, Color; // Color: id of the creature's colour; empty: the default one
        int Level;
        Vec2 Spot;
    };
    static const std::array<Guest, 4> Guests;
    static constexpr Vec2 HeroSpot{0, -3};
    static constexpr float HeroScale = 1.2f;
    // The camera's tilt and field of view on the home screen, in degrees.
    static constexpr float HomePitch = 20, HomeFov = 30;
    static constexpr float HomeMinDistance = 9.8f, HomeMaxDistance = 16;

    // Creates the stage. `world` and `rig` must outlive it.
    static LobbyStage& Create(SceneObject& parent, NorbleWorld& world, CameraRig& rig);
    ~LobbyStage() override;

    // Call once per frame with the real seconds since the last one.
    void Tick(float dt);

    NorbleBody* Hero() const { return hero.Get(); }
    LobbyShot Shot() const { return shot; }
    Camera* Cam() const;

    // Change the look of the hero. Previews of a creature and of an outfit are independent, and each has its own End
    // function.
    void RefreshLook();
    void Preview(std::string_view classId, std::string_view colorId, int level, bool variant);
    void EndPreview();
    void PreviewOutfit(const CosmeticLook& outfit, bool react);
    void EndOutfitPreview();

    // Chooses the camera's shot, and sets the parts of the screen that the menu leaves free for the hero: fractions
    // from 0 to 1, starting at the bottom and at the left.
    void SetShot(LobbyShot newShot, bool instant = false);
    void SetHomeBand(float bottom, float top);
    void SetFocusArea(float left, float right);
    // The point just above the hero's head and hat where its name tag goes, in pixels from the lower left.
    Vec2 HeroTagScreenPoint() const;

    // Handles taps and drags that hit no control of the menu, in pixels.
    void OnTap(Vec2 point);
    void OnDrag(float delta);
    void OnDragEnd() { dragging = false; }

    void Celebrate(float seconds);
    void SetPartyMode(bool on);
    void Confetti();

    void Destroyed() override;

private:
    struct Look {
        std::string Class, Color; // ids of the previewed creature; Class is empty while there is none
        int Level = 0;
        bool Variant = false;
        bool operator==(const Look&) const = default;
        static Look OfPlayer();
    };

    void Build(NorbleWorld& physics, CameraRig& camera);
    NorbleBody& Spawn(std::string objectName, std::string_view nameKey, const Look& look, const CosmeticLook& outfit);
    void ApplyLook(const Look& look, bool react);
    void OnLookChanged();
    void ShowPlayer(bool react);
    void FitHat();
    void LookToward(Vec2 point, Vec2 center);

    void Sparkle(float dt);
    void TickGuests(float dt);
    void TickHero(float dt);
    void Idle(NorbleRenderer& look, float dt);
    void Glance(NorbleRenderer& look, float dt);
    void Turn(float dt);

    // Defined in LobbyCamera.cpp: where the camera is, and where the hero appears on the screen.
    void ApplyShot(bool instant);
    float HomeFraming(Vec3 heroWorld, Vec3& aim) const; // returns the camera distance at which the hero fits
    // How far to either side a guest can go before it leaves the picture of the home shot.
    float HomeReach(const NorbleBody& guest) const;
    // In the wardrobe, lets a guest step out from behind the hero, where its hat would seem to be the hero's.
    void StepAside(NorbleBody& guest, float dt) const;
    Vec2 HeroScreenPoint(float& radiusPixels) const;
    NorbleRenderer* HeroLook() const;

    NorbleWorld* world = nullptr;
    CameraRig* rig = nullptr;
    Ref<SumoArena> arena;
    Ref<NorbleBody> hero;
    std::vector<Ref<NorbleBody>> guests;
    std::vector<std::unique_ptr<BotBrain>> brains;

    LobbyShot shot = LobbyShot::Home;
    // Seconds until the hero's next move, the end of its glance, a guest's next hop, and the next glitter.
    float idleTimer = 1.2f, lookTimer = 0, guestHopTimer = 2, sparkleTimer = 0;
    float pushIn = 0;                 // how far the camera has moved in during matchmaking, 0 to 1
    float spin = 0, spinVelocity = 0; // rotation of the hero in degrees, and its speed in degrees per second
    bool dragging = false;

    Look preview;
    bool previewingOutfit = false;
    CosmeticLook previewOutfit;

    float focusLeft = 0, focusRight = 0.48f;
    float homeBottom = 0.24f, homeTop = 0.78f;
    Vec3 homeEye{0.0f}; // camera position of the home shot
};
