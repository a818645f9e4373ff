#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

#include <span>
#include <vector>

// Where the picture is seen from.
struct Viewpoint {
    Vec3 Position{0.0f};
    Vec3 Right = ::Right, Up = ::Up, Forward = ::Forward; // of the camera, length 1
    float HalfHeight = 0.577f; // from the middle of the picture to its upper edge, one unit ahead
};

// Something that the scene shows. It is drawn while it is active.
class Drawable : public Component {
public:
    // How each submesh looks, in order; submeshes beyond the last material are not drawn. The materials
    // belong to someone else; one that is gone leaves its submesh out.
    const std::vector<Ref<Material>>& Materials() const { return materials; }
    Material* Look(int submesh = 0) const;
    void SetLook(Ref<Material> material, int submesh = 0);

    // Values that win over those of its materials, for this drawable alone.
    MaterialValues Overrides;

    // Transparent things are drawn from the lowest order to the highest, those of one order from far to near.
    // What writes depth and blends nothing is drawn before them and needs no order.
    int SortingOrder = 0;

    // Whether the sun's shadows fall from it, and on it.
    bool CastsShadows = true;
    bool ReceivesShadows = true;

    // Called once a frame for every active drawable, just before the picture is drawn and after all
    // LateUpdates: the moment for what depends on the camera, such as trails that face it.
    virtual void Prepare(const Viewpoint&) {}
    // What is outside of the picture is not drawn; the centre decides what is farther away.
    virtual Bounds WorldBounds() const = 0;
    // The triangles; none draws nothing.
    virtual const Mesh* Geometry() const = 0;
    // From the space of the triangles to the world.
    virtual const Mat4& Placement() const;

    // Whoever overrides these two calls them as well.
    void Enabled() override;
    void Disabled() override;

    // The active ones, in no particular order.
    static const std::vector<Drawable*>& All();

    // For the renderer, once a frame: a number that stays while its shadow does, 0 while it moves.
    std::uint32_t StillShadow();

protected:
    // Changes whenever its shadow may have; 0 for what moves all the time.
    virtual std::uint32_t ShadowVersion() const { return 0; }

private:
    std::vector<Ref<Material>> materials;
    std::size_t place = 0; // in All()
    std::uint32_t shadowVersion = 0;
    int stillFrames = 0;
};

// Shows a mesh at the place of its object. Several may share one mesh.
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

// Shows triangles in world space that its derived class writes anew in Prepare: trails and ribbons.
// Mesh::SetPositions and its kin take no new memory once they have seen the largest size.
class GeometryRenderer : public Drawable {
public:
    GeometryRenderer() : shape("Geometry") { CastsShadows = ReceivesShadows = false; }

    Bounds WorldBounds() const override { return shape.LocalBounds(); } // so call RecalculateBounds or SetBounds
    const Mesh* Geometry() const override { return &shape; }
    const Mat4& Placement() const override;

protected:
    Mesh& Shape() { return shape; }

private:
    Mesh shape;
};

// One of many alike.
struct Instance {
    Vec3 Position{0.0f};                   // of its centre, in the world
    float Size = 1.0f;                     // times the mesh; a billboard is a square with this side
    Quat Rotation{1.0f, 0.0f, 0.0f, 0.0f}; // of a mesh in the world; of a billboard relative to the camera,
                                           // so that a turn about Forward spins it in the picture
    Color32 Tint;                          // times the mesh's vertex colours
};

// Shows one mesh, or a billboard, many times in a single draw call.
class InstanceRenderer : public Drawable {
public:
    InstanceRenderer() { CastsShadows = ReceivesShadows = false; }

    // The mesh that each instance shows; none: a square that faces the camera, texture coordinates from
    // (0, 0) at its lower left corner to (1, 1).
    Ref<Mesh> Shape;
    // Drawn in this order: whoever blends them sorts them from far to near, in Prepare.
    // The span is read until the picture is drawn; the memory stays the owner's.
    std::span<const Instance> Instances;

    Bounds WorldBounds() const override; // around all instances
    const Mesh* Geometry() const override;
    bool AreBillboards() const { return !Shape && !Shape.Lost(); }
};

// A square of side 1 that an unrotated camera sees: billboards and the sky.
const Mesh& UnitSquare();
