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

// One mesh at its place, as the graphics card reads it.
struct PlacedMesh {
    Vec4 X, Y, Z; // the world's x is dot(X, (position, 1))
    HalfColor Tint;
};

// One submesh at one or more places, drawn in a single call.
struct DrawCall {
    const Material* Look = nullptr;
    const MaterialValues* Overrides = nullptr; // none for most
    const Mesh* Shape = nullptr;
    int Submesh = 0;
    bool ReceivesShadows = false;
    std::uint32_t FirstPlace = 0, PlaceCount = 0;
};

// What all shaders see, in the layout of their block "Frame".
struct FrameValues {
    Mat4 ViewProjection{1.0f};
    Vec4 Eye{0.0f}; // w: seconds since the start
    // From the eye to the picture's right edge, upper edge and middle, one unit ahead.
    Vec4 ViewRight{0.0f}, ViewUp{0.0f}, ViewForward{0.0f};
    Vec4 ToSun{0, 1, 0, 0}; // w: how much of the sunlight a shadow takes away
    Vec4 Sunlight{0.0f};
    Vec4 SkyLight{0.0f}, SideLight{0.0f}, GroundLight{0.0f};
    // Shadows fall along the sun onto the plane y = 0. xy: how far that of a thing one unit high reaches;
    // then the corner and one over the side of the square that the shadow picture shows.
    Vec4 ShadowReach{0.0f}, ShadowArea{0.0f};
    Vec4 PictureSize{1.0f}; // pixels, and one over them
};

// What a frame shows: everything that the camera sees, in the order in which it is drawn, with as few calls as
// that order allows.
class DrawPlan {
public:
    FrameValues Frame;
    std::vector<PlacedMesh> Places;
    // Into the shadow picture: those whose shadows stay where they are, and the others over them.
    std::vector<DrawCall> StillCasters, Casters;
    std::uint32_t StillShadows = 0; // changes when the shadows of the still ones did
    std::vector<DrawCall> Solid;    // and the sky, last
    std::vector<DrawCall> Blended;
    Vec4 Background{0.0f};
    bool ShowsPicture = false; // something blended shows the solid things behind it
    int ShadowTexels = 0;      // along an edge of the shadow picture; 0: no shadows
    bool SoftShadows = false;

    // Empty without a camera.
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
