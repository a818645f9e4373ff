#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "game/core/InputBridge.h"

#include <array>
#include <vector>

class HudView;
class NorbleBody;

// Steers the player's creature with touch, mouse and keyboard. The first finger that doesn't touch a button becomes a
// joystick, centred where it went down. A flick makes the creature dash, and holding the finger still makes it thin.
class PlayerController {
public:
    // Lengths are fractions of the picture's shorter side.
    float JoystickRadius = 0.11f;
    float DeadZone = 0.14f;     // joystick movement to ignore, as a fraction of its radius
    float ThinHoldTime = 0.32f; // seconds to hold a finger still to become thin
    float ThinMaxTravel = 0.025f;
    float FlickMaxTime = 0.25f; // longest flick, in seconds from press to release
    float FlickMinDistance = 0.07f;
    float DragFlickSpeed = 3.2f; // speed per second for a flick without lifting the finger
    float DragFlickMinDistance = 0.1f;

    explicit PlayerController(HudView& shownOn) : hud(&shownOn) {}

    Ref<NorbleBody> Body; // the creature being steered, or null

    void Tick(float unscaledDt);
    void RequestDash(Vec2 direction); // direction of the dash; zero for the current one
    void RequestAbility() { abilityQueued = true; }
    // Cancels all input in progress. Fingers that are on the screen now are ignored until they are lifted.
    void Cancel();

private:
    struct Trace {
        Vec2 Position{0.0f};
        double Time = 0;
    };
    struct Joystick {
        bool Active = false;
        int Pointer = 0;
        Vec2 Base{0.0f}, Position{0.0f};
        double DownTime = 0;
        float MaxTravel = 0; // how far the finger moved from its start, in pixels
        bool Thin = false;   // the creature is thin until the finger is lifted
    };

    void ReadPointer(const PointerSample& pointer);
    bool Owns(const PointerSample& pointer) const { return stick.Active && pointer.Id == stick.Pointer; }
    void Begin(const PointerSample& pointer);
    void Move(Vec2 position);
    void End(Vec2 position);
    void Flick(Vec2 way, float pause);
    void Steer(Vec2 aim, bool thin);
    void ShowControls();

    void Remember(Vec2 position);
    const Trace* Before(float seconds) const; // the finger's position that long ago; null if unknown

    HudView* hud;
    std::vector<int> ignored; // pointers that were pressed on a button, ignored until they are released
    Joystick stick;
    std::array<Trace, 8> traces; // the latest positions of the finger, oldest first
    std::size_t traceCount = 0;
    Vec2 move{0.0f};
    Vec2 dashDirection{0.0f};
    bool dashQueued = false, abilityQueued = false;
    float flickPause = 0; // seconds until the next flick is recognised
    float unit = 1;       // length of the picture's shorter side in pixels
    double now = 0;
};
