#include "engine/render/TrailRenderer.h"

#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float Tiny = 1e-4f;             // in units; shorter steps have no direction
constexpr float SharpestTurn = -0.2f;     // cosine; the ribbon is split at sharper turns
constexpr int Rounding = 3;               // how many times the centre line is smoothed
constexpr float WidestCut = 0.4f;         // largest angle between two sections at a corner, in radians
constexpr std::size_t UsualSections = 64; // memory for this many sections is allocated at the start
} // namespace

TrailRenderer::TrailRenderer() {
    constexpr std::size_t vertices = UsualSections * 3 + 64; // 64 more vertices for the round ends
    places.reserve(UsualSections);
    steps.reserve(UsualSections);
    positions.resize(vertices);
    uvs.resize(vertices);
    colors.resize(vertices);
    triangles.resize(vertices * 3);
    Show();
    positions.clear();
    Shape().Clear();
}

void TrailRenderer::SetEmitting(bool on) {
    if (on == emitting) return;
    emitting = on;
    if (!on && !begins) Remember(Object().WorldPosition());
    begins = true;
}

void TrailRenderer::Clear() {
    places.clear();
    begins = true;
}

void TrailRenderer::Disabled() {
    Clear();
    GeometryRenderer::Disabled();
}

void TrailRenderer::Remember(Vec3 position) {
    places.push_back({position, Clock::Time(), begins});
    begins = false;
}

void TrailRenderer::LateUpdate() {
    // Keep the latest expired point of a ribbon: its far end glides from there to the next point.
    const double oldest = Clock::Time() - Lifetime;
    const auto isNeeded = [&](std::size_t index) {
        if (places[index].Left > oldest) return true;
        if (index + 1 == places.size()) return emitting && !begins; // the object itself is the next point
        return !places[index + 1].Begins && places[index + 1].Left > oldest;
    };
    std::size_t gone = 0;
    while (gone < places.size() && !isNeeded(gone)) ++gone;
    places.erase(places.begin(), places.begin() + static_cast<std::ptrdiff_t>(gone));
    if (!emitting) return;
    const Vec3 here = Object().WorldPosition();
    if (places.empty()) begins = true;
    if (begins || glm::distance(here, places.back().Position) >= MinVertexDistance) Remember(here);
}

void TrailRenderer::Prepare(const Viewpoint& view) {
    if (places.empty() && positions.empty()) return;
    positions.clear();
    uvs.clear();
    colors.clear();
    triangles.clear();
    for (std::size_t first = 0, end = 0; first < places.size(); first = end) {
        end = first + 1;
        while (end < places.size() && !places[end].Begins) ++end;
        const bool attached = emitting && !begins && end == places.size();
        Lay(first, end, attached);
        Cut(view);
    }
    Show();
}

void TrailRenderer::Show() {
    Shape().SetPositions(positions);
    Shape().SetUvs(uvs);
    Shape().SetColors(colors);
    Shape().SetTriangles(triangles);
    Shape().RecalculateBounds();
}

// Builds the centre line of one ribbon from some of the points. If attached, the ribbon still reaches the object.
void TrailRenderer::Lay(std::size_t first, std::size_t end, bool attached) {
    const double now = Clock::Time(), oldest = now - Lifetime;
    steps.clear();
    const auto add = [this, now](Vec3 position, double left) {
        if (!steps.empty() && glm::distance(steps.back().Position, position) < Tiny) return;
        steps.push_back({position, 0.0f, static_cast<float>(now - left) / std::max(Lifetime, Tiny)});
    };
    for (std::size_t index = first; index < end; ++index) {
        const Place& place = places[index];
        if (place.Left >= oldest) {
            add(place.Position, place.Left);
            continue;
        }
        // The ribbon ends between this expired point and the next one.
        const bool isLast = index + 1 == end;
        if (isLast && !attached) continue;
        const Vec3 next = isLast ? Object().WorldPosition() : places[index + 1].Position;
        const double until = isLast ? now : places[index + 1].Left;
        if (until > oldest)
            add(glm::mix(place.Position, next, static_cast<float>((oldest - place.Left) / (until - place.Left))),
                oldest);
    }
    if (attached) add(Object().WorldPosition(), now);

    // Smooth the corners, because a wide ribbon can't turn sharply without crossing itself on the inner side.
    for (int round = 0; round < Rounding; ++round) {
        for (std::size_t index = 1; index + 1 < steps.size(); ++index)
            steps[index].Position =
                steps[index].Position * 0.5f + (steps[index - 1].Position + steps[index + 1].Position) * 0.25f;
    }

    float length = 0;
    for (std::size_t index = steps.size(); index-- > 0;) {
        if (index + 1 < steps.size()) length += glm::distance(steps[index].Position, steps[index + 1].Position);
        steps[index].Along = length;
    }
    for (Step& step : steps) step.Along /= std::max(length, Tiny);
}

// Builds the ribbon around its centre line, so that every section faces the viewer.
void TrailRenderer::Cut(const Viewpoint& view) {
    if (steps.size() < 2) return;
    Vec3 sideIn = view.Right;
    for (std::size_t index = 0; index < steps.size(); ++index) {
        const Step& step = steps[index];
        const Vec3 toViewer = Normalized(view.Position - step.Position);
        const bool isFirst = index == 0, isLast = index + 1 == steps.size();
        const Vec3 way = isLast ? Vec3(0.0f) : steps[index + 1].Position - step.Position;
        Vec3 sideOut = Normalized(glm::cross(way, toViewer));
        if (sideOut == Vec3(0.0f)) sideOut = sideIn; // no usable direction: keep the previous side

        const float turn = isFirst ? 1.0f : glm::dot(sideIn, sideOut); // cosine of the ribbon's turn
        if (isFirst) {
            AddCap(step, sideOut, -way, toViewer);
            AddSection(step, sideOut, toViewer, true);
        } else if (turn < SharpestTurn) { // too sharp: end this ribbon and begin another one on top
            AddSection(step, sideIn, toViewer, false);
            AddCap(step, sideIn, step.Position - steps[index - 1].Position, toViewer);
            AddCap(step, sideOut, -way, toViewer);
            AddSection(step, sideOut, toViewer, true);
        } else { // go around the corner in several small turns
            const int cuts = 1 + static_cast<int>(std::acos(std::min(turn, 1.0f)) / WidestCut);
            for (int cut = 0; cut < cuts; ++cut) {
                const float share = (static_cast<float>(cut) + 0.5f) / static_cast<float>(cuts);
                AddSection(step, Normalized(glm::mix(sideIn, sideOut, share)), toViewer, false);
            }
        }
        if (isLast) AddCap(step, sideIn, step.Position - steps[index - 1].Position, toViewer);
        sideIn = sideOut;
    }
}

void TrailRenderer::AddSection(const Step& at, Vec3 side, Vec3 toViewer, bool isFirst) {
    const Vec3 edge = side * HalfWidth(at);
    const Section next{AddVertex(at, at.Position, 0.5f), AddVertex(at, at.Position - edge, 0.0f),
                       AddVertex(at, at.Position + edge, 1.0f)};
    if (!isFirst) {
        // In a tight turn, keep the inner edge in place until the ribbon has come around.
        if (Facing(before.Center, next.Left, before.Left, toViewer) < 0) positions[next.Left] = positions[before.Left];
        if (Facing(before.Center, before.Right, next.Right, toViewer) < 0)
            positions[next.Right] = positions[before.Right];
        AddTriangle(before.Center, next.Left, before.Left, toViewer);
        AddTriangle(before.Center, next.Center, next.Left, toViewer);
        AddTriangle(before.Center, before.Right, next.Right, toViewer);
        AddTriangle(before.Center, next.Right, next.Center, toViewer);
    }
    before = next;
}

// Adds half a disc, which rounds off an end of the ribbon. Its rim shows the edge of the texture.
void TrailRenderer::AddCap(const Step& at, Vec3 side, Vec3 outward, Vec3 toViewer) {
    const float radius = HalfWidth(at);
    if (CapVertices <= 0 || radius < Tiny) return;
    Vec3 tip = glm::cross(toViewer, side);
    const bool isAhead = glm::dot(tip, outward) > 0;
    if (!isAhead) tip = -tip;
    const int cuts = CapVertices / 2 + 1; // triangles per quarter of the disc
    const std::uint32_t center = AddVertex(at, at.Position, 0.5f);
    for (const float edge : {0.0f, 1.0f}) {
        for (int cut = 0; cut <= cuts; ++cut) {
            const float angle = (edge + static_cast<float>(cut) / static_cast<float>(cuts)) * Pi * 0.5f;
            const Vec3 rim = tip * std::sin(angle) - side * std::cos(angle);
            const std::uint32_t added = AddVertex(at, at.Position + rim * radius, edge);
            if (cut == 0) continue;
            if (isAhead)
                AddTriangle(center, added, added - 1, toViewer);
            else
                AddTriangle(center, added - 1, added, toViewer);
        }
    }
}

float TrailRenderer::HalfWidth(const Step& at) const {
    return 0.5f * WidthMultiplier * Width.At(std::max(at.Along, at.Age));
}

std::uint32_t TrailRenderer::AddVertex(const Step& at, Vec3 position, float across) {
    positions.push_back(position);
    uvs.emplace_back(at.Along, across, 0.0f);
    colors.push_back(Colors.At(std::max(at.Along, at.Age)));
    return static_cast<std::uint32_t>(positions.size() - 1);
}

// Positive when the viewer sees the triangle's front.
float TrailRenderer::Facing(std::uint32_t a, std::uint32_t b, std::uint32_t c, Vec3 toViewer) const {
    return glm::dot(glm::cross(positions[b] - positions[a], positions[c] - positions[a]), toViewer);
}

// Skips triangles that show their back: their neighbours cover them.
void TrailRenderer::AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c, Vec3 toViewer) {
    if (Facing(a, b, c, toViewer) > 0) triangles.insert(triangles.end(), {a, b, c});
}
