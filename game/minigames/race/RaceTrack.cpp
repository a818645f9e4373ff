/*
 * Defines the course and runs its obstacles. Constant tables describe the ground, checkpoints and
 * bumpers, and the constructor builds the solids once from them. ResetTrack then hands these to
 * the world, and Tick moves sweepers, doors and boulders. The track owns the solids, while the
 * world, the gates and the sweepers hold plain pointers to them, so it must outlive their use.
 * Bots query the same objects through BoulderThreat, ArmDistance and SectionAt.
 */
#include "game/minigames/race/RaceTrack.h"

#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"
#include "game/core/Pushable.h"
#include "game/minigames/race/RaceTrackLook.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/SceneEnvironment.h"
#include "game/scene/sound/Sfx.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <limits>

namespace {
using Piece = RaceTrack::Piece;
constexpr float HalfWidth = RaceTrack::HalfWidth;

// Pads and bridges are given by where they begin and end along the course, and converted to a box.
constexpr Piece Pad(float from, float to, unsigned fences = 0) {
    return {Piece::Form::Pad, {-HalfWidth, from, 2 * HalfWidth, to - from}, fences};
}
constexpr Piece Bridge(float from, float to, float x = 0, float halfWidth = 1.8f) {
    return {Piece::Form::Bridge, {x - halfWidth, from, 2 * halfWidth, to - from}};
}
constexpr Piece Disc(float y) {
    constexpr float Radius = RaceTrack::Sweeper::Radius;
    return {Piece::Form::Disc, {-Radius, y - Radius, 2 * Radius, 2 * Radius}};
}

constexpr float Disc1 = 17.2f, Disc2 = 67.2f;
constexpr float PlankHalfWidth = 1.15f;
// Neighbouring pads and bridges overlap by about 0.2. IsGround shrinks each piece by 0.02, so
// pieces that merely touched would leave a strip without ground between them.
constexpr std::array Course{
    Pad(-5, 8.2f, Piece::Sides | Piece::Back),
    Bridge(8, 11.6f),
    Disc(Disc1),
    Bridge(22.9f, 26.2f),
    Pad(26, 39.2f),
    Bridge(39, 46.2f, RaceTrack::PlankX[0], PlankHalfWidth),
    Bridge(39, 46.2f, RaceTrack::PlankX[1], PlankHalfWidth),
    Bridge(39, 46.2f, RaceTrack::PlankX[2], PlankHalfWidth),
    Pad(46, 58.2f, Piece::Sides),
    Bridge(58, 61.6f),
    Disc(Disc2),
    Bridge(72.9f, 76.6f),
    Pad(76.4f, 91.6f),
    Pad(91.4f, 104.4f, Piece::Sides | Piece::Front),
};

// Sorted by the y at which they are reached. The first lies behind the whole course, so a racer at
// the start already has it. The point of the one at 39 lies back at 38, on the wide pad before the
// planks.
constexpr std::array<RaceTrack::Checkpoint, 7> CheckpointTable{{
    {-99, {0, 0.5f}},
    {23, {0, 24.5f}},
    {39, {0, 38}},
    {46.2f, {0, 47.3f}},
    {58, {0, 59.8f}},
    {73, {0, 74.8f}},
    {91.4f, {0, 92.6f}},
}};

// RacePlanner needs the x values in ascending order and symmetric about 0, and the rows below in
// ascending order of y.
constexpr float ThreeBumpers[] = {-3.6f, 0, 3.6f}, TwoBumpers[] = {-1.9f, 1.9f};
constexpr RaceTrack::BumperRow BumperTable[] = {{29, ThreeBumpers}, {32.4f, TwoBumpers}, {35.8f, ThreeBumpers}};

// Across the course for a gate with a Side of 1; a Side of -1 mirrors it.
constexpr Vec2 DoorSpan{0.75f, 3.05f};
// Seconds from one opening of a door to the next, and for which it stays open.
constexpr float DoorPeriod = 4.4f, DoorOpenTime = 1.6f;
constexpr float DoorOffset = 1.7f; // seconds by which each door is ahead of the previous one

// Seconds until the first boulder is announced, and between a warning and its boulder.
constexpr float FirstBoulder = 1.5f, BoulderWarning = 0.9f;
// Boulders start on the pad at 4.4 to either side and fall once their center is beyond 5.3. They
// are kept out of the finish, whose pad begins at 91.4.
constexpr float BoulderStartX = 4.4f, BoulderEndX = 5.3f, BoulderEndY = 91.4f;
} // namespace

// The ground: where racers can stand

bool Piece::Contains(Vec2 point, float margin) const {
    // A disc's box is square, so half its width is the radius. A positive margin shrinks the
    // shape, and points exactly on the edge are outside.
    if (Shape == Form::Disc) return Plane::Distance(point, Box.Center()) < Box.Width * 0.5f - margin;
    return point.x > Box.X + margin && point.x < Box.XMax() - margin && point.y > Box.Y + margin
           && point.y < Box.YMax() - margin;
}

std::span<const Piece> RaceTrack::Pieces() { return Course; }
std::span<const RaceTrack::Checkpoint> RaceTrack::Checkpoints() { return CheckpointTable; }
std::span<const RaceTrack::BumperRow> RaceTrack::BumperRows() { return BumperTable; }

bool RaceTrack::IsGround(Vec2 point) {
    return std::any_of(Course.begin(), Course.end(),
                       [point](const Piece& piece) { return piece.Contains(point, 0.02f); });
}

// Each bound belongs to the next section: y = 39 is already Planks. Both discs return Sweeper, so
// callers tell them apart with SweeperNear. The bounds needn't match the pieces; at 25, for
// example, a racer is still on the bridge to the bumpers.
RaceTrack::Section RaceTrack::SectionAt(float y) {
    if (y < 11.2f) return Section::Start;
    if (y < 25) return Section::Sweeper;
    if (y < 39) return Section::Bumpers;
    if (y < 46.2f) return Section::Planks;
    if (y < 58) return Section::Gates;
    if (y < 76) return Section::Sweeper;
    if (y < 91.4f) return Section::Boulders;
    return Section::Finish;
}

// Creating and resetting the obstacles

RaceTrack::RaceTrack() {
    for (const Piece& piece : Course) AddFences(piece);
    for (const Gate& gate : gates)
        for (const Vec2 span : GateWall)
            AddSolid(Vec2(gate.Side * span.x, gate.Y), Vec2(gate.Side * span.y, gate.Y), 0.22f).Restitution = 0.45f;
    // Doors are solids of their own, so that TickDoors can switch them without touching the wall.
    for (Gate& gate : gates)
        gate.Door = &AddSolid(Vec2(gate.Side * DoorSpan.x, gate.Y), Vec2(gate.Side * DoorSpan.y, gate.Y), 0.22f);

    for (const BumperRow& row : BumperTable) {
        for (const float x : row.X) {
            Obstacle& bumper = AddSolid(Vec2(x, row.Y), BumperRadius);
            bumper.Restitution = 0.9f;
            bumper.Kick = 6.5f;
            bumper.Stun = 0.25f;
            bumpers.push_back(&bumper);
        }
    }
    // The second sweeper has two bars and turns more slowly, in the opposite direction.
    AddSweeper(sweepers[0], {0, Disc1}, 1, 1.3f);
    AddSweeper(sweepers[1], {0, Disc2}, 2, -0.85f);
    startGate = &AddSolid(Vec2(-HalfWidth, StartGateY), Vec2(HalfWidth, StartGateY), 0.3f);

    for (std::size_t index = 0; index < boulders.size(); ++index) {
        // Boulders are created once and parked. Announce picks a free one, so the size of the
        // array limits how many roll at a time.
        Pushable& ball = SceneObject::Create(fmt::format("Boulder{}", index), &Object()).Add<Pushable>();
        ball.Setup(0.85f, 3.2f);
        ball.Drag = 0.05f;
        ball.Bounciness = 0.6f;
        ball.Park();
        boulders[index].Ball = &ball;
    }
    // Without a scene environment the track runs with its obstacles alone.
    if (SceneEnvironment::Instance()) Object().Add<RaceTrackLook>(*this);
}

// Each solid has its own allocation, so the returned reference stays valid while the list grows.
// The constructor relies on this when it keeps pointers to bumpers, bars and doors.
template <class... Shape> Obstacle& RaceTrack::AddSolid(Shape... shape) {
    return *solids.emplace_back(std::make_unique<Obstacle>(shape...));
}

void RaceTrack::AddFences(const Piece& piece) {
    constexpr float Inset = 0.25f, Radius = 0.2f;
    const Vec2 min = piece.Box.Min(), max = piece.Box.Max();
    if (piece.Fences & Piece::Sides)
        for (const float x : {min.x + Inset, max.x - Inset}) AddSolid(Vec2(x, min.y), Vec2(x, max.y), Radius);
    if (piece.Fences & Piece::Back) AddSolid(Vec2(min.x, min.y + Inset), Vec2(max.x, min.y + Inset), Radius);
    if (piece.Fences & Piece::Front) AddSolid(Vec2(min.x, max.y - Inset), Vec2(max.x, max.y - Inset), Radius);
}

void RaceTrack::AddSweeper(Sweeper& sweeper, Vec2 center, int bars, float speed) {
    sweeper.Center = center;
    sweeper.Speed = speed;
    AddSolid(center, 0.8f); // the hub of the sweeper
    for (; bars > 0; --bars) {
        // Both ends start at the center and the bar has no length until ResetTrack calls Turn.
        Obstacle& bar = AddSolid(center, center, 0.36f);
        bar.Restitution = 0.6f;
        bar.Stun = 0.5f;
        bar.AngularVelocity = speed;
        sweeper.Bars.push_back(&bar);
    }
}

// Must run before the world uses the track, since it replaces the world's obstacles and pushables
// with the track's own. It also closes the start gate and parks boulders left over from earlier
// play.
void RaceTrack::ResetTrack(NorbleWorld& world) {
    world.Obstacles.clear();
    world.Pushables.clear();
    for (const auto& solid : solids) world.Obstacles.push_back(solid.get());
    for (Obstacle* bumper : bumpers) bumper->LastHitAge = 99;
    for (Sweeper& sweeper : sweepers) {
        sweeper.Angle = Pi / 2; // the sweeper's first bar starts pointing along the course
        // Turning by 0 only moves the ends of the bars to the new angle.
        sweeper.Turn(0);
    }
    startGate->Enabled = true;
    // Sets the doors at once, so that they are right before the first tick.
    TickDoors();
    for (Boulder& boulder : boulders) {
        boulder.Ball->Park();
        boulder.Warning = 0;
        world.Pushables.push_back(boulder.Ball);
    }
    boulderTimer = FirstBoulder;
}

bool RaceTrack::StartGateOpen() const { return !startGate->Enabled; }
void RaceTrack::OpenStartGate() { startGate->Enabled = false; }

// Without newBoulders nothing is announced or launched here. Warnings still run down to 0,
// including those that came through Warn.
void RaceTrack::Tick(float dt, bool newBoulders) {
    Time += dt;
    for (Sweeper& sweeper : sweepers) sweeper.Turn(dt);
    TickDoors();
    if (newBoulders)
        SendBoulders(dt);
    else
        for (Boulder& boulder : boulders) boulder.Warning = std::max(boulder.Warning - dt, 0.0f);
    // At the finish, a boulder pushed onward at 2 is sent back at 2 * 0.6 = 1.2, and one at 0.5 at
    // the minimum of 1. One that already rolls back at 1 or faster is left alone.
    for (const Boulder& boulder : boulders) {
        Pushable& ball = *boulder.Ball;
        if (!ball.Active) continue;
        // Turn boulders back that racers push towards the finish. Its fences would keep them there, among the winners.
        if (ball.Position.y + ball.Radius > BoulderEndY && ball.Velocity.y > -1)
            ball.Velocity.y = -std::max(std::abs(ball.Velocity.y) * ball.Bounciness, 1.0f);
        // Falling takes the boulder out of play, after which Announce can use it again.
        if (std::abs(ball.Position.x) > BoulderEndX || !IsGround(ball.Position)) ball.BeginFall();
    }
}

// Doors that open and close

bool RaceTrack::Gate::IsOpen() const { return !Door->Enabled; }

void RaceTrack::TickDoors() const {
    float offset = 0;
    for (const Gate& gate : gates) {
        // A door is open for the first 1.6 seconds of each 4.4. At a Time of 3 the first door is
        // closed, while the second is at 3 + 1.7 = 4.7, which wraps to 0.3, and is open.
        gate.Door->Enabled = std::fmod(Time + offset, DoorPeriod) >= DoorOpenTime;
        offset += DoorOffset;
    }
}

// Sweepers: bars that turn on a disc

Vec2 RaceTrack::Sweeper::BarDirection(std::size_t bar, float seconds) const {
    // A bar reaches to both sides of the hub, so the bars share half a turn: two of them are 90
    // degrees apart. A positive number of seconds tells where the bar will be.
    return Plane::OfAngle(Angle + Speed * seconds + static_cast<float>(bar) * Pi / static_cast<float>(Bars.size()));
}

// The angle isn't wrapped, so compare two angles only modulo a whole turn.
void RaceTrack::Sweeper::Turn(float dt) {
    Angle += Speed * dt;
    for (std::size_t bar = 0; bar < Bars.size(); ++bar) {
        const Vec2 half = BarDirection(bar) * Arm;
        Bars[bar]->A = Center - half;
        Bars[bar]->B = Center + half;
    }
}

// Finds the closest point on each bar by projecting onto its direction and clamping to its length.
// For a bar along x and an offset of (1, 2), that point is (1, 0) and the distance 2, if the bar
// is long enough. The bar's thickness isn't subtracted.
float RaceTrack::Sweeper::ArmDistance(Vec2 point, float seconds) const {
    const Vec2 offset = point - Center;
    float nearest = std::numeric_limits<float>::max();
    for (std::size_t bar = 0; bar < Bars.size(); ++bar) {
        const Vec2 along = BarDirection(bar, seconds);
        nearest = std::min(nearest, Plane::Distance(offset, along * Clamp(glm::dot(offset, along), -Arm, Arm)));
    }
    return nearest;
}

// Measures to the endless line through each bar, unlike ArmDistance. The result may point to
// either end of the bar, which doesn't matter to PassSweeper, as it only removes the part along
// it.
Vec2 RaceTrack::Sweeper::NearestArm(Vec2 point) const {
    Vec2 arm{1, 0};
    float nearest = std::numeric_limits<float>::max();
    for (std::size_t bar = 0; bar < Bars.size(); ++bar) {
        const Vec2 along = BarDirection(bar);
        const float distance = std::abs(glm::dot(point - Center, Plane::Perpendicular(along)));
        if (distance >= nearest) continue;
        nearest = distance;
        arm = along;
    }
    return arm;
}

const RaceTrack::Sweeper& RaceTrack::SweeperNear(float y) const {
    return *std::min_element(sweepers.begin(), sweepers.end(), [y](const Sweeper& a, const Sweeper& b) {
        return std::abs(a.Center.y - y) < std::abs(b.Center.y - y);
    });
}

// Boulders that roll across the course

void RaceTrack::SendBoulders(float dt) {
    // An announcement comes before the loop, so a new warning already loses this tick's time.
    boulderTimer -= dt;
    if (boulderTimer <= 0) Announce();
    for (Boulder& boulder : boulders) {
        if (boulder.Warning <= 0) continue;
        boulder.Warning -= dt;
        if (boulder.Warning <= 0) Launch(boulder);
    }
}

void RaceTrack::Announce() {
    // Set even if no boulder is free, in which case the next attempt follows after this time.
    boulderTimer = Random::Range(1.1f, 1.7f);
    // A boulder that is announced, rolling or still falling is taken.
    const auto free = std::find_if(boulders.begin(), boulders.end(), [](const Boulder& boulder) {
        return boulder.Warning <= 0 && !boulder.Ball->Active && !boulder.Ball->Falling();
    });
    if (free == boulders.end()) return;
    const int number = static_cast<int>(free - boulders.begin());
    const float side = Random::Chance(0.5f) ? -1.0f : 1.0f;
    // The lanes keep a boulder's radius of 0.85 clear of both ends of its pad, which reaches from
    // 76.4 to 91.6.
    Warn(number, Random::Range(78.4f, 89.9f), side);
    // Called after Warn, so that the listener can read the lane and side. Warn itself doesn't call
    // it, so a client that applies a message announces nothing further.
    if (Announced) Announced(number);
}

void RaceTrack::Warn(int boulder, float lane, float side) {
    Boulder& coming = boulders[static_cast<std::size_t>(boulder)];
    coming.Warning = BoulderWarning;
    coming.Lane = lane;
    coming.Side = side;
}

void RaceTrack::Launch(Boulder& boulder) {
    boulder.Warning = 0;
    // With a Side of 1 the boulder starts at x = 4.4 and rolls towards negative x, with a slight
    // drift along the course.
    const Vec2 place(boulder.Side * BoulderStartX, boulder.Lane);
    const float speed = Random::Range(6.5f, 8.5f);
    boulder.Ball->Place(place, {-boulder.Side * speed, Random::Range(-0.6f, 0.6f)});
    const Vec3 middle = Ground::ToWorld(place, 0.5f);
    FxKit::Puff(middle, Up, 1.2f, 0.5f, {0.85f, 0.8f, 0.75f, 0.7f});
    Sfx::PlayAt(SfxId::TileFall, middle, 0.5f, Sfx::Vary(80));
}

bool RaceTrack::BoulderThreat(Vec2 point, float seconds) const {
    return std::any_of(boulders.begin(), boulders.end(), [&](const Boulder& boulder) {
        // Before the launch there is no ball to time, so the whole width of the lane counts as
        // threatened, whatever the seconds.
        if (boulder.Warning > 0) return std::abs(boulder.Lane - point.y) < 2;
        const Pushable& ball = *boulder.Ball;
        if (!ball.Active || std::abs(ball.Position.y - point.y) > 2.1f || std::abs(ball.Velocity.x) < 0.5f)
            return false;
        // From x = 4.4 at a speed of -7, a ball reaches x = 0.9 in 0.5 seconds. The minimum speed
        // tested above keeps this division sound, and the bound of -0.2 still counts a ball whose
        // center has just passed.
        const float arrival = (point.x - ball.Position.x) / ball.Velocity.x;
        return arrival > -0.2f && arrival < seconds;
    });
}
