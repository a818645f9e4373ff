#include "game/look/NorbleOutfit.h"

#include "engine/base/Random.h"
#include "engine/render/Drawable.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleFace.h"
#include "game/look/NorbleRenderer.h"
#include "game/look/SkinPatterns.h"
#include "game/scene/RenderKit.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float Stiffness = 240, Damping = 13; // stiffness and damping of the spring that holds the hat
constexpr float LongestLag = 0.35f;            // how far the spring can stretch, in visual radii
constexpr float PopGravity = 26, LandingKick = 2.5f;
// Spring of the hat's moving part, and how far the part swings at most, in degrees.
constexpr float PartStiffness = 90, PartDamping = 6, WidestSway = 30;

const CosmeticDef* Worn(const CosmeticLook& look, CosmeticSlot slot) {
    const CosmeticDef* item = look.Def(slot);
    return item && item->Slot == slot ? item : nullptr;
}

float TopOf(const Mesh& mesh) { return mesh.LocalBounds().Max().y; }

// Returns null if there is no model. Clothes receive no shadows: the body's own shadow would darken them.
SceneObject* Build(const char* name, SceneObject& parent, Mesh* mesh, bool castsShadow) {
    if (!mesh) return nullptr;
    MeshRenderer& renderer =
        RenderKit::CreateLitObject(name, &parent, RenderKit::CosmeticMaterial(), mesh, castsShadow);
    renderer.ReceivesShadows = false;
    for (int submesh = 1; submesh < mesh->SubmeshCount(); ++submesh)
        renderer.SetLook(RenderKit::CosmeticMaterial(), submesh);
    return &renderer.Object();
}

void TakeOff(Ref<SceneObject>& object) {
    if (object) object->Destroy();
    object = nullptr;
}
} // namespace

NorbleOutfit::NorbleOutfit(SceneObject& visualRoot) : root(visualRoot), phase(Random::Range(0.0f, 10.0f)) {}

void NorbleOutfit::Set(const CosmeticLook& newLook, NorbleFace& face, Material& body) {
    look = newLook;
    face.Eyes = look.EyeDesign();
    face.Mouth = look.MouthDesign();
    SkinPatterns::Apply(&body, look.Def(CosmeticSlot::Skin));
    if (const CosmeticDef* item = Worn(look, CosmeticSlot::Hat); item != hatItem) {
        hatItem = item;
        BuildHat();
    }
    if (const CosmeticDef* item = Worn(look, CosmeticSlot::Accessory); item != accessoryItem) {
        accessoryItem = item;
        BuildAccessory();
    }
}

void NorbleOutfit::BuildHat() {
    TakeOff(hat); // this also removes the hat's moving part
    part = nullptr;
    HatHeight = 0;
    Mesh* mesh = hatItem ? CosmeticCatalog::MeshOf(hatItem->Model) : nullptr;
    if (!mesh) return;
    hat = Build("Hat", *root, mesh, true);
    HatHeight = std::max(TopOf(*mesh), 0.0f) * hatItem->Scale;
    if (Mesh* moving = CosmeticCatalog::MeshOf(hatItem->Part)) {
        part = Build("Part", *hat, moving, true);
        part->SetPosition(hatItem->PartPivot);
        HatHeight = std::max(HatHeight, (hatItem->PartPivot.y + TopOf(*moving)) * hatItem->Scale);
    }
    Settle();
}

void NorbleOutfit::BuildAccessory() {
    TakeOff(accessory);
    if (accessoryItem) accessory = Build("Accessory", *root, CosmeticCatalog::MeshOf(accessoryItem->Model), false);
}

void NorbleOutfit::Settle() {
    isSettled = false;
    popHeight = popSpeed = popTurn = popTurnSpeed = 0;
    partSway = partSwaySpeed = Vec2(0.0f);
}

void NorbleOutfit::Pop(float strength) {
    if (!hat || hatItem->Hover) return;
    popSpeed = std::max(popSpeed, Clamp(strength, 2, 8));
    if (popHeight <= 0) popHeight = 0.0001f;
    popTurnSpeed += Random::Range(-1.0f, 1.0f) * strength * 90;
}

void NorbleOutfit::Tick(float dt, const NorbleRenderer& owner, const NorbleFace& face) {
    clock += dt;
    if (hat) {
        const Vec3 lag = Swing(dt, owner);
        Fly(dt);
        PlaceHat(owner, face, lag);
        if (part) MovePart(dt, owner, lag);
    }
    if (accessory) PlaceAccessory(owner, face);
}

// The spring is simulated in the world, so that it reacts to every movement. The result is relative to the creature.
Vec3 NorbleOutfit::Swing(float dt, const NorbleRenderer& owner) {
    const Vec3 target(root->WorldMatrix() * Vec4(owner.TopLocal(), 1));
    if (!isSettled) {
        isSettled = true;
        springPlace = target;
        springSpeed = Vec3(0.0f);
    }
    springSpeed += ((target - springPlace) * Stiffness - springSpeed * Damping) * dt;
    springPlace += springSpeed * dt;
    const float longest = LongestLag * owner.VisualRadius(), far = glm::distance(springPlace, target);
    if (far > longest) springPlace = target + (springPlace - target) * (longest / far);
    return glm::conjugate(root->WorldRotation()) * (springPlace - target) * hatItem->Jiggle;
}

void NorbleOutfit::Fly(float dt) {
    if (popHeight > 0 || popSpeed > 0) {
        popSpeed -= PopGravity * dt;
        popHeight += popSpeed * dt;
        if (popHeight <= 0) {
            popHeight = popSpeed = 0;
            springSpeed.y -= LandingKick;
        }
    }
    popTurn += popTurnSpeed * dt;
    popTurnSpeed *= std::exp(-3 * dt);
    if (popHeight <= 0) popTurn = Lerp(popTurn, 0, 1 - std::exp(-6 * dt));
}

void NorbleOutfit::PlaceHat(const NorbleRenderer& owner, const NorbleFace& face, Vec3 lag) {
    const float radius = owner.VisualRadius(), height = std::max(owner.CurrentHeight(), 0.05f);
    const Vec2 lean = owner.Lean() * (2 / height);
    const Vec3 up = Normalized(Normalized(Vec3(lean.x, 1, lean.y)) * height + 0.9f * Vec3(lag.x, 0, lag.z));
    Vec3 front(std::cos(face.Azimuth()), 0, std::sin(face.Azimuth()));
    front -= up * glm::dot(front, up);
    front = glm::length(front) < 0.01f ? -Forward : glm::normalize(front);

    Vec3 place = owner.TopLocal() + 0.35f * lag + Up * (0.2f * std::max(lag.y, 0.0f) + popHeight);
    Quat turn;
    float squash = 1;
    if (hatItem->Hover) {
        turn = LookRotation(Forward, up) * Euler(6 * std::sin(1.3f * clock), 50 * clock, 0);
        place.y += 0.05f * radius * std::sin(2.4f * clock + phase);
    } else {
        turn = LookRotation(-front, up) * Euler(0, popTurn, 0);
        squash = 1 + 0.45f * (owner.HeightSquash() - 1);
    }
    const float size = hatItem->Scale * radius, girth = size / std::sqrt(squash);
    hat->SetPosition(place);
    hat->SetRotation(turn);
    hat->SetScale({girth, size * squash, girth});
}

void NorbleOutfit::MovePart(float dt, const NorbleRenderer& owner, Vec3 lag) {
    const float speed = hatItem->MotionSpeed;
    if (hatItem->Motion == PartMotion::Spin) {
        const float going = owner.Body() ? glm::length(owner.Body()->Velocity) : 0;
        partTurn =
            std::fmod(partTurn + speed * dt * (260 + 140 * going + (owner.IsAirborne() ? 400.0f : 0.0f)), 360.0f);
        part->SetRotation(Euler(0, partTurn, 0));
    } else if (hatItem->Motion == PartMotion::Sway) {
        const Vec3 pull = glm::conjugate(hat->Rotation()) * lag;
        const Vec2 goal = Vec2(pull.x, pull.z) * (70 / std::max(owner.VisualRadius(), 0.1f));
        partSwaySpeed += ((goal - partSway) * (PartStiffness * speed) - partSwaySpeed * PartDamping) * dt;
        partSway += partSwaySpeed * dt;
        if (const float wide = glm::length(partSway); wide > WidestSway) partSway *= WidestSway / wide;
        const float idle = 4 * std::sin(2.1f * clock + phase);
        part->SetRotation(Euler(partSway.y + 0.5f * idle, 0, idle - partSway.x));
    }
}

void NorbleOutfit::PlaceAccessory(const NorbleRenderer& owner, const NorbleFace& face) {
    Vec3 place, normal;
    owner.SurfaceFrame(face.Azimuth(), face.LatitudeOffset() + accessoryItem->Latitude, place, normal);
    Vec3 side = glm::cross(normal, Up);
    side = glm::length(side) < 0.001f ? Right : glm::normalize(side);
    accessory->SetPosition(place);
    accessory->SetRotation(LookRotation(-normal, Normalized(glm::cross(side, normal))));
    accessory->SetScale(accessoryItem->Scale * owner.VisualRadius());
}
