#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

#include <span>
#include <vector>

// The camera's position and orientation.
struct Viewpoint {
    Vec3 Position{0.0f};
    Vec3 Right = ::Right, Up = ::Up, Forward = ::Forward; // the camera's axes, as unit vectors
    float HalfHeight = 0.577f; // half the picture's height, measured one unit in front of the camera
};

// Base class of components that draw a mesh in the scene while they are active.
class Drawable : public Component {
public:
    // One material per submesh. Submeshes without a material are not drawn. The drawable doesn't own its materials:
    // when one is destroyed, its submesh is no longer drawn.
    const std::vector<Ref<Material>>& Materials() const { return materials; }
    Material* Look(int submesh = 0) const;
    void SetLook(Ref<Material> material, int submesh = 0);

    // Shader values for this drawable alone. They replace those of its materials.
    MaterialValues Overrides;

    // Blended drawables are drawn from the lowest order to the highest, and from far to near within the same order.
    // Solid ones come before them and ignore this value.
    int SortingOrder = 0;

    // Whether the drawable throws a shadow in the sunlight, and whether shadows of others fall on it.
    bool CastsShadows = true;
    bool ReceivesShadows = true;

    // Called once a frame for every active drawable, after all LateUpdates and just before the picture is drawn. Use it
    // for anything that depends on the camera, such as trails that face it.
    virtual void Prepare(const Viewpoint&) {}
    // A box around the drawable, which is skipped while the box is out of view. Blended drawables are sorted by the
    // distance of the box's centre.
    virtual Bounds WorldBounds() const = 0;
    // The mesh to draw, or null.
    virtual const Mesh* Geometry() const = 0;
    // Matrix from the mesh's space to the world.
    virtual const Mat4& Placement() const;

    // When overriding Enabled or Disabled, call the base version too.
    void Enabled() override;
    void Disabled() override;

    // All active drawables, in no particular order.
    static const std::vector<Drawable*>& All();

    // For the renderer, once a frame: a number that stays the same as long as the drawable's shadow does, or 0 while
    // the shadow may be changing.
    std::uint32_t StillShadow();

protected:
    // A number that changes whenever the drawable's shadow may have changed. 0 for drawables that move all the time.
    virtual std::uint32_t ShadowVersion() const { return 0; }

private:
    std::vector<Ref<Material>> materials;
    std::size_t place = 0; // this drawable's index in All()
    std::uint32_t shadowVersion = 0;
    int stillFrames = 0;
};

// Draws a mesh at the position of its object. Several renderers can share one mesh.
class MeshRenderer final : public Drawable {
public:
    MeshRenderer() = default;
    explicit MeshRenderer(Ref<Mesh> mesh, Ref<Material> look = {});

    Ref<Mesh> Shape;

    Bounds WorldBounds() const override;
    const Mesh* Geometry() const override { return Shape.Get(); }

protected:
    std::uint32_t ShadowVersion() const override;
};

// Base for trails and ribbons, whose triangles the derived class writes in Prepare, in world space. Mesh::SetPositions
// and similar functions allocate no more memory once the mesh has reached its largest size.
class GeometryRenderer : public Drawable {
public:
    GeometryRenderer() : shape("Geometry") { CastsShadows = ReceivesShadows = false; }

    // The mesh's bounds; update them with RecalculateBounds.
    Bounds WorldBounds() const override { return shape.LocalBounds(); }
    const Mesh* Geometry() const override { return &shape; }
    const Mat4& Placement() const override;

protected:
    Mesh& Shape() { return shape; }

private:
    Mesh shape;
};

// Placement of one copy of the mesh that an InstanceRenderer draws.
struct Instance {
    Vec3 Position{0.0f};                   // centre of the copy, in world space
    float Size = 1.0f;                     // factor for the mesh's size; a billboard is a square with this side length
    Quat Rotation{1.0f, 0.0f, 0.0f, 0.0f}; // rotation in the world; for a billboard, relative to the camera
    Color32 Tint;                          // colour that is multiplied with the mesh's vertex colours
};

// Draws one mesh or billboard many times in a single draw call.
class InstanceRenderer : public Drawable {
public:
    InstanceRenderer() { CastsShadows = ReceivesShadows = false; }

    // The mesh that each instance shows. Without one, instances are billboards: squares that face the camera, with
    // texture coordinates from (0, 0) at the lower left corner to (1, 1).
    Ref<Mesh> Shape;
    // The copies of the mesh, drawn in this order, so sort them from far to near in Prepare if their material blends.
    // The span doesn't own the memory, which must stay valid until the picture is drawn.
    std::span<const Instance> Instances;

    Bounds WorldBounds() const override; // box around all instances
    const Mesh* Geometry() const override;
    bool AreBillboards() const { return !Shape && !Shape.Lost(); }
};

// A square with side length 1 that faces an unrotated camera, for billboards and the sky.
const Mesh& UnitSquare();
