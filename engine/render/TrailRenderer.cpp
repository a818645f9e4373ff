#include "engine/render/TrailRenderer.h"

#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {
constexpr float Tiny = 1e-4f;             // units; steps below it have no direction
constexpr std::size_t UsualSections = 64; // memory for so many is taken at once

// Twice the area of a triangle, positive when the viewer sees its front.
float Facing(Vec3 a, Vec3 b, Vec3 c, Vec3 toViewer) { return glm::dot(glm::cross(b - a, c - a), toViewer); }
} // namespace

TrailRenderer::TrailRenderer() {
    constexpr std::size_t vertices = UsualSections * 2 + 32; // and the caps
    places.reserve(UsualSections);
    sections.reserve(UsualSections);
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
    // The last place before the oldest living one stays too: the end glides from there to the next.
    const double oldest = Clock::Time() - Lifetime;
    std::size_t gone = 0;
    while (gone < places.size() && places[gone].Left <= oldest) {
        const bool last = gone + 1 == places.size();
        if (last ? emitting && !begins : !places[gone + 1].Begins && places[gone + 1].Left > oldest) break;
        ++gone;
    }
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
        Fill(view);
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

// The middle line of one ribbon, from its end to the object.
void TrailRenderer::Lay(std::size_t first, std::size_t end, bool attached) {
    const double now = Clock::Time(), oldest = now - Lifetime;
    sections.clear();
    const auto add = [this, now](Vec3 center, double left) {
        if (!sections.empty() && glm::distance(sections.back().Center, center) < Tiny) return;
        sections.push_back({.Center = center, .Age = static_cast<float>(now - left) / std::max(Lifetime, Tiny)});
    };
    for (std::size_t index = first; index < end; ++index) {
        const Place& place = places[index];
        if (place.Left >= oldest) {
            add(place.Position, place.Left);
            continue;
        }
        const bool last = index + 1 == end;
        if (last && !attached) continue;
        const Vec3 next = last ? Object().WorldPosition() : places[index + 1].Position;
        const double until = last ? now : places[index + 1].Left;
        if (until > oldest)
            add(glm::mix(place.Position, next, static_cast<float>((oldest - place.Left) / (until - place.Left))),
                oldest);
    }
    if (attached) add(Object().WorldPosition(), now);

    float length = 0;
    for (std::size_t index = sections.size(); index-- > 0;) {
        if (index + 1 < sections.size()) length += glm::distance(sections[index].Center, sections[index + 1].Center);
        sections[index].Along = length;
    }
    for (Section& section : sections) section.Along /= std::max(length, Tiny);
}

// Where its edges run. In a tight turn the inner edge waits until the ribbon has come around.
void TrailRenderer::Cut(const Viewpoint& view) {
    Vec3 side = view.Right;
    for (std::size_t index = 0; index < sections.size(); ++index) {
        Section& section = sections[index];
        const Vec3 in = index > 0 ? Normalized(section.Center - sections[index - 1].Center) : Vec3(0.0f);
        const Vec3 out = index + 1 < sections.size() ? Normalized(sections[index + 1].Center - section.Center) : in;
        const Vec3 toViewer = Normalized(view.Position - section.Center);
        Vec3 across = Normalized(glm::cross(in + out, toViewer));
        if (across == Vec3(0.0f)) across = side;
        if (index > 0 && glm::dot(across, side) < 0) across = -across; // it turned back: fold, don't twist
        side = across;
        const float half = 0.5f * WidthMultiplier * Width.At(std::max(section.Along, section.Age));
        section.Left = section.Center - side * half;
        section.Right = section.Center + side * half;
        if (index == 0) continue;

        const Section& before = sections[index - 1];
        const Vec3 ahead = glm::cross(before.Right - before.Left, toViewer);
        const float forward = glm::dot(ahead, in) < 0 ? -1.0f : 1.0f;
        if (glm::dot(section.Left - before.Left, ahead) * forward < 0) section.Left = before.Left;
        if (glm::dot(section.Right - before.Right, ahead) * forward < 0) section.Right = before.Right;
        // Edges that still cross would leave an hourglass.
        const float first = Facing(before.Left, before.Right, section.Right, toViewer);
        const float second = Facing(before.Left, section.Right, section.Left, toViewer);
        if (first * second >= 0) continue;
        if (std::abs(first) > std::abs(second))
            section.Left = before.Left;
        else
            section.Right = before.Right;
    }
}

void TrailRenderer::Fill(const Viewpoint& view) {
    if (sections.size() < 2) return;
    std::uint32_t before = 0;
    for (std::size_t index = 0; index < sections.size(); ++index) {
        const Section& section = sections[index];
        const Color color = Colors.At(std::max(section.Along, section.Age));
        const std::uint32_t left = AddVertex(section.Left, section.Along, 0, color);
        AddVertex(section.Right, section.Along, 1, color);
        if (index > 0) {
            const Vec3 toViewer = view.Position - section.Center;
            const Section& last = sections[index - 1];
            // Both triangles of a stretch turn the same way; after a fold they show their other side.
            const bool turned = Facing(last.Left, last.Right, section.Right, toViewer)
                                    + Facing(last.Left, section.Right, section.Left, toViewer)
                                < 0;
            AddTriangle(before, before + 1, left + 1, turned);
            AddTriangle(before, left + 1, left, turned);
        }
        before = left;
    }
    const Section& end = sections.front();
    const Section& object = sections.back();
    AddCap(end, end.Center - sections[1].Center, view.Position - end.Center);
    AddCap(object, object.Center - sections[sections.size() - 2].Center, view.Position - object.Center);
}

// Half a disk, whose rim is the texture's edge.
void TrailRenderer::AddCap(const Section& section, Vec3 outward, Vec3 toViewer) {
    const Vec3 half = (section.Right - section.Left) * 0.5f;
    const float radius = glm::length(half);
    if (CapVertices <= 0 || radius < Tiny) return;
    const Vec3 center = section.Center;
    const Vec3 tip = Normalized(outward - half * (glm::dot(outward, half) / (radius * radius))) * radius;
    const Color color = Colors.At(std::max(section.Along, section.Age));
    const int steps = CapVertices / 2 + 1; // in a quarter
    const std::uint32_t middle = AddVertex(center, section.Along, 0.5f, color);
    const bool turned = Facing(center, center - half, center + tip, toViewer) < 0;
    for (const float edge : {0.0f, 1.0f}) {
        for (int step = 0; step <= steps; ++step) {
            const float angle = (edge + static_cast<float>(step) / static_cast<float>(steps)) * Pi * 0.5f;
            const std::uint32_t rim =
                AddVertex(center - half * std::cos(angle) + tip * std::sin(angle), section.Along, edge, color);
            if (step > 0) AddTriangle(middle, rim - 1, rim, turned);
        }
    }
}

std::uint32_t TrailRenderer::AddVertex(Vec3 position, float along, float across, Color color) {
    positions.push_back(position);
    uvs.emplace_back(along, across, 0.0f);
    colors.push_back(color);
    return static_cast<std::uint32_t>(positions.size() - 1);
}

void TrailRenderer::AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c, bool turned) {
    triangles.insert(triangles.end(), {a, turned ? c : b, turned ? b : c});
}
