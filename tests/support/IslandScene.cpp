/*
 * Builds a scene in code: sea, sky, a round stone island with plants and rocks, breathing
 * creatures and a plate for the canvas. The constructor makes world, island and creatures in that
 * order and then aims the camera that the world step created. Surfaces are painted texel by texel,
 * and shapes collect corners and triangles before they become meshes. The scene's objects use
 * textures, meshes and materials that this class owns, so the objects must go first. Noise and
 * chance start from fixed numbers, and animation advances through Move, not through a clock.
 */
#include "tests/support/IslandScene.h"

#include "engine/app/Display.h"
#include "engine/scene/Scene.h"

#include <cmath>
#include <random>

namespace {
constexpr float Radius = 7.5f, WaterLevel = -0.55f;

// Hashes a grid place to a number from 0 to 1, the same for the same input. Unsigned arithmetic
// lets the products wrap around, also for negative places. 24 bits are kept because a float holds
// them exactly.
float Random(int x, int y, int seed) {
    std::uint32_t mixed = static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(y) * 668265263u
                          + static_cast<std::uint32_t>(seed) * 1013904223u;
    mixed = (mixed ^ (mixed >> 13)) * 1274126177u;
    return static_cast<float>((mixed ^ (mixed >> 16)) & 0xffffffu) / 16777215.0f;
}

// Rises from 0 at low to 1 at high with level ends. The two may be swapped to fall instead, as
// Smooth(1, 0.25, d) does, but must not be equal.
float Smooth(float low, float high, float value) {
    const float share = Clamp01((value - low) / (high - low));
    return share * share * (3.0f - 2.0f * share);
}

// Cloudy noise that repeats after the given period.
float Cloud(float x, float y, int octaves, int seed, int period) {
    float sum = 0, weight = 0, share = 0.5f;
    for (int octave = 0; octave < octaves; ++octave) {
        const int left = static_cast<int>(std::floor(x)), low = static_cast<int>(std::floor(y));
        const auto at = [&](int i, int j) {
            // A period of 0 means no repetition. Otherwise places wrap around, so -1 with period 8
            // reads place 7.
            return period ? Random((i % period + period) % period, (j % period + period) % period, seed)
                          : Random(i, j, seed);
        };
        const float tx = Smooth(0, 1, x - std::floor(x)), ty = Smooth(0, 1, y - std::floor(y));
        sum += share
               * glm::mix(glm::mix(at(left, low), at(left + 1, low), tx),
                          glm::mix(at(left, low + 1), at(left + 1, low + 1), tx), ty);
        weight += share;
        // Each octave is twice as fine and half as strong. The period doubles with the
        // coordinates, so the sum still repeats over the same distance.
        x *= 2, y *= 2, share *= 0.5f, seed += 31, period *= 2;
    }
    // Divides by the weights used, 0.9375 for four octaves, which keeps the result between 0 and
    // 1. At least one octave is needed.
    return sum / weight;
}

template <class Painter>
std::unique_ptr<Texture> Paint(const char* name, int width, int height, TextureSettings settings, Painter paint) {
    auto texture = std::make_unique<Texture>(name, width, height, settings);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            texture->Pixels()[static_cast<std::size_t>(y * width + x)] = Color32(paint(x, y));
    return texture;
}

// Depth of a rounded cut: 1 on its line, 0.75 at half the width and 0 from the width on.
float Groove(float distance, float width) {
    return distance < width ? 1.0f - distance * distance / (width * width) : 0.0f;
}

// A stone floor of rings of pavers; every other ring has carved spirals. Alpha holds the height of the relief.
Color PaintFloor(float x, float z) {
    // Outer radii from the rim inwards. A radius of 6 is within 6.2 but not within 5.2, so it
    // belongs to ring 1; ring 5 is the disc in the middle.
    constexpr float Rings[] = {7.5f, 6.2f, 5.2f, 4.0f, 2.9f, 1.9f};
    const float radius = std::hypot(x, z), angle = std::atan2(z, x) / Tau + 0.5f;
    int ring = 0;
    while (ring < 5 && radius <= Rings[ring + 1]) ++ring;
    const float outer = Rings[ring], inner = ring < 5 ? Rings[ring + 1] : 0.0f, middle = (outer + inner) * 0.5f;
    const float mottled = Cloud(0.9f * x + 3.7f, 0.9f * z - 1.3f, 4, 11, 0), grain = Cloud(28 * x, 28 * z, 1, 12, 0);
    Vec3 color = Vec3(0.86f, 0.75f, 0.6f) * (0.86f + 0.26f * mottled) * (0.95f + 0.1f * grain);
    float height = 1.0f + (mottled - 0.5f) * 0.12f, carved = 0;
    for (int edge = 1; edge < 6; ++edge) carved = std::max(carved, Groove(std::abs(radius - Rings[edge]), 0.055f));
    const auto spiral = [](float px, float py, float pitch) {
        // Whole numbers of turns lie on the arm of the spiral, so the distance to the nearest
        // whole number, times the pitch, is the distance to the arm.
        const float turns = std::hypot(px, py) / pitch - (std::atan2(py, px) + Pi) / Tau;
        return std::abs(turns - std::round(turns)) * pitch;
    };
    if (ring == 5) {
        carved = std::max(carved, Smooth(0, 0.2f, 1.4f - radius) * Groove(spiral(x, z, 0.43f), 0.04f));
    } else {
        // A whole number of pavers, so that the ring closes. Ring 1 has its middle at 5.7, and 5.7
        // * Tau / 1.6 = 22.4 gives 22.
        const float count = std::max(8.0f, std::round(middle * Tau / (ring == 0 ? 1.25f : 1.6f)));
        const float block = Random(ring, 7, 5) + angle * count, within = block - std::floor(block);
        // The remainder joins both ends of the circle: with 22 pavers and a shift of 0.3, the
        // pieces at 0.3 and at 22.2 both belong to paver 0.
        const int number = static_cast<int>(block) % static_cast<int>(count);
        const float length = radius * Tau / count, along = length * (within - 0.5f), across = radius - middle;
        color *= 0.92f + 0.16f * Random(number, ring, 21);
        height += (Random(number, ring, 22) - 0.5f) * 0.08f;
        carved = std::max(carved, 0.8f * Groove(length * std::min(within, 1.0f - within), 0.04f));
        if (ring == 1 || ring == 3) {
            const float size = std::min(0.36f * (outer - inner), 0.34f), off = std::hypot(along, across);
            if (off > 0.035f && off < size)
                carved = std::max(carved, 0.9f * Groove(spiral(along, across, size / 2.6f), 0.022f));
        }
    }
    color = glm::mix(color, Vec3(0.58f, 0.47f, 0.37f), 0.75f * carved);
    height -= 0.55f * carved;
    const float moss =
        Smooth(0.48f, 0.62f, Cloud(1.3f * x + 5, 1.3f * z, 3, 51, 0)) * Smooth(Radius - 0.75f, Radius - 0.1f, radius);
    color = glm::mix(color, Vec3(0.32f, 0.5f, 0.18f), moss);
    // Heights from 0.35 to 1 become alpha from 0.55 to 1. A fully carved place of height 0.45 gets
    // about 0.62.
    return {color.x, color.y, color.z, 0.55f + 0.45f * Clamp01((height - 0.35f) / 0.65f)};
}

// Collects triangles for a mesh. List their corners so that cross(b - a, c - a) points outward.
struct Shape {
    // The lists of positions, normals, uvs and colours run in parallel: one index means the same
    // corner in each.
    std::vector<Vec3> Positions, Normals, Uvs;
    std::vector<Color> Colors;
    std::vector<std::uint32_t> Triangles[2];

    std::uint32_t Add(Vec3 position, Vec3 normal, Color color = {}, Vec3 uv = Vec3(0.0f)) {
        Positions.push_back(position);
        Normals.push_back(normal);
        Colors.push_back(color);
        Uvs.push_back(uv);
        return static_cast<std::uint32_t>(Positions.size()) - 1;
    }
    // Adds an ellipsoid of rows from pole to pole and twice as many columns. Sway goes into the
    // first uv value and grows towards the top. With sway 0 and some roughness the upper sides
    // turn mossy.
    void AddBall(Vec3 center, Vec3 radii, Quat turn, Color color, float rough, int seed, float sway = 0, int rows = 5) {
        const auto start = static_cast<std::uint32_t>(Positions.size()), columns = static_cast<std::uint32_t>(rows * 2);
        for (int row = 0; row <= rows; ++row)
            for (std::uint32_t column = 0; column <= columns; ++column) {
                const float down = Pi * static_cast<float>(row) / static_cast<float>(rows);
                const float around = Tau * static_cast<float>(column) / static_cast<float>(columns);
                const Vec3 way(std::sin(down) * std::cos(around), std::cos(down), std::sin(down) * std::sin(around));
                // The last column repeats the first, so its bump is taken from column 0; otherwise
                // the seam would gape.
                const float bump = 1.0f + rough * (Random(row, static_cast<int>(column % columns), seed) * 2.0f - 1.0f);
                // Dividing by the radii tilts the normal correctly for a flattened ball. The bumps
                // do not affect it.
                const Vec3 normal = Normalized(turn * (way / radii));
                const bool mossy = sway == 0 && rough > 0;
                Add(center + turn * (way * radii * bump), normal,
                    Lerp(color, {0.42f, 0.55f, 0.22f}, mossy ? Smooth(0.35f, 0.95f, normal.y) * 0.75f : 0),
                    Vec3(sway * std::max(way.y, 0.0f), 0, 0));
            }
        for (std::uint32_t row = 0; row < static_cast<std::uint32_t>(rows); ++row)
            for (std::uint32_t column = 0; column < columns; ++column) {
                const std::uint32_t at = start + row * (columns + 1) + column;
                Triangles[0].insert(Triangles[0].end(),
                                    {at, at + 1, at + columns + 2, at, at + columns + 2, at + columns + 1});
            }
    }
    std::unique_ptr<Mesh> Finish(const char* name) const {
        auto mesh = std::make_unique<Mesh>(name);
        mesh->SetPositions(Positions);
        mesh->SetNormals(Normals);
        mesh->SetUvs(Uvs);
        mesh->SetColors(Colors);
        mesh->SetTriangles(Triangles[0], 0);
        if (!Triangles[1].empty()) mesh->SetTriangles(Triangles[1], 1);
        mesh->RecalculateBounds();
        return mesh;
    }
};
} // namespace

IslandScene::IslandScene(int count) {
    BuildWorld();
    BuildIsland();
    constexpr Color Colors[] = {{1, 0.25f, 0.32f}, {0.25f, 0.6f, 1}, {0.3f, 0.85f, 0.35f}, {1, 0.8f, 0.2f},
                                {0.7f, 0.35f, 1},  {1, 0.5f, 0.75f}, {0.25f, 0.9f, 0.8f},  {1, 0.55f, 0.15f}};
    for (int number = 0; number < count; ++number) {
        const float turn = Tau * static_cast<float>(number) / static_cast<float>(std::max(count, 1)) + 0.4f;
        // Even numbers stand on an inner circle and odd ones on an outer circle, both on the
        // island.
        const float off = number % 2 ? 5.0f : 2.8f;
        BuildCreature({off * std::cos(turn), off * std::sin(turn)}, Colors[number % 8], static_cast<float>(number));
    }
    const auto width = static_cast<float>(Display::Width()), height = static_cast<float>(Display::Height());
    // Corners in pixels. On a display of 1000 by 500 the plate goes from 20 to 180 across and from
    // 430 to 480 up.
    for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
        Plate.Vertices.push_back(
            {.Position = Vec2(width * 0.02f, height * 0.86f) + corner * Vec2(width * 0.16f, height * 0.1f),
             .Uv = corner,
             .Tint = Color32(38, 52, 120, 210)});
    Plate.Indices = {0, 1, 2, 0, 2, 3};
    Plate.Batches.push_back({.IndexCount = 6});
    Plate.Version = 1;
    LookAtMatch();
}

// Runs before the members are destroyed, so the objects leave while their meshes, materials and
// textures still exist.
IslandScene::~IslandScene() { Scene::Clear(); }

// The reference stays valid when the list grows, because the list holds pointers.
Material& IslandScene::Make(const char* shader) {
    materials.push_back(std::make_unique<Material>(shader, Shader::Load(shader)));
    return *materials.back();
}

Mesh& IslandScene::Keep(std::unique_ptr<Mesh> mesh) {
    meshes.push_back(std::move(mesh));
    return *meshes.back();
}

void IslandScene::BuildWorld() {
    SceneObject& sunlight = SceneObject::Create("Sun");
    sunlight.SetRotation(LookRotation({0.55f, -0.78f, 0.28f}));
    Sun = &sunlight.Add<DirectionalLight>();
    Sun->Tint = {1, 0.96f, 0.88f};
    Sun->Intensity = 1.15f;
    Sun->ShadowStrength = 0.8f;

    // The normals of the waves come from the height differences of neighbouring texels.
    constexpr int Size = 256;
    // 256 texels span 8 units of noise with period 8, so the picture has no seam when repeated,
    // and asking for texel -1 gives the height of texel 255.
    const auto height = [](int x, int y) {
        return Cloud((static_cast<float>(x) + 0.5f) / Size * 8, (static_cast<float>(y) + 0.5f) / Size * 8, 4, 81, 8);
    };
    textures.push_back(Paint("Waves", Size, Size, {.IsData = true, .Mips = true, .Repeat = true}, [&](int x, int y) {
        const Vec3 slope = Normalized(
            Vec3((height(x + 1, y) - height(x - 1, y)) * -12, (height(x, y + 1) - height(x, y - 1)) * -12, 1));
        return Color(slope.x * 0.5f + 0.5f, slope.y * 0.5f + 0.5f, slope.z * 0.5f + 0.5f, height(x, y));
    }));
    ShaderGlobals().Set(PropertyId("_QZ_WaterNoise"), Ref<Texture>(textures.back().get()));
    // The reverse of the direction of the sunlight above. Change both together, or the glow in the
    // sky will not match the light.
    const Vec3 toSun = Normalized(Vec3(-0.55f, 0.78f, -0.28f));
    textures.push_back(Paint("Surroundings", 256, 128, {.Mips = true}, [&](int x, int y) {
        const float up = ((static_cast<float>(y) + 0.5f) / 128 - 0.5f) * Pi,
                    around = ((static_cast<float>(x) + 0.5f) / 256 - 0.5f) * Tau;
        const Vec3 way(std::cos(up) * std::sin(around), std::sin(up), std::cos(up) * std::cos(around));
        if (way.y < -0.075f) return Color(0.8f, 0.68f, 0.53f);
        if (way.y < 0) return Color(0.1f, 0.5f, 0.78f);
        // Dividing by the height of the view spreads the noise over a flat layer of clouds. The
        // added 0.12 keeps the divisor above zero at the horizon.
        const float puff =
            Smooth(0.5f, 0.74f, Cloud(way.x / (way.y + 0.12f) * 1.1f + 7, way.z / (way.y + 0.12f) * 1.1f, 4, 71, 0));
        Vec3 color = glm::mix(Vec3(0.8f, 0.91f, 1.0f), Vec3(0.2f, 0.48f, 0.95f), std::sqrt(way.y));
        color =
            glm::mix(color, Vec3(1.0f), puff * 0.9f) + std::pow(std::max(glm::dot(way, toSun), 0.0f), 60.0f) * 0.45f;
        return Color(color.x, color.y, color.z);
    }));
    ShaderGlobals().Set(PropertyId("_QZ_EnvMap"), Ref<Texture>(textures.back().get()));
    ShaderGlobals().Set(PropertyId("_QZ_Island"), Vec4(0.0f));
    ShaderGlobals().Set(PropertyId("_QZ_IslandRadius"), Radius);

    SceneObject& world = SceneObject::Create("World");
    Environment& environment = world.Add<Environment>();
    environment.AmbientSky = {0.58f, 0.7f, 0.88f};
    environment.AmbientEquator = {0.52f, 0.55f, 0.61f};
    environment.AmbientGround = {0.46f, 0.4f, 0.34f};
    environment.Sky = Make("Quorbel/Sky");

    Effects = &world.Add<PostProcessing>();
    Effects->Bloom = {.Active = true, .Threshold = 1.0f, .Intensity = 0.8f, .Scatter = 0.62f};
    Effects->ToneCurve.Active = true;
    Effects->Grading = {.Active = true, .Exposure = 0.1f, .Contrast = 4, .Saturation = 8};

    View = &SceneObject::Create("Camera").Add<Camera>();
    View->Far = 300;
    View->ClearsToSky = true;

    Shape sea;
    for (int ring = 0; ring <= 48; ++ring)
        for (int spoke = 0; spoke < 96; ++spoke) {
            // The power crowds the rings near the island: ring 24 of 48 lies at 25.8, not at 45.
            // Ring 0 is 96 corners in one place.
            const float radius = 90 * std::pow(static_cast<float>(ring) / 48, 1.8f),
                        turn = Tau * static_cast<float>(spoke) / 96;
            sea.Add({radius * std::cos(turn), 0, radius * std::sin(turn)}, Up);
        }
    for (std::uint32_t ring = 0; ring < 48; ++ring)
        for (std::uint32_t spoke = 0; spoke < 96; ++spoke) {
            const std::uint32_t next = (spoke + 1) % 96, in = 96 * ring, out = in + 96;
            sea.Triangles[0].insert(sea.Triangles[0].end(),
                                    {in + spoke, out + next, out + spoke, in + spoke, in + next, out + next});
        }
    SceneObject& water = SceneObject::Create("Sea");
    water.SetPosition({0, WaterLevel, 0});
    Material& look = Make("Quorbel/Water");
    look.Set(PropertyId("_Shore"), 1.0f);
    water.Add<MeshRenderer>(&Keep(sea.Finish("Sea")), &look).CastsShadows = false;
}

void IslandScene::BuildIsland() {
    // Half the side of the square that the floor picture covers. It must exceed the radius, and
    // the painter and the uvs below must use the same value.
    constexpr float Extent = 7.9f;
    textures.push_back(Paint("Floor", 1024, 1024, {.Mips = true}, [](int x, int y) {
        return PaintFloor((static_cast<float>(x) + 0.5f) / 512 * Extent - Extent,
                          (static_cast<float>(y) + 0.5f) / 512 * Extent - Extent);
    }));
    Material& floor = Make("Quorbel/Stone");
    floor.Set(Material::TextureId, Ref<Texture>(textures.back().get()));
    Material& wall = Make("Quorbel/LitVertex");

    Shape slab;
    const std::uint32_t middle = slab.Add({0, 0, 0}, Up, {}, {0.5f, 0.5f, 0});
    constexpr std::uint32_t Spokes = 96;
    // Adds one circle of corners and returns the index of its first. A tilt of 0 points the normal
    // up; 50 makes it nearly level.
    const auto addRing = [&](float radius, float height, float tilt, Color color) {
        const auto first = static_cast<std::uint32_t>(slab.Positions.size());
        for (std::uint32_t spoke = 0; spoke < Spokes; ++spoke) {
            const float turn = Tau * static_cast<float>(spoke) / Spokes;
            const Vec3 way(std::cos(turn), 0, std::sin(turn));
            // The rim at 7.5 along x gets 7.5 / 7.9 * 0.5 + 0.5 = 0.975, the place where the
            // painter put that point.
            slab.Add(way * radius + Up * height, Normalized(Up + way * tilt), color,
                     Vec3(Vec2(way.x, way.z) * radius / Extent * 0.5f + 0.5f, 0));
        }
        return first;
    };
    const std::uint32_t rings[] = {addRing(Radius - 0.08f, 0, 0, {}), addRing(Radius, -0.08f, 1.2f, {})};
    const Color foot(0.55f, 0.47f, 0.38f);
    // Repeats the lower edge with sideways normals, because shared corners would round off the
    // shading. The wall ends at -1.9, well below the water.
    const std::uint32_t sides[] = {addRing(Radius, -0.08f, 50, foot), addRing(Radius + 0.05f, -1.9f, 50, foot)};
    for (std::uint32_t spoke = 0; spoke < Spokes; ++spoke) {
        const std::uint32_t next = (spoke + 1) % Spokes;
        slab.Triangles[0].insert(slab.Triangles[0].end(), {middle, rings[0] + next, rings[0] + spoke});
        // The sloping edge goes to the floor's list and the wall to the second, which gets its own
        // material below.
        for (const auto& [list, high, low] : {std::tuple(0, rings[0], rings[1]), {1, sides[0], sides[1]}})
            slab.Triangles[list].insert(slab.Triangles[list].end(),
                                        {high + spoke, high + next, low + next, high + spoke, low + next, low + spoke});
    }
    MeshRenderer& island = SceneObject::Create("Island").Add<MeshRenderer>(&Keep(slab.Finish("Island")), &floor);
    island.SetLook(&wall, 1);

    // Stones, bushes and flowers along the rim, and rocks in the water.
    Shape dressing;
    // The seed is fixed, and each call of between takes the next number. An added or removed call
    // therefore changes everything placed after it.
    std::mt19937 chance(7);
    const auto between = [&](float low, float high) {
        return low + (high - low) * static_cast<float>(chance() % 1000) / 999.0f;
    };
    for (int stone = 0; stone < 44; ++stone) {
        const float turn = Tau * (static_cast<float>(stone) + between(0, 0.3f)) / 44;
        const Vec3 way(std::cos(turn), 0, std::sin(turn));
        const float tone = between(0.9f, 1.1f);
        dressing.AddBall(way * (Radius + 0.1f) - Up * between(0.3f, 0.42f), {0.3f, 0.3f, 0.62f},
                         LookRotation(glm::cross(way, Up)), {0.66f * tone, 0.58f * tone, 0.48f * tone}, 0.05f, stone);
        if (stone % 2) continue;
        const float leaf = between(0, 1);
        const Vec3 bush = way * (Radius - 0.15f) + Up * 0.04f;
        for (int part = 0; part < 3; ++part)
            dressing.AddBall(bush + Vec3(between(-0.3f, 0.3f), 0, between(-0.3f, 0.3f)),
                             Vec3(between(0.16f, 0.3f), between(0.12f, 0.2f), 0.24f), LookRotation(way),
                             {0.48f + 0.2f * leaf, 0.80f + 0.08f * leaf, 0.18f}, 0.22f, stone * 3 + part, 0.3f, 4);
        // Stones 2, 6, 10 and so on get two flowers each. Those with 2 left after division by 8
        // are pink.
        for (int flower = 0; flower < (stone % 4 ? 2 : 0); ++flower) {
            const Vec3 bloom = bush + Vec3(between(-0.35f, 0.35f), 0.22f, between(-0.35f, 0.35f));
            const Color petal = stone % 8 == 2 ? Color(1, 0.72f, 0.85f) : Color(1, 0.97f, 0.95f);
            for (int leafNumber = 0; leafNumber < 5; ++leafNumber) {
                const float around = Tau * static_cast<float>(leafNumber) / 5;
                dressing.AddBall(bloom + Vec3(std::cos(around), 0, std::sin(around)) * 0.08f, {0.07f, 0.025f, 0.07f},
                                 Euler(0, 0, 0), petal, 0, 0, 0.3f, 3);
            }
            dressing.AddBall(bloom + Up * 0.02f, {0.04f, 0.03f, 0.04f}, Euler(0, 0, 0), {1, 0.8f, 0.2f}, 0, 0, 0.3f, 3);
        }
    }
    for (int rock = 0; rock < 9; ++rock) {
        // A rock's centre is 0.3 of its size above the water and its half height is 0.8, so it
        // sticks out by 1.1 sizes, apart from its bumps.
        const float turn = Tau * (static_cast<float>(rock) + between(0, 0.8f)) / 9, size = between(0.3f, 0.62f);
        dressing.AddBall(
            Vec3(std::cos(turn), 0, std::sin(turn)) * (Radius + between(0.7f, 1.2f)) + Up * (WaterLevel + size * 0.3f),
            {size, size * 0.8f, size}, Euler(0, between(0, 360), 0), {0.62f, 0.56f, 0.48f}, 0.12f, rock + 90);
    }
    SceneObject::Create("Dressing").Add<MeshRenderer>(&Keep(dressing.Finish("Dressing")), &Make("Quorbel/LitVertex"));
}

void IslandScene::BuildCreature(Vec2 place, Color color, float phase) {
    static const PropertyId Base("_BaseColor"), Deep("_DeepColor"), Rim("_RimColor");
    constexpr float Wide = 0.85f;
    Shape egg;
    // Begins as a unit ball; the loop below keeps the directions of its points and sets new
    // heights and widths.
    egg.AddBall(Vec3(0.0f), Vec3(1.0f), Euler(0, 0, 0), {}, 0, 0, 0, 16);
    std::vector<Vec3> rest;
    for (Vec3& point : egg.Positions) {
        // The body is widest below its middle and narrower again at the foot.
        const float share = point.y * 0.5f + 0.5f,
                    girth =
                        std::pow(std::max(1.0f - std::pow(std::abs(share * 2.05f - 0.8f) / 1.25f, 2.3f), 0.0f), 0.5f);
        // The girth is 1 at a share of 0.39, about 0.8 at the foot and 0 at the top.
        const Vec2 round = Normalized(Vec2(point.x, point.z)) * girth;
        rest.push_back(Vec3(round.x * Wide, share * 1.36f * Wide, round.y * Wide));
    }
    egg.Positions = rest;
    Mesh& body = Keep(egg.Finish("Body"));
    // The normals still belong to the ball, so they are computed again from the new shape.
    body.RecalculateNormals();
    Material& jelly = Make("Quorbel/NorbleBody");
    jelly.Set(Base, color);
    jelly.Set(Deep, Color(color.R * 0.35f, color.G * 0.35f, color.B * 0.35f));
    jelly.Set(Rim, Lerp(color, Color::White, 0.6f));
    SceneObject& object = SceneObject::Create("Creature");
    object.SetPosition({place.x, 0, place.y});
    MeshRenderer& renderer = object.Add<MeshRenderer>(&body, &jelly);
    // Creatures nearer to the camera have a smaller z and get a higher order: z = -5 gives 1800, z
    // = 5 gives 200.
    renderer.SortingOrder = 1000 - static_cast<int>(place.y * 160);

    // The soft round shadow under the creature.
    if (creatures.empty()) {
        // Made for the first creature and shared by the others. This relies on the list being
        // extended at the very end of this method.
        textures.push_back(Paint("Disc", 64, 64, {}, [](int x, int y) {
            return Color(
                1, 1, 1,
                Smooth(1.0f, 0.25f, std::hypot(static_cast<float>(x) - 31.5f, static_cast<float>(y) - 31.5f) / 32));
        }));
        discs = &Make("Quorbel/Unlit");
        discs->Set(Material::TextureId, Ref<Texture>(textures.back().get()));
        discs->Set(Material::ColorId, Color(0.02f, 0.04f, 0.12f, 0.5f));
        Shape flat;
        for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
            flat.Add(Vec3(corner.x - 0.5f, 0, corner.y - 0.5f), Up, {}, {corner, 0});
        flat.Triangles[0] = {0, 1, 2, 0, 2, 3};
        disc = &Keep(flat.Finish("Disc"));
    }
    SceneObject& foot = SceneObject::Create("Foot", &object);
    foot.SetPosition({0, 0.02f, 0});
    foot.SetScale(2.5f * Wide);
    MeshRenderer& shadow = foot.Add<MeshRenderer>(disc, discs);
    shadow.SortingOrder = -4000;
    shadow.CastsShadows = shadow.ReceivesShadows = false;

    // A face: two eyes with a glint, and a mouth.
    if (creatures.empty()) {
        textures.push_back(Paint("Face", 256, 128, {.Mips = true}, [](int x, int y) {
            const Vec2 at((static_cast<float>(x) - 127.5f) / 64, (static_cast<float>(y) - 63.5f) / 64);
            // The absolute value mirrors the picture, so one description draws both eyes.
            const Vec2 eye(std::abs(at.x) - 1.05f, at.y - 0.15f);
            const float white = 1 - Smooth(0.85f, 1.0f, std::hypot((eye.x + 0.05f) / 0.16f, (eye.y - 0.25f) / 0.22f));
            const float dark = 1 - Smooth(0.92f, 1.0f, std::hypot(eye.x / 0.36f, eye.y / 0.6f));
            // A thin ring of radius 0.25, of which the part below its centre is kept: a smile.
            const float mouth =
                at.y < -0.35f ? 1 - Smooth(0.05f, 0.09f, std::abs(std::hypot(at.x, at.y + 0.35f) - 0.25f)) : 0.0f;
            const Color ink(0.07f, 0.08f, 0.2f, std::max(dark, mouth));
            return white > 0 ? Lerp(ink, Color::White, white) : ink;
        }));
        faces = &Make("Quorbel/Unlit");
        faces->Set(Material::TextureId, Ref<Texture>(textures.back().get()));
    }
    Shape patch;
    for (int row = 0; row <= 6; ++row)
        for (int column = 0; column <= 10; ++column) {
            const float across = static_cast<float>(column) / 10, up = static_cast<float>(row) / 6;
            // Centred on -z, the side of the camera, and 1.25 radians wide.
            const float turn = -Pi / 2 + (across - 0.5f) * 1.25f, height = 0.42f + up * 0.5f;
            // The same curve as for the body. Change both together, or the face will float off or
            // sink in.
            const float share = height / 1.36f,
                        girth = std::pow(std::max(1.0f - std::pow(std::abs(share * 2.05f - 0.8f) / 1.25f, 2.3f), 0.0f),
                                         0.5f);
            // One per cent larger than the body, so that the face lies just in front of it.
            patch.Add(Vec3(std::cos(turn) * girth, height, std::sin(turn) * girth) * Wide * 1.01f, -Forward, {},
                      {across, up, 0});
        }
    for (std::uint32_t row = 0; row < 6; ++row)
        for (std::uint32_t column = 0; column < 10; ++column) {
            const std::uint32_t at = row * 11 + column;
            patch.Triangles[0].insert(patch.Triangles[0].end(), {at, at + 11, at + 12, at, at + 12, at + 1});
        }
    // Move looks the object up by this name.
    MeshRenderer& face = SceneObject::Create("Face", &object).Add<MeshRenderer>(&Keep(patch.Finish("Face")), faces);
    face.SortingOrder = renderer.SortingOrder + 2;
    face.CastsShadows = face.ReceivesShadows = false;
    creatures.push_back({&object, &body, rest, phase});
}

void IslandScene::LookAtMatch() {
    View->FieldOfView = 36;
    View->Object().SetRotation(Euler(50, 0, 0));
    // Reads the rotation that was just set, then backs away 23.5 along the view from the point to
    // look at.
    View->Object().SetPosition(Vec3(0, 0, -0.35f) - View->Object().Rotation() * Forward * 23.5f);
}

void IslandScene::LookAtHorizon() {
    View->FieldOfView = 34;
    View->Object().SetRotation(Euler(6.5f, 0, 0));
    // Aims at the depth of the first creature, or at 0 when there are none.
    View->Object().SetPosition(Vec3(0.6f, 0.9f, creatures.empty() ? 0 : creatures[0].Object->Position().z)
                               - View->Object().Rotation() * Forward * 5.0f);
}

void IslandScene::Move(float seconds) {
    time += seconds;
    for (Creature& creature : creatures) {
        const float beat = std::sin(time * 5 + creature.Phase);
        // At the top of the beat the body is 3 per cent wider and 5 per cent lower. The foot stays
        // on the ground because it lies at height 0.
        const Vec3 breath(1 + 0.03f * beat, 1 - 0.05f * beat, 1 + 0.03f * beat);
        const std::span<Vec3> points = creature.Body->WritePositions();
        // Starts from the stored rest shape each time; scaling the current points would add up
        // from call to call.
        for (std::size_t index = 0; index < points.size(); ++index) points[index] = creature.Rest[index] * breath;
        // The face is a separate mesh and has to be scaled alike to stay on the body.
        creature.Object->Find("Face")->SetScale(breath);
        creature.Body->PositionsChanged();
    }
}
