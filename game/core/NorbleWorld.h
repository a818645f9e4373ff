#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"

#include <memory>
#include <vector>

class AbilityZone;
class NorbleBody;
class Obstacle;
class Pushable;

// The flat physics of every arena: it moves circles, pushes them apart, decides who hit whom, and tells.
// Impact is the closing speed along the contact before the bounce, in units per second.
class NorbleWorld {
public:
    NorbleWorld();
    ~NorbleWorld();
    NorbleWorld(const NorbleWorld&) = delete;
    NorbleWorld& operator=(const NorbleWorld&) = delete;

    std::vector<NorbleBody*> Norbles; // the order of the pair tests
    std::vector<Pushable*> Pushables;
    std::vector<Rect> Walls;
    std::vector<std::unique_ptr<AbilityZone>> Zones;
    std::vector<Obstacle*> Obstacles; // owned by the mode
    bool ThinSqueeze = false;         // thin bodies have half their radius against walls and obstacles

    float NorbleRestitution = 0.45f, DashRestitution = 0.85f, WallRestitution = 0.55f, PushableRestitution = 0.6f;
    float DashPushBonus = 0.12f;                   // extra knockback per unit of impact
    float StunBase = 0.2f, StunPerImpact = 0.014f; // seconds
    float BurstImpact = 9.5f;

    Event<NorbleBody&, NorbleBody&, float, bool> NorbleImpact; // impact, burst
    Event<NorbleBody&, float> WallImpact;
    Event<NorbleBody&, NorbleBody&> ShieldBlocked;          // holder, attacker
    Event<NorbleBody&, NorbleBody&, float, bool> NorbleHit; // attacker, victim, impact, burst
    Event<NorbleBody&, Obstacle&, float> ObstacleImpact;
    Event<Pushable&, NorbleBody&, float> PushableTouched;
    Event<AbilityZone&> ZoneAdded;

    void Add(NorbleBody& body);
    AbilityZone& AddZone(std::unique_ptr<AbilityZone> zone);
    void Clear();
    void Step(float dt);
    void TickZonesOnly(float dt); // a net client's frame

private:
    // Where the props are, as rows of numbers: whole groups of far ones are passed over at a time.
    struct PropRows {
        std::vector<float> X, Y, Radius;
        void Read(const std::vector<Pushable*>& props);
        void Read(std::size_t index, const Pushable& prop);
    };
    // Calls back with the index of every prop, from one on, that may touch the circle.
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
