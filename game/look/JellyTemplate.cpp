/*
 * Builds the common body shape in a form that can follow a deforming outline: angle, share of the
 * radius and height. Shared creates it on first use, from the library's model if that is usable
 * and from Dome otherwise, and keeps it until ResetStatics. FromMesh merges vertices before it
 * converts them, then orients the triangles, and finally measures the ring profile from the
 * finished points and triangles.
 */
#include "game/look/JellyTemplate.h"

#include "engine/base/Statics.h"
#include "engine/render/Mesh.h"
#include "game/scene/ArtLibrary.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <unordered_map>

namespace {
// Radius of each ring from the ground up. It shapes the dome and also fills rings where a model is
// too thin.
constexpr std::array<float, JellyTemplate::RingCount> DomeProfile{1,     0.99f, 0.955f, 0.905f, 0.83f,
                                                                  0.72f, 0.57f, 0.39f,  0.2f};
constexpr float DomeHeightRatio = 1.05f;
constexpr float Grain = 1 / 20000.0f; // vertices closer than this fraction of a model's size are merged
// Where a model is thinner than this fraction of its radius, the dome's shape is used.
constexpr float ThinnestRing = 0.01f;
constexpr float RingReach = 0.002f;   // maximum distance of a vertex from its ring's height
constexpr float MiddleHeight = 0.45f; // height of a point that is inside every body

std::unique_ptr<const JellyTemplate> shared;
const Statics::Entry reset{&JellyTemplate::ResetStatics};

// Negative coordinates wrap to large unsigned values, which is well defined. Collisions cost time
// but never merge places, because the map still compares the keys.
struct PlaceHash {
    std::size_t operator()(const glm::ivec3& place) const {
        return static_cast<std::size_t>(place.x) * 73856093u ^ static_cast<std::size_t>(place.y) * 19349663u
               ^ static_cast<std::size_t>(place.z) * 83492791u;
    }
};

// The tolerance is absolute for values up to 1 and relative above that.
bool AreEqual(float a, float b) { return std::abs(a - b) <= 1e-6f * std::max({1.0f, std::abs(a), std::abs(b)}); }

// The body's radius at a height. Both are fractions of the maximum.
float WidthAt(const JellyTemplate& body, float height) {
    // Takes the widest of the vertices near the height and the edges that cross it. Returns 0 if
    // the body has nothing there.
    const auto heightOf = [&](std::uint32_t point) { return body.Points[point].Height / JellyTemplate::TopHeight; };
    float width = 0;
    for (const JellyTemplate::Point& point : body.Points)
        if (std::abs(point.Height / JellyTemplate::TopHeight - height) < RingReach) width = std::max(width, point.Out);
    for (std::size_t corner = 0; corner < body.Triangles.size(); ++corner) {
        // The third corner connects back to the triangle's first.
        const std::uint32_t from = body.Triangles[corner],
                            to = body.Triangles[corner % 3 == 2 ? corner - 2 : corner + 1];
        const float low = heightOf(from), high = heightOf(to);
        // A positive product means that both ends lie on the same side. Level edges would divide
        // by zero, and the vertex pass already covers them.
        if ((low - height) * (high - height) > 0 || AreEqual(low, high)) continue;
        const float a = body.Points[from].Out, b = body.Points[to].Out;
        // An edge from height 0.2 to 0.6 with radii 1 and 0.6 has a radius of 0.9 at height 0.3.
        width = std::max(width, Lerp(a, b, (height - low) / (high - low)));
    }
    return width;
}
} // namespace

// The first call decides: if no usable model is there yet, the dome stays until ResetStatics.
const JellyTemplate& JellyTemplate::Shared() {
    if (!shared) {
        const ArtLibrary* library = ArtLibrary::Instance();
        const Mesh* model = library ? library->NorbleBody.get() : nullptr;
        shared = std::make_unique<JellyTemplate>(ArtLibrary::IsUsable(model) ? FromMesh(*model) : Dome());
    }
    return *shared;
}

// Frees the template, so references and pointers from Shared become invalid.
void JellyTemplate::ResetStatics() { shared.reset(); }

JellyTemplate JellyTemplate::Dome() {
    JellyTemplate dome;
    dome.Profile = DomeProfile;
    dome.HeightRatio = DomeHeightRatio;
    // Points are stored ring by ring, so ring r and place p have index r * 48 + p. The triangles
    // below rely on this order.
    for (std::size_t ring = 0; ring < RingCount; ++ring)
        for (std::size_t place = 0; place < RimCount; ++place) {
            const float turn = Tau * static_cast<float>(place) / RimCount;
            dome.Points.push_back({static_cast<float>(place), DomeProfile[ring], RingHeights[ring]});
            dome.Rest.emplace_back(std::cos(turn) * DomeProfile[ring], RingHeights[ring],
                                   std::sin(turn) * DomeProfile[ring]);
        }
    dome.Points.push_back({0, 0, TopHeight});
    dome.Rest.emplace_back(0, TopHeight, 0);

    // `Last` is the first point of the highest ring, 384, and `Top` is the single point above it,
    // 432.
    constexpr std::uint32_t Around = RimCount, Last = (RingCount - 1) * RimCount, Top = RingCount * RimCount;
    for (std::uint32_t ring = 0; ring < Last; ring += Around)
        for (std::uint32_t place = 0; place < Around; ++place) {
            // The modulo joins place 47 to place 0 and closes the ring. Each cell becomes two
            // triangles that face outward.
            const std::uint32_t next = (place + 1) % Around, here = ring + place, above = here + Around;
            dome.Triangles.insert(dome.Triangles.end(),
                                  {here, above, ring + Around + next, here, ring + Around + next, ring + next});
        }
    // A fan closes the top. The foot stays open.
    for (std::uint32_t place = 0; place < Around; ++place)
        dome.Triangles.insert(dome.Triangles.end(), {Top, Last + (place + 1) % Around, Last + place});
    return dome;
}

JellyTemplate JellyTemplate::FromMesh(const Mesh& mesh) {
    JellyTemplate body;
    const Bounds bounds = mesh.LocalBounds();

    // Models repeat vertices along their texture seams. Merge them, so that the jelly can't tear there.
    std::vector<Vec3> places;
    // Maps each of the mesh's vertices to its merged place, so that the triangles can be
    // renumbered below.
    std::vector<std::uint32_t> placeOf;
    std::unordered_map<glm::ivec3, std::uint32_t, PlaceHash> known;
    // Vertices are rounded to a grid: a model with a diagonal of 2 gets cells of 0.0001. The
    // minimum avoids a division by zero for an empty model.
    const float perGrain = 1 / (Grain * std::max(glm::length(bounds.Size()), 0.001f));
    for (const Vec3& position : mesh.Positions()) {
        const glm::ivec3 key(RoundToInt(position.x * perGrain), RoundToInt(position.y * perGrain),
                             RoundToInt(position.z * perGrain));
        // The first vertex in a cell sets the position, and later ones reuse its index.
        const auto [entry, isNew] = known.try_emplace(key, static_cast<std::uint32_t>(places.size()));
        if (isNew) places.push_back(position);
        placeOf.push_back(entry->second);
    }

    // The farthest vertex from the vertical axis defines the radius, so `Out` reaches 1 at most.
    float radius = 0.001f;
    for (const Vec3& place : places)
        radius = std::max(radius, std::hypot(place.x - bounds.Center.x, place.z - bounds.Center.z));
    const float height = std::max(bounds.Size().y, 0.001f), foot = bounds.Min().y;
    for (const Vec3& place : places) {
        const Vec2 out = Vec2(place.x - bounds.Center.x, place.z - bounds.Center.z) / radius;
        // atan2 gives -0.5 to 0.5 of a turn, and subtracting the floor makes it 0 to 1: -0.25
        // becomes 0.75, or azimuth 36. Height is stretched so that the model's top lies at
        // TopHeight.
        const float turn = std::atan2(out.y, out.x) / Tau, rise = Clamp01((place.y - foot) / height) * TopHeight;
        body.Points.push_back({Clamp01(turn - std::floor(turn)) * RimCount, glm::length(out), rise});
        body.Rest.emplace_back(out.x, rise, out.y);
    }

    float volume = 0; // six times the model's volume; negative if its triangles face inward
    const Vec3 middle(bounds.Center.x, foot + MiddleHeight * height, bounds.Center.z);
    const auto& triangles = mesh.Triangles();
    for (std::size_t corner = 0; corner + 2 < triangles.size(); corner += 3) {
        const std::uint32_t a = placeOf[triangles[corner]], b = placeOf[triangles[corner + 1]],
                            c = placeOf[triangles[corner + 2]];
        // Merging can collapse thin triangles to a line or a point. They have no area, so they are
        // left out.
        if (a == b || b == c || c == a) continue;
        const Vec3 face = glm::cross(places[b] - places[a], places[c] - places[a]);
        volume += glm::dot(face, (places[a] + places[b] + places[c]) / 3.0f - middle);
        body.Triangles.insert(body.Triangles.end(), {a, b, c});
    }
    // Swapping two corners reverses a triangle. The sign of the sum decides for the whole model,
    // which must therefore be wound consistently.
    if (volume < 0)
        for (std::size_t corner = 0; corner < body.Triangles.size(); corner += 3)
            std::swap(body.Triangles[corner + 1], body.Triangles[corner + 2]);

    // Needs the finished points and triangles, because WidthAt searches both.
    for (std::size_t ring = 0; ring < RingCount; ++ring) {
        const float width = WidthAt(body, RingHeights[ring] / TopHeight);
        body.Profile[ring] = width > ThinnestRing ? width : DomeProfile[ring];
    }
    // Restores the true proportions that the stretched heights lost: a model 1.8 high with radius
    // 1 gets 2, and 2 * 0.9 is 1.8 again.
    body.HeightRatio = height / radius / TopHeight;
    return body;
}
