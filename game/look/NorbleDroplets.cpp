/*
 * Throws drops out of a body and brings them back from a fixed pool. Spawn reuses a drop that is
 * not out, or creates one until MaxDrops exist. Tick lets drops fall and bounce, then crawl to the
 * body and merge, and adds up the shares of those still out. Merged drops are hidden rather than
 * destroyed.
 */
#include "game/look/NorbleDroplets.h"

#include "engine/render/Drawable.h"
#include "engine/scene/SceneObject.h"
#include "game/scene/RenderKit.h"
#include "game/ui/effects/UiAnim.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float Gravity = 22;   // gravity for drops, in units per second squared
constexpr float LongestWay = 3; // in seconds; after this time a drop merges wherever it is
constexpr float CrawlSpeed = 5, CrawlAcceleration = 30, CrawlSharpness = 6;
} // namespace

NorbleDroplets::NorbleDroplets(SceneObject& owner, Material& body) : parent(owner), material(body) {
    drops.reserve(MaxDrops);
}

// When the whole pool is out, the request is dropped. The share counts from the next Tick on.
void NorbleDroplets::Spawn(Vec3 position, Vec3 velocity, float size, float returnDelay, float share) {
    auto drop = std::find_if(drops.begin(), drops.end(), [](const Drop& known) { return !known.IsOut; });
    if (drop == drops.end()) {
        if (drops.size() == MaxDrops) return;
        MeshRenderer& look =
            RenderKit::CreateMeshObject("Droplet", parent.Get(), material, sortingOrder, RenderKit::UnitSphere());
        look.CastsShadows = true;
        drop = drops.insert(drops.end(), Drop{});
        drop->Look = look;
    }
    // The drop's object may be gone, in which case nothing is spawned.
    if (!drop->Look) return;
    *drop = {drop->Look, position, velocity, size, 0, returnDelay, share, true};
    drop->Look->Object().SetActive(true);
    drop->Look->SortingOrder = sortingOrder;
    Show(*drop);
}

// Fast drops are stretched, and new ones grow quickly from a small size.
void NorbleDroplets::Show(Drop& drop) {
    if (!drop.Look) return;
    const float speed = glm::length(drop.Velocity), stretch = 1 + std::min(0.05f * speed, 0.7f);
    // A drop starts at a fifth of its size and is full after 0.07 seconds. Dividing the girth by
    // the root of the stretch keeps the volume constant.
    const float size = Clamp01(12 * drop.Age + 0.2f) * 2 * drop.Size, girth = size / std::sqrt(stretch);
    SceneObject& object = drop.Look->Object();
    object.SetWorldPosition(drop.Place);
    // A drop that barely moves has no reliable direction, so it is left unrotated.
    object.SetRotation(speed > 0.05f ? LookRotation(drop.Velocity) : Quat(1, 0, 0, 0));
    object.SetScale({girth, girth, size * stretch});
}

void NorbleDroplets::Merge(Drop& drop) {
    drop.IsOut = false;
    if (drop.Look) drop.Look->Object().SetActive(false);
}

void NorbleDroplets::Tick(float dt, Vec3 center, float bodyRadius) {
    // Summed afresh on each call, so merged drops fall out by themselves.
    outstandingVolume = 0;
    for (Drop& drop : drops) {
        if (!drop.IsOut) continue;
        drop.Age += dt;
        const float floor = 0.8f * drop.Size;
        // Drops stay in flight until the delay is over and they are near the floor, so none starts
        // crawling in mid-air.
        if (drop.Age < drop.ReturnDelay || drop.Place.y > floor + 0.05f) {
            drop.Velocity.y -= Gravity * dt;
            drop.Place += drop.Velocity * dt;
            if (drop.Place.y < floor) {
                drop.Place.y = floor;
                // A fall at 10 rebounds at 3, and sideways speed drops to 55%. A drop already
                // rising keeps its direction.
                drop.Velocity *= Vec3(0.55f, drop.Velocity.y < 0 ? -0.3f : 0.3f, 0.55f);
            }
        } else {
            const Vec3 way(center.x - drop.Place.x, 0, center.z - drop.Place.z);
            const float distance = glm::length(way);
            // Merges inside the rim, where the body hides the drop. Skipping the rest leaves its
            // share out of the sum.
            if (distance < 0.75f * bodyRadius || drop.Age > LongestWay) {
                Merge(drop);
                continue;
            }
            drop.Velocity.y = 0;
            // With a dt of 0.02, a speed of 6 becomes 6.6, while 4 is raised to the minimum of 5.
            const float speed = std::max(glm::length(drop.Velocity) + CrawlAcceleration * dt, CrawlSpeed);
            const Vec3 goal = distance > 0.0001f ? way * (speed / distance) : Vec3(0.0f);
            // Blending toward the goal lets the drop curve in rather than turn sharply.
            drop.Velocity += (goal - drop.Velocity) * UiAnim::Share(CrawlSharpness, dt);
            drop.Place += drop.Velocity * dt;
            drop.Place.y = floor;
        }
        Show(drop);
        outstandingVolume += drop.Share;
    }
}

void NorbleDroplets::SetSortingOrder(int order) {
    if (order == sortingOrder) return;
    sortingOrder = order;
    // Hidden drops are updated too, and later ones take the stored order in Spawn.
    for (Drop& drop : drops)
        if (drop.Look) drop.Look->SortingOrder = order;
}

// Zeroes the volume at once instead of waiting for the next Tick, and keeps the pool for reuse.
void NorbleDroplets::Clear() {
    for (Drop& drop : drops)
        if (drop.IsOut) Merge(drop);
    outstandingVolume = 0;
}
