#pragma once

#include "engine/base/Math.h"
#include "engine/render/Light.h"

#include <cstdint>
#include <vector>

class Camera;
class Drawable;
class Material;
class MaterialValues;
class Mesh;
class Shader;

// Position, rotation, size and tint of one mesh, in the format that the graphics card reads.
struct PlacedMesh {
    Vec4 X, Y, Z; // rows of the world matrix: x in the world is dot(X, (position, 1))
    HalfColor Tint;
};

// A draw call, which draws one submesh at one or more places.
struct DrawCall {
    const Material* Look = nullptr;
    const MaterialValues* Overrides = nullptr; // shader values that replace the material's; null for most meshes
    const Mesh* Shape = nullptr;
    int Submesh = 0;
    bool ReceivesShadows = false;
    std::uint32_t FirstPlace = 0, PlaceCount = 0;
};

// Values that all shaders can read. The layout matches the uniform block "Frame" in the shaders.
struct FrameValues {
    Mat4 ViewProjection{1.0f};
    Vec4 Eye{0.0f}; // camera position; w: seconds since the start
    // The picture as a plane one unit in front of the camera: vectors from its centre to its right edge and to its top
    // edge, and from the camera to its centre.
    Vec4 ViewRight{0.0f}, ViewUp{0.0f}, ViewForward{0.0f};
    Vec4 ToSun{0, 1, 0, 0}; // direction to the sun; w: fraction of the sunlight that a shadow removes
    Vec4 Sunlight{0.0f};
    Vec4 SkyLight{0.0f}, SideLight{0.0f}, GroundLight{0.0f};
    // Shadows fall along the sunlight onto the plane y = 0. ShadowReach.xy is how far they shift for each unit of
    // height. ShadowArea describes the square that the shadow map covers: its corner (x, y), 1 / side length, 1 /
    // texels per side.
    Vec4 ShadowReach{0.0f}, ShadowArea{0.0f};
    Vec4 PictureSize{1.0f}; // width and height of the rendered scene in pixels, then their inverses
};

// Everything the camera sees in a frame, in drawing order and with as few draw calls as that order allows.
class DrawPlan {
public:
    FrameValues Frame;
    std::vector<PlacedMesh> Places;
    // Draw calls for the shadow map: first objects whose shadows stay where they are, then all others.
    std::vector<DrawCall> StillCasters, Casters;
    std::uint32_t StillShadows = 0; // changes when the shadows of StillCasters must be drawn again
    std::vector<DrawCall> Solid;    // draw calls for opaque objects, then for the sky
    std::vector<DrawCall> Blended;
    Vec4 Background{0.0f};
    bool ShowsPicture = false; // true when a material refracts the solid objects behind it, so they must be copied
    int ShadowTexels = 0;      // side length of the shadow map in texels; 0: no shadows
    bool SoftShadows = false;

    // Builds the plan for the next frame. It stays empty without a camera.
    void Make(const Camera* camera);

private:
    struct Item {
        const Drawable* From;
        DrawCall Call;
        const Shader* Program;
        int Queue, Order;
        float Distance;
    };
    void Collect(const Camera& camera, const Mat4& viewProjection);
    void PlanShadows(const Camera& camera);
    void Emit(const Item& item, std::vector<DrawCall>& into);

    std::vector<Item> items, casters;
};
