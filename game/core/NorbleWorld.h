#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"

#include <memory>
#include <vector>

class AbilityZone;
class NorbleBody;
class Obstacle;
class Pushable;

// The 2D physics of all arenas. It moves circles, resolves their collisions, decides who hit whom, and raises events.
// An impact is the speed at which two things approach each other before they bounce, in units per second.
class NorbleWorld {
public:
    NorbleWorld();
    ~NorbleWorld();
    NorbleWorld(const NorbleWorld&) = delete;
    NorbleWorld& operator=(const NorbleWorld&) = delete;

    std::vector<NorbleBody*> Norbles; // bodies are tested against each other in this order
    std::vector<Pushable*> Pushables;
    std::vector<Rect> Walls;
    std::vector<std::unique_ptr<AbilityZone>> Zones;
    std::vector<Obstacle*> Obstacles; // obstacles are owned by the game mode
    bool ThinSqueeze = false;         // thin bodies have half their radius against walls and obstacles

    float NorbleRestitution = 0.45f, DashRestitution = 0.85f, WallRestitution = 0.55f, PushableRestitution = 0.6f;
    float DashPushBonus = 0.12f;                   // additional knockback per unit of impact
    float StunBase = 0.2f, StunPerImpact = 0.014f; // seconds of stun: base value, and more per unit of impact
    float BurstImpact = 9.5f;

    Event<NorbleBody&, NorbleBody&, float, bool> NorbleImpact; // raised with the impact, and whether it was very hard
    Event<NorbleBody&, float> WallImpact;
    Event<NorbleBody&, NorbleBody&> ShieldBlocked;          // raised with the shield's holder and the attacker
    Event<NorbleBody&, NorbleBody&, float, bool> NorbleHit; // attacker, victim, impact, and whether it was very hard
    Event<NorbleBody&, Obstacle&, float> ObstacleImpact;
    Event<Pushable&, NorbleBody&, float> PushableTouched;
    Event<AbilityZone&> ZoneAdded;

    void Add(NorbleBody& body);
    AbilityZone& AddZone(std::unique_ptr<AbilityZone> zone);
    void Clear();
    void Step(float dt);
    void TickZonesOnly(float dt); // for network clients, where the host does the physics

private:
    // Positions and radii of the props in separate arrays, so that groups of distant props can be skipped quickly.
    struct PropRows {
        std::vector<float> X, Y, Radius;
        void Read(const std::vector<Pushable*>& props);
        void Read(std::size_t index, const Pushable& prop);
    };
    // Calls meet with the index of every prop that may touch the circle, starting from a given index.
    template <class Meet> void ForNearProps(std::size_t from, const Vec2& place, float radius, Meet meet);

    void ApplyZones(float step);
    void ResolveNorblePairs();
    void ResolvePair(NorbleBody& a, NorbleBody& b);
    void ResolveNorblePushables();
    void ResolvePushablePairs();
    void ResolveWalls();
    void ResolveObstacles();
    void AgeZones(float dt);
    float ContactRadius(const NorbleBody& body) const;

    PropRows rows;
};
