#pragma once

#include "engine/base/Math.h"
#include "game/core/Minigame.h"

#include <memory>

class NorbleBody;
class NorbleWorld;

enum class BotMode { Sumo, Passive, Planner };

// Steers one creature by computer. It never touches physics: it writes the move input and asks the body
// for dashes and the ability, as a player would.
class BotBrain final : public INorbleDriver {
public:
    // Attack dashes wait until this game time: nobody wants to be hit before he moved.
    static double OpeningGraceUntil;
    static void ResetStatics();

    BotBrain(NorbleBody& body, NorbleWorld& world, IArenaInfo* arena, BotMode mode, float skill);
    BotBrain(NorbleBody& body, NorbleWorld& world, Minigame* game, std::unique_ptr<IBotPlanner> planner, float skill);

    void Drive(float dt) override;

    NorbleBody& Body() const { return *self; }
    NorbleWorld& World() const { return *world; }
    Minigame* Game() const { return game; }
    float Skill() const { return skill; }
    float Aggression() const { return aggression; }
    float Caution() const { return caution; }
    bool Hesitating() const { return idleTimer > 0; }
    Vec2 MoveDir() const { return moveDir; }
    void SetMoveDir(Vec2 direction);
    float MoveMag() const { return moveMag; }
    void SetMoveMag(float magnitude) { moveMag = Clamp01(magnitude); }
    bool Thin = false;
    bool GroundSafety = false; // the reflex that keeps a planner's bot on the ground

    bool AttackDash(Vec2 direction);
    void GoTo(Vec2 point, float speed);
    bool PathSafe(Vec2 from, Vec2 direction, float distance) const;
    bool DashSafe(Vec2 direction, bool mayGamble);
    NorbleBody* NearestRival(float maxDistance) const;
    NorbleBody* Threat() const;
    bool Dodge(NorbleBody* threat, Vec2 prefer, bool dash);
    bool UseAbility(NorbleBody* rival, Vec2 goal, bool threatened);
    static Vec2 Rotate(Vec2 vector, float degrees);

private:
    void ThinkSumo();
    void ThinkPassive();
    bool ThinkAbility(Vec2 position, Vec2 center, float radius, Vec2 outward, float distance, float margin);
    void GroundReflex();
    void Escape(Vec2 position);
    bool SafeStep(Vec2 position, Vec2 direction, float look) const;
    NorbleBody* FindThreat(Vec2 position) const;
    NorbleBody* NearestEnemy(Vec2 position, float maxDistance) const;
    void PickTarget(Vec2 position, Vec2 center, float radius);
    void Wander(Vec2 center, float radius, float speed);
    bool IsDashSafe(Vec2 position, Vec2 aim, float distanceToTarget, Vec2 center, float radius) const;

    NorbleBody* self;
    NorbleWorld* world;
    IArenaInfo* arena;
    BotMode mode;
    float skill, aggression, caution;
    Vec2 home;
    Minigame* game = nullptr;
    std::unique_ptr<IBotPlanner> planner;
    float thinkTimer = 0, retargetTimer = 0, idleTimer = 0;
    Vec2 moveDir{0.0f};
    float moveMag = 0;
    NorbleBody* target = nullptr;
    Vec2 wanderPoint;
};
