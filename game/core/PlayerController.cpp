#include "game/core/PlayerController.h"

#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleBody.h"
#include "game/core/Plane.h"
#include "game/hud/HudView.h"
#include "game/ui/UiRoot.h"

#include <algorithm>

namespace {
constexpr float ReleaseFlickPause = 0.2f, DragFlickPause = 0.35f; // seconds without flicks after each one
constexpr float DragFlickWindow = 0.08f;                          // seconds over which a flick's speed is measured
constexpr float DragFlickDelay = 0.1f;                            // seconds after the press before a drag can flick
constexpr float ShortestFrame = 0.016f, ShortestTrace = 0.02f;    // lower limits in seconds, to get safe speeds

bool IsSet(Vec2 direction) { return Plane::LengthSquared(direction) > 0.01f; }
} // namespace

void PlayerController::Tick(float unscaledDt) {
    unit = static_cast<float>(std::max(1, std::min(Display::Width(), Display::Height())));
    now = Clock::UnscaledTime();
    if (flickPause > 0) flickPause -= unscaledDt;

    bool seen = false;
    for (const PointerSample& pointer : InputBridge::Pointers()) {
        seen |= Owns(pointer);
        ReadPointer(pointer);
        seen |= Owns(pointer);
    }
    if (stick.Active && !seen) End(stick.Position);

    const Vec2 keys = InputBridge::KeyboardMove();
    const Vec2 aim = IsSet(keys) ? glm::normalize(keys) : move;
    if (InputBridge::DashPressed()) RequestDash(aim);
    if (InputBridge::AbilityPressed()) RequestAbility();
    if (Body) Steer(aim, stick.Thin || InputBridge::ThinHeld());
    dashQueued = abilityQueued = false;
    ShowControls();
}

void PlayerController::ReadPointer(const PointerSample& pointer) {
    if (pointer.Pressed && !Owns(pointer)) {
        std::erase(ignored, pointer.Id);
        if (UiRoot::IsPointerOverUi(pointer.Start)) {
            if (!pointer.Released) ignored.push_back(pointer.Id);
            return;
        }
        if (!stick.Active) Begin(pointer);
    }
    if (std::find(ignored.begin(), ignored.end(), pointer.Id) != ignored.end()) {
        if (!pointer.Down || pointer.Released) std::erase(ignored, pointer.Id);
    } else if (Owns(pointer)) {
        if (pointer.Down && !pointer.Released)
            Move(pointer.Position);
        else
            End(pointer.Position);
    }
}

void PlayerController::Begin(const PointerSample& pointer) {
    stick = {.Active = true, .Pointer = pointer.Id, .Base = pointer.Start, .Position = pointer.Start, .DownTime = now};
    traceCount = 0;
    move = Vec2(0.0f);
    Remember(pointer.Start);
}

void PlayerController::Move(Vec2 position) {
    const auto held = static_cast<float>(now - stick.DownTime);
    stick.Position = position;
    stick.MaxTravel = std::max(stick.MaxTravel, Plane::Distance(stick.Base, position));
    if (held > ThinHoldTime && stick.MaxTravel < ThinMaxTravel * unit) stick.Thin = true;

    Remember(position);
    if (const Trace* before = flickPause <= 0 && held > DragFlickDelay ? Before(DragFlickWindow) : nullptr) {
        const Vec2 way = position - before->Position;
        const float distance = glm::length(way) / unit;
        const float seconds = std::max(static_cast<float>(now - before->Time), ShortestFrame);
        if (distance / seconds > DragFlickSpeed && distance > DragFlickMinDistance) {
            Flick(way, DragFlickPause);
            traceCount = 0;
            Remember(position);
        }
    }

    const Vec2 offset = position - stick.Base;
    const float length = glm::length(offset), push = std::min(length / (JoystickRadius * unit), 1.0f);
    move = push > DeadZone ? offset / length * ((push - DeadZone) / (1 - DeadZone)) : Vec2(0.0f);
}

void PlayerController::End(Vec2 position) {
    const Vec2 way = position - stick.Base;
    if (flickPause <= 0 && now - stick.DownTime < FlickMaxTime && glm::length(way) > FlickMinDistance * unit)
        Flick(way, ReleaseFlickPause);
    stick = {};
    traceCount = 0;
    move = Vec2(0.0f);
}

void PlayerController::Flick(Vec2 way, float pause) {
    RequestDash(glm::normalize(way));
    flickPause = pause;
}

void PlayerController::RequestDash(Vec2 direction) {
    dashDirection = direction;
    dashQueued = true;
}

void PlayerController::Steer(Vec2 aim, bool thin) {
    const bool acts = Body->CanAct();
    Body->MoveInput = acts ? aim : Vec2(0.0f);
    Body->WantsThin = acts && thin;
    if (!acts) return;
    const Vec2 ahead = IsSet(aim) ? aim : Body->Facing;
    if (dashQueued) Body->TryDash(IsSet(dashDirection) ? dashDirection : ahead);
    if (abilityQueued) Body->TryAbility(ahead);
}

void PlayerController::ShowControls() {
    if (stick.Active)
        hud->Joystick().ShowActive(stick.Base, stick.Position, JoystickRadius * unit, stick.Thin);
    else
        hud->Joystick().ShowIdle();
    hud->SetDashCooldown(Body ? Body->DashCooldownFraction() : 0);
    if (Body) hud->SetAbilityState(Body->Ability.get());
}

void PlayerController::Cancel() {
    stick = {};
    traceCount = 0;
    move = Vec2(0.0f);
    dashQueued = abilityQueued = false;
    ignored.clear();
    for (const PointerSample& pointer : InputBridge::Pointers())
        if (pointer.Down) ignored.push_back(pointer.Id);
    if (Body) {
        Body->MoveInput = Vec2(0.0f);
        Body->WantsThin = false;
    }
    hud->Joystick().ShowIdle();
}

void PlayerController::Remember(Vec2 position) {
    if (traceCount == traces.size()) {
        std::move(traces.begin() + 1, traces.end(), traces.begin());
        --traceCount;
    }
    traces[traceCount++] = {position, now};
}

const PlayerController::Trace* PlayerController::Before(float seconds) const {
    if (traceCount < 2) return nullptr;
    std::size_t index = traceCount - 1;
    while (index > 0 && now - traces[index].Time < seconds) --index;
    return now - traces[index].Time > ShortestTrace ? &traces[index] : nullptr;
}
