/*
 * Keeps the list of enabled drawables and supplies the bounds, placements and shadow versions from
 * which a frame is planned. Enabled and Disabled maintain the list, in which each drawable knows
 * its own index. StillShadow compares ShadowVersion from call to call to tell when a shadow has
 * settled.
 */
#include "engine/render/Drawable.h"

#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <array>

namespace {
std::vector<Drawable*> shown;

constexpr int FramesToSettle = 20; // a shadow counts as still after this many frames without change

std::uint32_t Mix(std::uint32_t sum, std::uint32_t next) { return (sum ^ next) * 0x9e3779b1u ^ (sum >> 15); }

// The upright box around a rotated one.
Bounds Placed(const Bounds& local, const Mat4& world) {
    const glm::mat3 turn(world);
    // Adds up how far the box's three turned half axes reach along each world axis. A cube with
    // extents of 1, turned by 45 degrees around y, gets about 1.41 in x and z.
    const Vec3 extents =
        glm::abs(turn[0]) * local.Extents.x + glm::abs(turn[1]) * local.Extents.y + glm::abs(turn[2]) * local.Extents.z;
    return {Vec3(world * Vec4(local.Center, 1.0f)), extents};
}
} // namespace

const std::vector<Drawable*>& Drawable::All() { return shown; }

Material* Drawable::Look(int submesh) const {
    const auto index = static_cast<std::size_t>(submesh);
    return index < materials.size() ? materials[index].Get() : nullptr;
}

void Drawable::SetLook(Ref<Material> material, int submesh) {
    const auto index = static_cast<std::size_t>(submesh);
    if (index >= materials.size()) materials.resize(index + 1);
    materials[index] = std::move(material);
}

const Mat4& Drawable::Placement() const { return Object().WorldMatrix(); }

void Drawable::Enabled() {
    place = shown.size();
    shown.push_back(this);
}

void Drawable::Disabled() {
    // The last drawable fills the gap, which avoids moving the rest but changes the order of the
    // list. This also works when the last one is the one that leaves.
    shown[place] = shown.back();
    shown[place]->place = place;
    shown.pop_back();
}

std::uint32_t Drawable::StillShadow() {
    const std::uint32_t version = ShadowVersion();
    // Version 0 never counts as still, and any change starts the count again.
    stillFrames = version != 0 && version == shadowVersion ? stillFrames + 1 : 0;
    shadowVersion = version;
    // 0 means not still, so the lowest bit is set to keep a settled result from being 0.
    return stillFrames < FramesToSettle ? 0 : Mix(Object().Id(), version) | 1u;
}

MeshRenderer::MeshRenderer(Ref<Mesh> mesh, Ref<Material> look) : Shape(std::move(mesh)) {
    if (look) SetLook(std::move(look));
}

Bounds MeshRenderer::WorldBounds() const {
    const Mesh* mesh = Shape.Get();
    return mesh ? Placed(mesh->LocalBounds(), Object().WorldMatrix()) : Bounds{Object().WorldPosition()};
}

std::uint32_t MeshRenderer::ShadowVersion() const {
    const Mesh* mesh = Shape.Get();
    if (!mesh) return 0;
    std::uint32_t version = Mix(Object().PlaceVersion() + 1, mesh->ShapeVersion());
    version = Mix(version, mesh->LayoutVersion());
    // A missing material still takes part as 0, so adding or removing one changes the version.
    for (const Ref<Material>& look : Materials()) version = Mix(version, look ? look->Version() : 0);
    return Mix(version, Overrides.Version()) | 1u;
}

const Mat4& GeometryRenderer::Placement() const {
    static const Mat4 world(1.0f);
    return world;
}

const Mesh& UnitSquare() {
    static const std::unique_ptr<const Mesh> square = [] {
        auto mesh = std::make_unique<Mesh>("Square");
        mesh->SetPositions(
            std::array{Vec3(-0.5f, -0.5f, 0), Vec3(-0.5f, 0.5f, 0), Vec3(0.5f, 0.5f, 0), Vec3(0.5f, -0.5f, 0)});
        mesh->SetUvs(std::array{Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)});
        mesh->SetTriangles(std::array{0u, 1u, 2u, 0u, 2u, 3u});
        mesh->RecalculateNormals();
        mesh->RecalculateBounds();
        return mesh;
    }();
    return *square;
}

const Mesh* InstanceRenderer::Geometry() const { return AreBillboards() ? &UnitSquare() : Shape.Get(); }

Bounds InstanceRenderer::WorldBounds() const {
    if (Instances.empty()) return {};
    const Mesh* mesh = Geometry();
    // The farthest that the mesh can reach from an instance's position at size 1, however it is
    // turned. This makes the bounds hold for billboards too, whose direction depends on the
    // camera.
    const float reach = mesh ? glm::length(glm::abs(mesh->LocalBounds().Center) + mesh->LocalBounds().Extents) : 0.0f;
    Vec3 low = Instances[0].Position, high = low;
    for (const Instance& instance : Instances) {
        const Vec3 around(instance.Size * reach);
        low = glm::min(low, instance.Position - around);
        high = glm::max(high, instance.Position + around);
    }
    return {(low + high) * 0.5f, (high - low) * 0.5f};
}
