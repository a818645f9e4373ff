/*
 * Turns the scene's drawables into lists of draw calls for one frame. Make first fills Frame from
 * the camera, the sun and the environment, because the later steps read it. PlanShadows then
 * chooses the casters and the square of ground that the shadow map covers, and Collect chooses,
 * sorts and splits what the camera sees. Both hand their sorted items to Emit, which appends
 * placements to the shared list Places and adds a draw call or extends the last one.
 */
#include "engine/render/DrawPlan.h"

#include "engine/base/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Environment.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/ShaderFile.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <tuple>

namespace {
// Range of heights, in units, in which objects throw and catch shadows. Anything outside is ignored when the area of
// the shadow map is chosen.
constexpr float LowestShadow = -2.0f, HighestShadow = 4.0f;
constexpr float LowestSun = 0.2f; // sine of the sun's height; below it, shadows would be endless and are left out

// True when the whole box lies beyond one edge of the picture. False doesn't guarantee that it is visible.
bool IsOutside(const Bounds& box, const Mat4& viewProjection) {
    // glm stores columns, so the transposed matrix gives access to the rows. The last row plus or
    // minus one of the others is a plane of the view volume, positive on the inside.
    const Mat4 rows = glm::transpose(viewProjection);
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {1.0f, -1.0f}) {
            const Vec4 plane = rows[3] + rows[axis] * side;
            // How far the box extends towards the inside of the plane. The plane isn't normalized,
            // which is fine because only the sign of the sum matters.
            const float reach = glm::dot(glm::abs(Vec3(plane)), box.Extents);
            if (glm::dot(Vec3(plane), box.Center) + plane.w + reach < 0.0f) return true;
        }
    }
    return false;
}

PlacedMesh AtPlace(const Mat4& world, HalfColor tint) {
    // The columns of the transposed matrix are the rows of the world matrix. The fourth row is
    // left out, since it is (0, 0, 0, 1) for a placement.
    const Mat4 rows = glm::transpose(world);
    return {rows[0], rows[1], rows[2], tint};
}

PlacedMesh AtPlace(const Instance& instance, const glm::mat3& facing) {
    // Size is applied first, then the instance's own rotation, then the turn towards the camera. A
    // billboard can therefore spin within the plane of the picture.
    const glm::mat3 turn = facing * glm::mat3_cast(instance.Rotation) * instance.Size;
    const glm::mat3 rows = glm::transpose(turn);
    return {{rows[0], instance.Position.x},
            {rows[1], instance.Position.y},
            {rows[2], instance.Position.z},
            ToHalfLight(instance.Tint)};
}

bool CanJoin(const DrawCall& before, const DrawCall& next) {
    // Calls with overrides stay separate, because a call has one set of values for all its places.
    return before.Look == next.Look && before.Shape == next.Shape && before.Submesh == next.Submesh
           && before.ReceivesShadows == next.ReceivesShadows && !before.Overrides && !next.Overrides;
}

struct Extent {
    // Starts inside out, so that the first point added sets both corners.
    Vec2 Low{1e9f}, High{-1e9f};

    void Add(Vec2 point) {
        Low = glm::min(Low, point);
        High = glm::max(High, point);
    }
    // Also true for a single point or a line, which has no area to cover.
    bool IsEmpty() const { return Low.x >= High.x || Low.y >= High.y; }
};

// The area of the plane y = 0 where shadows can fall that the camera sees, up to a distance from it.
Extent VisibleGround(const FrameValues& frame, float nearest, float distance, Vec2 reach) {
    std::array<Vec3, 8> corners;
    for (std::size_t corner = 0; corner < 8; ++corner) {
        // The bits of the corner's number choose its side: 1 for right, 2 for top, 4 for far.
        // Corner 5 is far, right and bottom.
        const Vec3 ray = Vec3(frame.ViewForward) + Vec3(frame.ViewRight) * (corner & 1 ? 1.0f : -1.0f)
                         + Vec3(frame.ViewUp) * (corner & 2 ? 1.0f : -1.0f);
        corners[corner] = Vec3(frame.Eye) + ray * (corner & 4 ? distance : nearest);
    }
    Extent seen;
    for (std::size_t from = 0; from < 8; ++from) {
        for (const std::size_t axis : {1u, 2u, 4u}) {
            // Two corners that differ in one bit share an edge. Starting only from the corner
            // without that bit visits each of the 12 edges once.
            if (from & axis) continue;
            // Cut the edge to the range of heights.
            const Vec3 a = corners[from], way = corners[from | axis] - a;
            float begin = 0.0f, end = 1.0f;
            if (std::abs(way.y) > 1e-5f) {
                // The shares of the edge at which it crosses the two limits. An edge that falls
                // from height 10 to -10 has way.y = -20, so low = 0.6 and high = 0.3, and the part
                // from 0.3 to 0.6 remains. Falling edges meet the upper limit first, hence the min
                // and max.
                const float low = (LowestShadow - a.y) / way.y, high = (HighestShadow - a.y) / way.y;
                begin = std::max(begin, std::min(low, high));
                end = std::min(end, std::max(low, high));
            } else if (a.y < LowestShadow || a.y > HighestShadow) {
                continue;
            }
            // The edge ends before it reaches the range. From height 10 down to 7, begin would be
            // 2 and end 1.
            if (begin > end) continue;
            for (const float share : {begin, end}) {
                const Vec3 point = a + way * share;
                // Slides the point along the sunlight to the ground. The cut volume is convex and
                // has its corners on these cut edges, so their extent covers all of it.
                seen.Add(Vec2(point.x, point.z) + reach * point.y);
            }
        }
    }
    return seen;
}
// The sky is visible when a view ray passes over the edge of the ground. The corners of the picture are enough to
// check, because one of them has the highest ray.
bool SeesSky(const FrameValues& frame, float groundReach) {
    const Vec3 eye(frame.Eye);
    // The shortest way from below the eye to the edge of the ground, which is a circle around the
    // origin. From outside the circle or from ground level, the sky counts as visible.
    const float ahead = groundReach - glm::length(Vec2(eye.x, eye.z));
    if (ahead <= 0.0f || eye.y <= 0.0f) return true;
    for (const float right : {-1.0f, 1.0f}) {
        for (const float up : {-1.0f, 1.0f}) {
            const Vec4 way = frame.ViewForward + frame.ViewRight * right + frame.ViewUp * up;
            // Compares the ray's height above the edge with 0, multiplied out so that a ray
            // straight down doesn't divide by zero. With the eye 2 units up and the edge 100 away,
            // a ray misses the sky if it falls by 2 or more per 100 units.
            if (way.y * ahead > -eye.y * glm::length(Vec2(way.x, way.z))) return true;
        }
    }
    return false;
}
} // namespace

void DrawPlan::Make(const Camera* camera) {
    // Clearing comes before the test for a camera, so that no calls of the last frame remain
    // without one. The vectors keep their memory for the next frame.
    Places.clear();
    StillCasters.clear();
    Casters.clear();
    Solid.clear();
    Blended.clear();
    items.clear();
    casters.clear();
    ShowsPicture = false;
    ShadowTexels = 0;
    if (!camera) return;

    const Quat turn = camera->Object().WorldRotation();
    const Vec3 eye = camera->Object().WorldPosition();
    const float half = std::tan(Radians(camera->FieldOfView) * 0.5f);
    const Viewpoint viewpoint{eye, turn * Right, turn * Up, turn * Forward, half};
    Frame.ViewProjection = camera->Projection() * camera->View();
    Frame.Eye = Vec4(eye, static_cast<float>(Clock::Time()));
    Frame.ViewRight = Vec4(viewpoint.Right * half * Camera::Aspect(), 0.0f);
    Frame.ViewUp = Vec4(viewpoint.Up * half, 0.0f);
    Frame.ViewForward = Vec4(viewpoint.Forward, 0.0f);
    Background = ToLight(camera->Background);

    const DirectionalLight* sun = DirectionalLight::Current();
    Frame.Sunlight = sun ? ToLight(sun->Tint) * sun->Intensity : Vec4(0.0f);
    // Without a sun, the direction is still a valid unit vector, and Sunlight is zero.
    Frame.ToSun = sun ? Vec4(sun->Object().WorldRotation() * -Forward, Clamp01(sun->ShadowStrength)) : Vec4(Up, 0.0f);
    const Environment* environment = Environment::Current();
    Frame.SkyLight = environment ? ToLight(environment->AmbientSky) : Vec4(0.0f);
    Frame.SideLight = environment ? ToLight(environment->AmbientEquator) : Vec4(0.0f);
    Frame.GroundLight = environment ? ToLight(environment->AmbientGround) : Vec4(0.0f);

    // Prepare runs for all drawables before either pass asks for their bounds and meshes. Shadows
    // are planned before Collect, which needs ShadowTexels to decide whether objects receive them.
    for (Drawable* drawable : Drawable::All()) drawable->Prepare(viewpoint);
    PlanShadows(*camera);
    Collect(*camera, Frame.ViewProjection);

    if (const Material* sky = environment ? environment->Sky.Get() : nullptr;
        sky && sky->Program() && camera->ClearsToSky && SeesSky(Frame, environment->GroundReach)) {
        // Added after Collect has sorted the solid objects, so it stays last. It has no drawable,
        // so it bypasses Emit and gets a single place of its own.
        Solid.push_back({.Look = sky,
                         .Shape = &UnitSquare(),
                         .FirstPlace = static_cast<std::uint32_t>(Places.size()),
                         .PlaceCount = 1});
        Places.push_back(AtPlace(Mat4(1.0f), ToHalfLight(Color::White)));
    }
}

void DrawPlan::Collect(const Camera& camera, const Mat4& viewProjection) {
    const bool copiesPicture = camera.CopiesPicture && RenderQuality::Current().CopiesPicture;
    for (const Drawable* drawable : Drawable::All()) {
        const Bounds bounds = drawable->WorldBounds();
        if (IsOutside(bounds, viewProjection)) continue;
        const Mesh* shape = drawable->Geometry();
        for (int submesh = 0; shape && submesh < shape->SubmeshCount(); ++submesh) {
            const Material* look = drawable->Look(submesh);
            const Shader* program = look ? look->Program() : nullptr;
            if (!program || program->File().Queue == DrawQueue::Canvas) continue;
            if (shape->Triangles(submesh).empty()) continue;
            const ShaderFile& file = program->File();
            Item item{drawable, {}, program, static_cast<int>(file.Queue), 0, 0.0f};
            // Empty overrides become null, and nothing receives shadows when there is no shadow
            // map. Both let more calls join.
            item.Call = {.Look = look,
                         .Overrides = drawable->Overrides.Values().empty() ? nullptr : &drawable->Overrides,
                         .Shape = shape,
                         .Submesh = submesh,
                         .ReceivesShadows = drawable->ReceivesShadows && ShadowTexels > 0};
            if (file.Queue == DrawQueue::Blended) {
                item.Order = drawable->SortingOrder;
                item.Distance = glm::distance(bounds.Center, Vec3(Frame.Eye));
                // Reached only for objects that passed the test against the picture's edges, so a
                // refracting material out of view causes no copy.
                ShowsPicture |= file.ReadsPicture && copiesPicture;
            }
            items.push_back(item);
        }
    }
    const auto blended = std::partition(items.begin(), items.end(), [](const Item& item) {
        return item.Queue != static_cast<int>(DrawQueue::Blended);
    });
    // Group solid objects by shader, material and mesh, so that the graphics card changes its state rarely.
    std::sort(items.begin(), blended, [](const Item& a, const Item& b) {
        return std::tie(a.Queue, a.Program, a.Call.Look, a.Call.Shape, a.Call.Submesh)
               < std::tie(b.Queue, b.Program, b.Call.Look, b.Call.Shape, b.Call.Submesh);
    });
    // Lower sorting orders come first, and within one order the farthest: distances 10 and 3
    // compare as -10 and -3. The object's id and the submesh settle ties, so that equal distances
    // don't swap places between frames.
    std::sort(blended, items.end(), [](const Item& a, const Item& b) {
        return std::tuple(a.Order, -a.Distance, a.From->Object().Id(), a.Call.Submesh)
               < std::tuple(b.Order, -b.Distance, b.From->Object().Id(), b.Call.Submesh);
    });
    const auto solidCount = static_cast<std::size_t>(blended - items.begin());
    for (std::size_t index = 0; index < items.size(); ++index) Emit(items[index], index < solidCount ? Solid : Blended);
}

void DrawPlan::PlanShadows(const Camera& camera) {
    const RenderQuality& quality = RenderQuality::Current();
    const DirectionalLight* sun = DirectionalLight::Current();
    // Every early return in this method leaves ShadowTexels at 0, as Make set it, which means no
    // shadows.
    if (!sun || !camera.Shadows || quality.ShadowDistance <= 0.0f || quality.Shadows == ShadowKind::None
        || sun->Shadows == ShadowKind::None)
        return;
    if (Frame.ToSun.y < LowestSun) return;
    // The test above keeps this division away from 0 and limits the shift to about 4.9 units per
    // unit of height. For ToSun = (0.6, 0.8, 0), a point 4 units up throws its shadow 3 units
    // towards -x.
    const Vec2 reach = -Vec2(Frame.ToSun.x, Frame.ToSun.z) / Frame.ToSun.y;
    const Extent seen = VisibleGround(Frame, camera.Near, std::min(camera.Far, quality.ShadowDistance), reach);
    Extent thrown;
    StillShadows = 0;
    for (Drawable* drawable : Drawable::All()) {
        if (!drawable->CastsShadows) continue;
        const Bounds bounds = drawable->WorldBounds();
        const Vec2 center = Vec2(bounds.Center.x, bounds.Center.z) + reach * bounds.Center.y;
        // The shadow of the box is its footprint, widened by the shift between its middle and its
        // top. With reach -0.75 in x, a box 2 high and 1 wide, standing at x = 0, has its shadow's
        // centre at -0.75 and a half width of 1.25, so it covers -2 to 0.5.
        const Vec2 half = Vec2(bounds.Extents.x, bounds.Extents.z) + glm::abs(reach) * bounds.Extents.y;
        // Only the part of the shadow that the camera can see counts, which keeps the map's square
        // small and its texels fine.
        const Vec2 low = glm::max(center - half, seen.Low), high = glm::min(center + half, seen.High);
        if (low.x >= high.x || low.y >= high.y) continue;
        // StillShadow counts its calls as frames, so it must be called no more than once per
        // drawable in a plan.
        const std::uint32_t still = drawable->StillShadow();
        StillShadows += still; // a sum, so the order of the drawables doesn't matter
        const Mesh* shape = drawable->Geometry();
        for (int submesh = 0; shape && submesh < shape->SubmeshCount(); ++submesh) {
            const Material* look = drawable->Look(submesh);
            const Shader* program = look ? look->Program() : nullptr;
            if (!program || shape->Triangles(submesh).empty()) continue;
            thrown.Add(low);
            thrown.Add(high);
            casters.push_back({drawable,
                               {.Look = look,
                                .Overrides = drawable->Overrides.Values().empty() ? nullptr : &drawable->Overrides,
                                .Shape = shape,
                                .Submesh = submesh},
                               program,
                               still ? 0 : 1,
                               0,
                               0.0f});
        }
    }
    if (thrown.IsEmpty()) return;

    SoftShadows = quality.Shadows == ShadowKind::Soft && sun->Shadows == ShadowKind::Soft;
    ShadowTexels = std::clamp(quality.ShadowSize / (SoftShadows ? 4 : 2), 16, 4096);
    // Round the square to whole units: it then rarely changes while objects move, and the still shadows can be kept.
    const Vec2 size = thrown.High - thrown.Low;
    // The extra unit leaves at least half a unit of margin on either side, as much as rounding can
    // move the corner. An extent from 2.3 to 12.3 gives side 12 and corner 1, and so covers 1 to
    // 13.
    const float side = std::ceil(std::max(size.x, size.y) * 1.05f) + 1.0f;
    const Vec2 corner = glm::round((thrown.Low + thrown.High - side) * 0.5f);
    Frame.ShadowReach = Vec4(reach, 0.0f, 0.0f);
    Frame.ShadowArea = Vec4(corner, 1.0f / side, 1.0f / static_cast<float>(ShadowTexels));

    // Still shadows depend on the map's square, its resolution and the sun's direction too, so a
    // change in these must also change the number.
    for (const float value : {corner.x, corner.y, side, reach.x, reach.y, static_cast<float>(ShadowTexels)})
        StillShadows = StillShadows * 31u + std::bit_cast<std::uint32_t>(value);

    std::sort(casters.begin(), casters.end(), [](const Item& a, const Item& b) {
        return std::tie(a.Program, a.Call.Look, a.Call.Shape, a.Call.Submesh)
               < std::tie(b.Program, b.Call.Look, b.Call.Shape, b.Call.Submesh);
    });
    for (const Item& item : casters) Emit(item, item.Queue == 0 ? StillCasters : Casters);
}

void DrawPlan::Emit(const Item& item, std::vector<DrawCall>& into) {
    const auto first = static_cast<std::uint32_t>(Places.size());
    if (const auto* swarm = dynamic_cast<const InstanceRenderer*>(item.From)) {
        // The columns are the picture's right, up and forward directions, so a square in the xy
        // plane faces the camera. ViewRight and ViewUp are scaled to the picture's size and must
        // be normalized first.
        const glm::mat3 facing =
            !swarm->AreBillboards()
                ? glm::mat3(1.0f)
                : glm::mat3(Normalized(Vec3(Frame.ViewRight)), Normalized(Vec3(Frame.ViewUp)), Vec3(Frame.ViewForward));
        for (const Instance& instance : swarm->Instances) Places.push_back(AtPlace(instance, facing));
    } else {
        Places.push_back(AtPlace(item.From->Placement(), ToHalfLight(Color::White)));
    }
    const auto count = static_cast<std::uint32_t>(Places.size()) - first;
    // An instance renderer without instances adds no call.
    if (count == 0) return;
    if (!into.empty() && CanJoin(into.back(), item.Call)) {
        into.back().PlaceCount += count;
        return;
    }
    into.push_back(item.Call);
    into.back().FirstPlace = first;
    into.back().PlaceCount = count;
}
