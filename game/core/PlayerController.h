#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "game/core/InputBridge.h"

#include <array>
#include <vector>

class HudView;
class NorbleBody;

// Turns fingers, mouse and keys into what one creature does. The first free touch is a joystick around the place where
// it went down; a flick dashes, a still finger squeezes thin.
class PlayerController {
public:
    // Lengths are shares of the picture's shorter side.
    float JoystickRadius = 0.11f;
    float DeadZone = 0.14f;     // share of the radius
    float ThinHoldTime = 0.32f; // seconds that a finger holds still
    float ThinMaxTravel = 0.025f;
    float FlickMaxTime = 0.25f; // seconds from press to release
    float FlickMinDistance = 0.07f;
    float DragFlickSpeed = 3.2f; // per second, without lifting the finger
    float DragFlickMinDistance = 0.1f;

    explicit PlayerController(HudView& shownOn) : hud(&shownOn) {}

    Ref<NorbleBody> Body; // none while nobody is to be steered

    void Tick(float unscaledDt);
    void RequestDash(Vec2 direction); // none: where it moves or looks
    void RequestAbility() { abilityQueued = true; }
    // Drops everything that goes on. Fingers that rest on the screen now don't steer until they come back.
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
        float MaxTravel = 0; // pixels
        bool Thin = false;   // stays until the finger lifts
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
    const Trace* Before(float seconds) const; // where the finger was then

    HudView* hud;
    std::vector<int> ignored; // pointers that began on a button, until they lift
    Joystick stick;
    std::array<Trace, 8> traces; // the oldest first
    std::size_t traceCount = 0;
    Vec2 move{0.0f};
    Vec2 dashDirection{0.0f};
    bool dashQueued = false, abilityQueued = false;
    float flickPause = 0; // seconds until the next flick counts
    float unit = 1;       // the picture's shorter side, pixels
    double now = 0;
};
