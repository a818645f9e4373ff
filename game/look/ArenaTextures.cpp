/*
 * Computes the look of the arena's stone from formulas, as a colour and a height for each point.
 * On the floor, a point is assigned to a ring and a block, which gives its carving, and that is
 * then mixed with noise, cracks and moss. The wall needs just one step, from brick pattern and
 * noise to surface. PaintSurface receives these points row by row and gives back an albedo and a
 * normal picture, which are kept until ResetStatics. FloorPixel and WallPixel run the same
 * formulas for a single point and don't touch the kept pictures.
 */
#include "game/look/ArenaTextures.h"

#include "engine/base/Noise.h"
#include "engine/base/Statics.h"
#include "engine/render/Texture.h"
#include "game/look/Shapes.h"
#include "game/look/SurfacePainter.h"

#include <array>
#include <vector>

using namespace Shapes;

namespace {
constexpr int FloorSize = 1024, WallColumns = 512, WallRows = 256; // texture sizes in pixels
constexpr Color StoneLight{0.86f, 0.75f, 0.6f}, StoneRim{0.72f, 0.66f, 0.58f}, Carved{0.58f, 0.47f, 0.37f},
    Moss{0.36f, 0.56f, 0.2f}, MossDark{0.22f, 0.4f, 0.14f};

// Filled by FloorPictures and WallPictures on first use. A set Albedo is the sign that a pair has
// been painted.
SurfacePictures floorPictures, wallPictures;
const Statics::Entry reset{&ArenaTextures::ResetStatics};

// Alpha is left as it is, so shading a colour never makes it more transparent.
Color operator*(Color color, float light) { return {color.R * light, color.G * light, color.B * light, color.A}; }

// Depth of a groove at this distance from its centre line, 0 to 1. Width is half the groove's width.
float Groove(float distance, float width) {
    // Only the upper end is limited, so callers must pass distances that aren't negative. With
    // width 0.04, a distance of 0.02 gives a share of 0.5 and a depth of 0.75, and from 0.04 on
    // the depth is 0.
    const float share = std::min(distance / width, 1.0f);
    return 1 - share * share;
}

// Noise for the floor, one value per pixel and layer. Computing it row by row is many times faster.
enum FloorLayer { Mottling, Grain, CrackLines, CrackedPlaces, Roughness, MossPatches, MossTint, FloorLayers };
// Entries are looked up by FloorLayer, so both lists must keep the same order.
constexpr Noise::Layer FloorNoise[FloorLayers] = {
    {0.9f, {3.7f, -1.3f}, 4, 11}, // mottling of the stone
    {28, {0, 0}, 1, 12},          // grain of the stone
    {1.1f, {9, -3}, 3, 31},       // shape of the cracks
    {0.6f, {0, 0}, 1, 32},        // places that have cracks
    {3, {0, 0}, 3, 41},           // roughness of the outermost ring
    {1.3f, {5, 0}, 3, 51},        // patches of moss
    {9, {0, 0}, 1, 52},           // tint of the moss
};
using FloorValues = std::array<float, FloorLayers>;

struct StoneRing {
    int Number; // number of the stone ring, counted inward from 0
    float Outer, Inner;
    float Blocks; // how many blocks the ring has; 0 for the central disc
    float Turn;   // rotation of the first block, in blocks
};

// Turns n radii into n - 1 rings of blocks and a central disc, which is marked by having 0 blocks.
// There must be at least one radius.
std::vector<StoneRing> LayStones(std::span<const float> radii) {
    std::vector<StoneRing> rings;
    for (std::size_t number = 0; number + 1 < radii.size(); ++number) {
        // The wanted length of a block, from which the count follows. A first ring from 7 to 5.5
        // is 6.25 * Tau = 39.3 long at its centre line, and divided by 1.25 that makes 31 blocks.
        // The count is a whole number so that the ring closes without a partial block.
        const float outer = radii[number], inner = radii[number + 1], length = number == 0 ? 1.25f : 1.6f;
        rings.push_back({.Number = static_cast<int>(number),
                         .Outer = outer,
                         .Inner = inner,
                         .Blocks = std::max(8.0f, FastRound((outer + inner) * 0.5f * Tau / length)),
                         .Turn = Noise::Hash01(static_cast<int>(number), 7, 5)});
    }
    rings.push_back({static_cast<int>(radii.size()) - 1, radii.back(), 0, 0, 0});
    return rings;
}

// A position on one of a ring's stone blocks.
struct Block {
    // Only a reference, so a Block must not outlive the list of rings it came from.
    const StoneRing& Ring;
    int Number;
    float Across;  // distance from the ring's centre line, positive outward
    float Along;   // distance from the centre of the block
    float ToJoint; // distance to the nearer end of the block
    float Length;

    float Wide() const { return Ring.Outer - Ring.Inner; }
};

Block BlockAt(const StoneRing& ring, Vec2 world, float radius) {
    // Counts blocks around the ring, starting at a different turn in each ring. The turn pushes
    // the count past the number of blocks before the circle is complete: with 31 blocks and a turn
    // of 0.4 it runs from 0.4 to 31.4. Block 31 is therefore the start of block 0 and gets its
    // number, or else one stone would have two shades.
    const float place = ring.Turn + (Angle(world) / Tau + 0.5f) * ring.Blocks;
    // The length is taken at this radius instead of the centre line, so that joints keep the same
    // width from the inner to the outer edge.
    const float number = FastFloor(place), within = place - number, length = radius * Tau / ring.Blocks;
    return {.Ring = ring,
            .Number = static_cast<int>(number < ring.Blocks ? number : number - ring.Blocks),
            .Across = radius - (ring.Outer + ring.Inner) * 0.5f,
            .Along = length * (within - 0.5f),
            .ToJoint = length * std::min(within, 1 - within),
            .Length = length};
}

float CarveSpiral(const Block& block) {
    const Vec2 place(block.Number % 2 ? -block.Along : block.Along, block.Across); // every other spiral is mirrored
    // The spiral grows with the ring up to a limit: a ring 0.8 wide gives 0.288, and one 1.5 wide
    // is held at 0.34.
    const float off = Length(place), size = std::min(0.36f * block.Wide(), 0.34f);
    const float end = SmoothStep(size, size - 0.04f, off); // the last turn fades out
    const float spiral = off > 0.035f && end > 0 ? end * Groove(SpiralDistance(place, size / 2.6f), 0.022f) : 0;
    // Limits the surrounding circle to two brackets, left and right of the spiral. It is missing
    // above and below, where Along is small.
    const float sides = SmoothStep(0.25f, 0.45f, std::abs(block.Along) / (2 * size));
    return std::max(spiral, Groove(std::abs(off - size - 0.05f), 0.016f) * sides);
}

float CarveWave(const Block& block) {
    // The wave covers the middle 60% of a block and stays clear of the joints.
    if (std::abs(block.Along) >= 0.3f * block.Length) return 0;
    return 0.7f * Groove(std::abs(block.Across + 0.06f * std::sin(-9 * block.Along)), 0.02f);
}

float CarveLinesAndStud(const Block& block) {
    const float off = 0.26f * block.Wide();
    // The two lines don't depend on Along, so they run on through all blocks of the ring.
    const float lines =
        std::max(Groove(std::abs(block.Across - off), 0.028f), Groove(std::abs(block.Across + off), 0.028f));
    // The stud is flat up to 0.07 from its centre and fades out by 0.09. Without the limit at 0,
    // its middle would pass -0.07 to Groove, which gives 1 - 3.5 * 3.5, far below zero.
    const float fromStud = Length({block.Across, block.Along});
    return std::max(lines, 0.8f * Groove(std::max(fromStud - 0.07f, 0.0f), 0.02f));
}

float Carve(const Block& block) {
    // Patterns belong to fixed ring numbers. The outermost ring, and rings beyond the fourth, stay
    // plain.
    switch (block.Ring.Number) {
    case 1:
    case 4:
        return CarveSpiral(block);
    case 2:
        return CarveWave(block);
    case 3:
        return CarveLinesAndStud(block);
    default:
        return 0;
    }
}

// The carving on the central disc: a spiral from a dimple outward, inside a circle.
float CarveCentre(Vec2 world, float radius, float outer) {
    // With a disc of radius 1, the spiral ends at 0.74 and the circle around it lies at 0.86.
    const float edge = 0.74f * outer;
    const float depth =
        std::max(Groove(std::abs(radius - 0.86f * outer), 0.035f), 0.8f * SmoothStep(0.135f, 0.105f, radius));
    // Inside the dimple and beyond the edge there is no spiral. Toward the edge it fades out over
    // the last 0.2 units.
    if (radius < 0.12f || radius > edge) return depth;
    return std::max(depth, SmoothStep(0, 0.2f, edge - radius) * Groove(SpiralDistance(world, edge / 3.3f), 0.04f));
}

// What is carved into a point of the floor, and how its stone differs.
struct Carving {
    float Radius = 0;          // distance from the centre of the floor
    float Seam = 0, Lines = 0; // how deep the carving is, 0 to 1
    float Tone = 1, Lift = 0;
    float Rim = 0; // 1 on the outermost ring, otherwise 0
};

Carving CarveFloor(Vec2 world, std::span<const StoneRing> rings) {
    const float radius = Length(world);
    // Walks inward to the first ring whose inner edge lies below this radius. Points beyond the
    // outermost ring count as ring 0, and the last entry, the disc, takes whatever is left.
    std::size_t number = 0;
    while (number + 1 < rings.size() && radius <= rings[number].Inner) ++number;
    const StoneRing& ring = rings[number];
    // Both rings at a boundary carve their own half of the seam. The outermost ring has none on
    // its outside, where ColorFloor rounds off the edge instead.
    const float seam = number > 0 ? Groove(ring.Outer - radius, 0.055f) : 0;
    if (ring.Blocks == 0) return {.Radius = radius, .Seam = seam, .Lines = CarveCentre(world, radius, ring.Outer)};

    const Block block = BlockAt(ring, world, radius);
    return {.Radius = radius,
            .Seam = std::max({seam, Groove(radius - ring.Inner, 0.055f), 0.8f * Groove(block.ToJoint, 0.04f)}),
            .Lines = Carve(block),
            .Tone = 0.92f + 0.16f * Noise::Hash01(block.Number, ring.Number, 21),
            .Lift = (Noise::Hash01(block.Number, ring.Number, 22) - 0.5f) * 0.08f,
            .Rim = number == 0 ? 1.0f : 0.0f};
}

Surface ColorFloor(const Carving& carving, float shore, const FloorValues& noise) {
    const float grain = noise[Grain], mottling = noise[Mottling], patches = noise[MossPatches];
    const float tone = 0.86f + 0.26f * mottling;
    Color color = StoneLight * Color(1, 0.995f, 0.985f) * (tone * (0.95f + 0.1f * grain) * carving.Tone);
    color = Lerp(color, StoneRim * tone, 0.4f * carving.Rim);
    float height = 1 + (mottling - 0.5f) * 0.12f + (grain - 0.5f) * 0.06f + carving.Lift
                   + (noise[Roughness] - 0.5f) * 0.3f * carving.Rim;

    // Cracks follow the lines where one noise crosses 0.5, as only values within 0.012 of it
    // count. The second noise limits them to some places.
    const float crack =
        0.25f * Groove(std::abs(noise[CrackLines] - 0.5f), 0.012f) * SmoothStep(0.55f, 0.7f, noise[CrackedPlaces]);
    const float dark = std::max(0.8f * carving.Lines, 0.65f * carving.Seam);
    color = Lerp(color, Carved * (0.9f + 0.2f * grain), dark) * (1 - crack);
    height -= 0.55f * carving.Seam + 0.5f * carving.Lines + crack;

    // Moss grows at the outer edge and in the joints.
    const float moss =
        std::max(SmoothStep(0.48f, 0.62f, patches) * SmoothStep(shore - 0.75f, shore - 0.1f, carving.Radius),
                 SmoothStep(0.6f, 0.72f, patches) * carving.Seam * 0.9f);
    // Moss is laid over the finished stone, so it also hides cracks and carvings in its way.
    color = Lerp(color, Lerp(MossDark, Moss, noise[MossTint]), moss);
    // Moss adds height, which partly fills the joints it grows in.
    height += (0.1f * grain + 0.12f) * moss;

    // The edge bends down over the last 0.14 units before the shore. Halfway, lip is 0.5 and the
    // height falls by 0.7 * 0.25 = 0.175; at the shore and beyond it falls by the full 0.7.
    const float lip = Clamp01((carving.Radius - (shore - 0.14f)) / 0.14f);
    return {color * (1 - 0.2f * lip), height - 0.7f * lip * lip};
}

Surface PaintWall(Vec2 place, float mottling, float growth) {
    constexpr float CourseHeight = 0.42f;
    constexpr Color Stone{0.7f, 0.6f, 0.49f}, Joint{0.35f, 0.3f, 0.26f}, Damp{0.22f, 0.33f, 0.3f};
    const float up = place.y / CourseHeight, course = FastFloor(up);
    const int courseNumber = static_cast<int>(course);
    // Blocks are one unit long, and each course starts at a different position.
    const float along =
        Repeat(course * 0.43f + place.x + 0.3f * Noise::Hash01(courseNumber, 3, 61), ArenaTextures::WallWidth);
    // Wrapped to the blocks of one texture width, so that a block cut by the texture's end has the
    // same shade on both sides.
    const int block = Noise::Wrap(static_cast<int>(FastFloor(along)), static_cast<int>(ArenaTextures::WallWidth));
    const float within = along - FastFloor(along), rise = up - course;
    // A block is one unit long, so within is already in units. The rise is a share of a course and
    // must be scaled, or else level joints would differ in width from upright ones.
    const float toSide = std::min(within, 1 - within), toCourse = CourseHeight * std::min(rise, 1 - rise);

    const float joint = std::max(Groove(toSide, 0.035f), Groove(toCourse, 0.035f));
    // Half of place.y is the share of the wall's height. At a growth of 0.5, moss starts at 1.6
    // units and is full at 1.94; other values shift this border up or down and make it ragged.
    const float moss = SmoothStep(0.8f, 0.97f, 0.5f * place.y + 0.25f * (growth - 0.5f));
    // Damp works the other way round: at a growth of 0.5 it is strongest up to 0.3 units and gone
    // at 0.9.
    const float damp = 0.55f * SmoothStep(0.45f, 0.15f, 0.5f * place.y + 0.15f * (growth - 0.5f));
    Color color = Stone * ((0.82f + 0.3f * Noise::Hash01(block, courseNumber, 62)) * (0.85f + 0.3f * mottling));
    color = Lerp(color, Joint, 0.7f * joint);
    color = Lerp(color, Lerp(MossDark, Moss, growth), moss);
    color = Lerp(color, Damp, damp);
    const float height = 0.55f + 0.35f * SmoothStep(0, 0.12f, std::min(toSide, toCourse)) + 0.3f * (mottling - 0.5f)
                         - 0.6f * joint + 0.15f * moss;
    return {color, height};
}
constexpr Noise::Layer WallMottling{2, {0, 0}, 4, 63, 8}, WallGrowth{1.5f, {4, 0}, 3, 64, 6};

// The centres of the pixels in a row.
template <int Count> std::array<float, Count> Places(float from, float to) {
    // The half pixel puts each place in the middle of its pixel. For 512 columns from 0 to 4, the
    // first is at 0.0039 and the last at 3.9961.
    std::array<float, Count> places;
    for (std::size_t pixel = 0; pixel < Count; ++pixel)
        places[pixel] = from + (static_cast<float>(pixel) + 0.5f) / Count * (to - from);
    return places;
}

const SurfacePictures& FloorPictures(std::span<const float> radii) {
    if (floorPictures.Albedo) return floorPictures;
    const std::vector<StoneRing> rings = LayStones(radii);
    const auto places = Places<FloorSize>(-ArenaTextures::FloorExtent, ArenaTextures::FloorExtent);
    const SurfaceRecipe recipe{
        .Name = "ArenaFloor", .Width = FloorSize, .Height = FloorSize, .Steepness = 1.7f, .HeightFrom = 0.35f};
    floorPictures = PaintSurface(recipe, [&](int y, std::span<Surface> row) {
        const float up = places[static_cast<std::size_t>(y)];
        // These buffers and the carvings below take about 52 KiB of stack for each row, which
        // grows with FloorSize and the number of layers.
        std::array<std::array<float, FloorSize>, FloorLayers> noise;
        for (std::size_t layer = 0; layer < FloorLayers; ++layer) FloorNoise[layer].Row(places, up, noise[layer]);
        // The outermost radius is where the stone ends, for both the moss and the lip.
        const float shore = radii[0];
        std::array<Carving, FloorSize> carvings;
        for (std::size_t x = 0; x < FloorSize; ++x) carvings[x] = CarveFloor({places[x], up}, rings);
        for (std::size_t x = 0; x < FloorSize; ++x) {
            FloorValues values;
            for (std::size_t layer = 0; layer < FloorLayers; ++layer) values[layer] = noise[layer][x];
            row[x] = ColorFloor(carvings[x], shore, values);
        }
    });
    return floorPictures;
}

const SurfacePictures& WallPictures() {
    if (wallPictures.Albedo) return wallPictures;
    const auto columns = Places<WallColumns>(0, ArenaTextures::WallWidth);
    const auto rows = Places<WallRows>(0, ArenaTextures::WallHeight);
    const SurfaceRecipe recipe{.Name = "ArenaWall",
                               .Width = WallColumns,
                               .Height = WallRows,
                               .Repeat = true,
                               .Steepness = 1.6f,
                               .LeastAlpha = 0.5f,
                               .HeightFrom = 0.3f};
    // Noise is computed for the whole row first, then each pixel picks its own values.
    wallPictures = PaintSurface(recipe, [&](int y, std::span<Surface> row) {
        const float up = rows[static_cast<std::size_t>(y)];
        std::array<float, WallColumns> mottling, growth;
        WallMottling.Row(columns, up, mottling);
        WallGrowth.Row(columns, up, growth);
        for (std::size_t x = 0; x < WallColumns; ++x) row[x] = PaintWall({columns[x], up}, mottling[x], growth[x]);
    });
    return wallPictures;
}
} // namespace

// Either floor function paints both pictures, so the other one then finds its picture ready.
Texture& ArenaTextures::FloorAlbedo(std::span<const float> rings) { return *FloorPictures(rings).Albedo; }
Texture& ArenaTextures::FloorNormal(std::span<const float> rings) { return *FloorPictures(rings).Normal; }
Texture& ArenaTextures::WallAlbedo() { return *WallPictures().Albedo; }
Texture& ArenaTextures::WallNormal() { return *WallPictures().Normal; }

// Unlike the textures, this follows the radii of each call. It lays out the rings anew every time,
// which makes it costly for many points.
Surface ArenaTextures::FloorPixel(Vec2 world, std::span<const float> rings) {
    FloorValues noise;
    for (std::size_t layer = 0; layer < FloorLayers; ++layer) noise[layer] = FloorNoise[layer].At(world);
    return ColorFloor(CarveFloor(world, LayStones(rings)), rings[0], noise);
}

Surface ArenaTextures::WallPixel(Vec2 place) { return PaintWall(place, WallMottling.At(place), WallGrowth.At(place)); }

// The next request paints again, which is also how the floor can get other radii.
void ArenaTextures::ResetStatics() {
    floorPictures = {};
    wallPictures = {};
}
