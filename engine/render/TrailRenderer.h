#pragma once

#include "engine/render/Curve.h"
#include "engine/render/Drawable.h"

#include <vector>

// A ribbon that its object leaves behind while it moves, turned toward the camera. Its texture runs from the
// object (x = 0) to the end (x = 1), across from edge to edge.
class TrailRenderer final : public GeometryRenderer {
public:
    TrailRenderer();

    float Lifetime = 0.3f;          // seconds until a place is forgotten
    float MinVertexDistance = 0.1f; // units between the places that are remembered
    float WidthMultiplier = 1.0f;   // units
    Curve Width;                    // from the object to the end
    ColorGradient Colors;           // the same way
    int CapVertices = 0;            // round off both ends; 0 cuts them straight

    bool IsEmitting() const { return emitting; }
    // What was left behind stays until it is forgotten; switched on again, a new ribbon begins.
    void SetEmitting(bool on);
    void Clear();

    void LateUpdate() override;
    void Prepare(const Viewpoint& view) override;
    void Disabled() override;

private:
    struct Place {
        Vec3 Position;
        double Left; // when the object was there
        bool Begins; // a ribbon of its own
    };
    // The middle line of a ribbon, from its end to the object.
    struct Step {
        Vec3 Position;
        float Along; // the way from the object: 0, to the end: 1
        float Age;   // 1 when it is forgotten
    };
    struct Section {
        std::uint32_t Center = 0, Left = 0, Right = 0; // vertices
    };
    void Remember(Vec3 position);
    void Lay(std::size_t first, std::size_t end, bool attached);
    void Cut(const Viewpoint& view);
    void AddSection(const Step& at, Vec3 side, Vec3 toViewer, bool isFirst);
    void AddCap(const Step& at, Vec3 side, Vec3 outward, Vec3 toViewer);
    float HalfWidth(const Step& at) const;
    std::uint32_t AddVertex(const Step& at, Vec3 position, float across);
    float Facing(std::uint32_t a, std::uint32_t b, std::uint32_t c, Vec3 toViewer) const;
    void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c, Vec3 toViewer);
    void Show();

    std::vector<Place> places; // the oldest first
    std::vector<Step> steps;   // of one ribbon
    Section before;            // the latest one
    std::vector<Vec3> positions, uvs;
    std::vector<Color> colors;
    std::vector<std::uint32_t> triangles;
    bool emitting = true;
    bool begins = true; // the next place begins a ribbon
};
