#pragma once

#include "engine/base/Math.h"
#include "game/core/Minigame.h"

#include <memory>

class NorbleBody;
class NorbleWorld;

enum class BotMode { Sumo, Passive, Planner };

// Steers one creature. It doesn't change the physics directly: it writes the move input and asks the body to dash or
// use its ability, as a player would.
class BotBrain final : public INorbleDriver {
public:
    // Game time until which bots make no attack dashes, so that nobody is hit before they could move.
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
    bool GroundSafety = false; // keeps the bot from running off the ground, whatever its planner decides

    bool AttackDash(Vec2 direction);
    void GoTo(Vec2 point, float speed); // goes to a point, slowing down near it
    void RunTo(Vec2 point);             // runs to a point at full speed all the way
    bool PathSafe(Vec2 from, Vec2 direction, float distance) const;
    bool DashSafe(Vec2 direction, bool mayGamble);
    NorbleBody* NearestRival(float maxDistance) const;
    NorbleBody* Threat() const;
    bool Dodge(NorbleBody* threat, Vec2 prefer, bool dash);
    bool UseAbility(NorbleBody* rival, Vec2 goal, bool threatened);
    static Vec2 Rotate(Vec2 vector, float degrees);

private:
    // The bot's position on a round arena.
    struct Footing {
        Vec2 Center;
        float Radius; // radius of the safe area
        Vec2 Outward; // direction away from the centre
        float Distance;
        float Margin; // distance to the edge at which the bot turns back; cautious bots keep more
        bool NearEdge() const { return Distance > Radius - Margin; }
        float ToEdge() const { return Radius - Distance; }
    };

    void Think();
    void ThinkSumo();
    void ThinkPassive();
    bool ThinkAbility(const Footing& footing);
    bool WaveWorthIt(const Footing& footing) const;
    bool ThrowBlackHole(const Footing& footing);
    bool Charge(const Footing& footing);
    void RetreatFromEdge(const Footing& footing);
    bool DodgeSumoThreat(const Footing& footing);
    bool AttackTarget(const Footing& footing, Vec2 away);
    void ApproachFromBehind(const Footing& footing, Vec2 away);
    void KeepInside();
    void GroundReflex();
    void Escape(Vec2 position);
    bool SafeStep(Vec2 position, Vec2 direction, float look) const;
    NorbleBody* FindThreat(Vec2 position) const;
    NorbleBody* NearestEnemy(Vec2 position, float maxDistance) const;
    // Direction across the threat's path, on the side that is closer to the preferred direction.
    Vec2 Sidestep(const NorbleBody& threat, Vec2 prefer) const;
    Vec2 Misaimed(Vec2 aim, float degrees) const; // turns the aim by a random error, smaller for skilled bots
    void PickTarget(const Footing& footing);
    void Wander(Vec2 center, float radius, float speed);
    bool IsDashSafe(const Footing& footing, Vec2 aim, float distanceToTarget) const;
    void Steer(Vec2 direction, float magnitude);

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
    Ref<NorbleBody> target;
    Vec2 wanderPoint;
};
