#pragma once

#include "engine/render/Curve.h"
#include "engine/render/Drawable.h"

#include <vector>

// Draws a ribbon behind its moving object, turned toward the camera. The texture runs along the ribbon, from the object
// (x = 0) to the far end (x = 1).
class TrailRenderer final : public GeometryRenderer {
public:
    TrailRenderer();

    float Lifetime = 0.3f;          // seconds until a point of the trail disappears
    float MinVertexDistance = 0.1f; // units between two points of the trail
    float WidthMultiplier = 1.0f;   // ribbon width in units, multiplied with Width
    Curve Width;                    // ribbon width from the object to the far end
    ColorGradient Colors;           // ribbon colours from the object to the far end
    int CapVertices = 0;            // vertices that round off each end of the ribbon; 0 cuts the ends straight

    bool IsEmitting() const { return emitting; }
    // Starts or stops the trail. When switched off, the existing trail still fades out. When switched on again, a new
    // ribbon begins.
    void SetEmitting(bool on);
    void Clear();

    void LateUpdate() override;
    void Prepare(const Viewpoint& view) override;
    void Disabled() override;

private:
    struct Place {
        Vec3 Position;
        double Left; // time when the object was at this point
        bool Begins; // true for the first point of a new ribbon
    };
    // A point on the centre line of a ribbon.
    struct Step {
        Vec3 Position;
        float Along; // position along the ribbon: 0 at the object, 1 at the far end
        float Age;   // age of the point from 0 (new) to 1, when it disappears
    };
    struct Section {
        std::uint32_t Center = 0, Left = 0, Right = 0; // vertex indices of one section across the ribbon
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

    std::vector<Place> places; // points of the trail, oldest first
    std::vector<Step> steps;   // centre line of the ribbon being built, from the far end to the object
    Section before;            // the section of the ribbon that was added last
    std::vector<Vec3> positions, uvs;
    std::vector<Color> colors;
    std::vector<std::uint32_t> triangles;
    bool emitting = true;
    bool begins = true; // true when the next point of the trail begins a new ribbon
};
