#include "tools/models/IslandModels.h"

#include "engine/base/Math.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace {
std::mt19937 chance;
float Between(float low, float high) { return low + (high - low) * static_cast<float>(chance()) / 4294967296.0f; }
Vec3 Around(float turns, float y = 0) { return {std::cos(turns * Tau), y, std::sin(turns * Tau)}; }

// Irregular waves for the bumps of a stone.
float Lumps(Vec3 at, float phase) {
    return std::sin(at.x * 2.3f + phase) * std::cos(at.z * 2.9f - phase * 1.7f) * 0.6f
           + std::sin(at.y * 4.1f + at.x * 1.7f + phase * 2.3f) * 0.4f;
}

constexpr Vec3 ShadedLeaf(0.30f, 0.58f, 0.15f), SunnyLeaf(0.66f, 0.83f, 0.26f), LeafGround(0.17f, 0.33f, 0.09f);

// Adds a round leaf that faces the sky. Its normals are nearly vertical, so that the whole plant is shaded like one
// soft shape.
void AddLeaf(Model& model, Vec3 middle, Vec3 lean, float size, Vec3 paint) {
    constexpr int Edges = 7;
    const Vec3 normal = Normalized(Up + lean), along = Normalized(glm::cross(normal, Vec3(0.3f, 0.1f, 1))),
               across = glm::cross(normal, along);
    const float turn = Between(0, 1);
    std::uint32_t rim[Edges];
    for (int edge = 0; edge < Edges; ++edge) {
        const Vec3 way = Around(turn + static_cast<float>(edge) / Edges);
        // The side toward the centre of the plant is darker.
        const float light =
            0.97f + 0.30f * glm::dot(Normalized(Vec3(lean.x, 0, lean.z)), along * way.x + across * way.z);
        rim[edge] = model.Add(middle + (along * way.x + across * way.z) * size * Between(0.86f, 1.0f), Up + lean * 0.5f,
                              paint * light * Between(0.94f, 1.04f));
    }
    for (int edge = 2; edge < Edges; ++edge) model.Facing(rim[0], rim[edge - 1], rim[edge]);
}

void AddClump(Model& model, int leaves, float width, float height, float leafSize) {
    const std::uint32_t top = model.Add(Up * height * 0.35f, Up, LeafGround);
    std::uint32_t before = 0, first = 0;
    for (int edge = 0; edge <= 6; ++edge) {
        const std::uint32_t here =
            edge == 6 ? first : model.Add(Around(static_cast<float>(edge) / 6) * width * 0.65f, Up, LeafGround);
        if (edge == 0) first = here;
        if (edge > 0) model.Facing(top, before, here);
        before = here;
    }
    for (int leaf = 0; leaf < leaves; ++leaf) {
        const float share = (static_cast<float>(leaf) + 0.5f) / static_cast<float>(leaves), out = std::sqrt(share);
        const Vec3 way = Around(static_cast<float>(leaf) * 0.381966f + Between(-0.03f, 0.03f));
        const float tone = Clamp01(Between(-0.2f, 0.35f) + 0.8f * (1 - share));
        AddLeaf(model, way * out * width + Up * (height * (1 - 0.8f * share) + Between(0.02f, 0.05f)),
                way * out * 0.75f, leafSize * Between(0.8f, 1.15f), glm::mix(ShadedLeaf, SunnyLeaf, tone));
    }
}

// Adds a pointed leaf that arches over, with a fold along its middle.
void AddBlade(Model& model, Vec3 foot, Vec3 way, float length, float width, float rise, Vec3 low, Vec3 high,
              bool bothSides) {
    const Vec3 side = Normalized(glm::cross(way, Up)) * width;
    const Vec3 bend = foot + way * length * 0.5f + Up * rise, tip = foot + way * length + Up * rise * 0.8f;
    const std::uint32_t root = model.Add(foot, Up, low),
                        left = model.Add(bend + side, Up + side / width * 0.5f, high * 0.92f),
                        fold = model.Add(bend - Up * width * 0.4f, Up, glm::mix(low, high, 0.6f)),
                        right = model.Add(bend - side, Up - side / width * 0.5f, high),
                        end = model.Add(tip, Up + way, high * 1.06f);
    const std::uint32_t halves[][3] = {{root, left, fold}, {root, fold, right}, {fold, left, end}, {fold, end, right}};
    for (const auto& [a, b, c] : halves)
        if (bothSides)
            model.BothSides(a, b, c);
        else
            model.Facing(a, b, c);
}

void AddGrass(Model& model, Vec3 foot, int blades, float length) {
    for (int blade = 0; blade < blades; ++blade) {
        const Vec3 way = Around((static_cast<float>(blade) + Between(0, 0.6f)) / static_cast<float>(blades)),
                   side = Normalized(glm::cross(way, Up)) * 0.028f;
        const float reach = length * Between(0.7f, 1.1f);
        const Vec3 start = foot + way * 0.04f, bend = start + way * reach * 0.22f + Up * reach * 0.62f;
        const Vec3 green(0.30f, 0.66f, 0.12f);
        const std::uint32_t left = model.Add(start + side, Up + way, green * 0.62f),
                            right = model.Add(start - side, Up + way, green * 0.62f),
                            middle = model.Add(bend + side * 0.8f, Up + way * 0.6f, green * 1.05f),
                            other = model.Add(bend - side * 0.8f, Up + way * 0.6f, green * 1.05f),
                            tip = model.Add(start + way * reach * 0.62f + Up * reach, Up, green * 1.3f);
        model.BothSides(left, middle, right);
        model.BothSides(right, middle, other);
        model.BothSides(middle, tip, other);
    }
}

// A flower with five notched petals on a stalk.
Model Flower(const char* name, Vec3 petal, Vec3 throat) {
    Model model{name, false, {}, {}};
    const Vec3 head(0.03f, 0.20f, 0.0f), stalk(0.25f, 0.52f, 0.12f);
    const Quat lean = Euler(0, 0, -24); // the flower leans to one side
    const std::uint32_t foot = model.Add({-0.012f, 0, 0}, Up, stalk), other = model.Add({0.012f, 0, 0}, Up, stalk),
                        neck = model.Add(head, Up, stalk);
    model.BothSides(foot, neck, other);
    for (int leaf = 0; leaf < 5; ++leaf) {
        const float turn = static_cast<float>(leaf) / 5 + Between(-0.012f, 0.012f), lift = Between(0.015f, 0.04f);
        const Vec3 way = Around(turn), side = Around(turn + 0.25f);
        const auto place = [&](float out, float aside, float up) { return head + way * out + side * aside + Up * up; };
        const Vec3 sky = Up + way * 0.25f;
        const std::uint32_t root = model.Add(place(0.01f, 0, 0.01f), sky, throat),
                            left = model.Add(place(0.095f, -0.066f, lift), sky, petal),
                            right = model.Add(place(0.095f, 0.066f, lift), sky, petal * 0.96f),
                            leftTip = model.Add(place(0.15f, -0.036f, lift), sky, petal * 1.02f),
                            notch = model.Add(place(0.136f, 0, lift - 0.006f), sky, petal * 0.97f),
                            rightTip = model.Add(place(0.15f, 0.036f, lift), sky, petal);
        model.BothSides(root, left, right);
        model.Facing(left, leftTip, notch);
        model.Facing(left, notch, right);
        model.Facing(notch, rightTip, right);
    }
    const std::uint32_t button = model.Add(head + lean * Up * 0.045f, Up, {1.0f, 0.86f, 0.25f});
    std::uint32_t rim[6];
    for (int edge = 0; edge < 6; ++edge) {
        const Vec3 way = Around(static_cast<float>(edge) / 6);
        rim[edge] = model.Add(head + lean * (way * 0.034f + Up * 0.018f), Up + way, {0.96f, 0.62f, 0.08f});
    }
    for (int edge = 0; edge < 6; ++edge) model.Facing(button, rim[edge], rim[(edge + 1) % 6]);
    return model;
}

constexpr Vec3 Sandstone(1.0f, 0.90f, 0.80f), DarkStone(0.52f, 0.42f, 0.43f), MossGreen(0.50f, 0.74f, 0.20f);

// Colours a stone, with patches of moss on flat parts where rain collects.
void PaintStone(Model& model, float moss, float phase) {
    for (Model::Corner& corner : model.Corners) {
        const float lumps = Lumps(corner.Position * 3.0f, phase), open = Clamp01(corner.Normal.y * 0.5f + 0.5f);
        const Vec3 stone = glm::mix(DarkStone, Sandstone, open * 0.8f + 0.2f) * (1.0f + 0.10f * lumps);
        const float green = Clamp01((corner.Normal.y - 0.45f) * 2.5f) * Clamp01(moss + 0.15f + lumps * 1.6f);
        corner.Paint *= glm::mix(stone, MossGreen * (1.0f + 0.1f * lumps), green);
    }
}

// A rock: a ball with some flat cuts, rounded by the sea. It stands on y = 0 and is open at the bottom.
Model Rock(const char* name, Vec3 size, float moss) {
    constexpr int Rows = 6, Columns = 13;
    Model model{name, true, {}, {}};
    struct Cut {
        Vec3 Way;
        float Depth;
    };
    std::vector<Cut> cuts{{Normalized(Vec3(Between(-0.3f, 0.3f), 1, Between(-0.3f, 0.3f))), 0.74f}};
    for (int side = 0; side < 6; ++side)
        cuts.push_back({Normalized(Around((static_cast<float>(side) + Between(0, 0.7f)) / 6, Between(-0.1f, 0.6f))),
                        Between(0.72f, 0.9f)});
    const float phase = Between(0, 9);
    std::vector<Vec3> faces; // for each vertex, the direction of the flat cut that it lies on
    for (int row = 0; row <= Rows; ++row)
        for (int column = 0; column < Columns; ++column) {
            const float down = static_cast<float>(row) / Rows * 0.68f * Pi;
            Vec3 way = Around((static_cast<float>(column) + (row % 2 ? 0.5f : 0.0f)) / Columns) * std::sin(down);
            way.y = std::cos(down);
            float reach = 1.0f + 0.05f * Lumps(way * 2.0f, phase), next = 2;
            Vec3 face = way;
            float tone = 1;
            for (const Cut& cut : cuts) {
                const float toward = glm::dot(way, cut.Way), depth = toward > 0 ? cut.Depth / toward : 2;
                next = std::min(next, std::max(depth, reach));
                if (depth >= reach) continue;
                reach = depth;
                face = cut.Way;
                tone = 0.98f + 0.1f * std::sin(cut.Depth * 90); // each cut has its own brightness
            }
            faces.push_back(face / size);
            // The edges between cuts are worn and pale.
            const float edge = 1 - Clamp01((next - reach) * 14);
            model.Add(way * reach * size + Up * size.y * 0.5f, Up, Vec3(tone + 0.22f * edge));
        }
    for (std::uint32_t row = 0; row < Rows; ++row)
        for (std::uint32_t column = 0; column < Columns; ++column) {
            const std::uint32_t next = (column + 1) % Columns, here = row * Columns, low = here + Columns;
            const bool isOdd = row % 2 == 1;
            if (row > 0) model.Triangle(here + column, here + next, low + (isOdd ? next : column));
            model.Triangle(isOdd ? here + column : here + next, low + next, low + column);
        }
    // Rounds off the corners by moving each point toward its neighbours.
    const std::vector<Model::Corner> sharp = model.Corners;
    for (std::size_t row = 1; row <= Rows; ++row)
        for (std::size_t column = 0; column < Columns; ++column) {
            const auto at = [&](std::size_t r, std::size_t c) { return sharp[r * Columns + c % Columns].Position; };
            const Vec3 beside = (at(row, column + 1) + at(row, column + Columns - 1)) * 0.5f;
            model.Corners[row * Columns + column].Position = glm::mix(at(row, column), beside, 0.22f);
        }
    model.Smooth();
    for (std::size_t corner = 0; corner < faces.size(); ++corner) {
        Vec3& normal = model.Corners[corner].Normal;
        normal = Normalized(glm::mix(normal, Normalized(faces[corner]), 0.9f));
    }
    PaintStone(model, moss, phase);
    return model;
}

// The ring of worn stone blocks around the arena, just below its floor.
Model Rim() {
    constexpr int Blocks = 36;
    constexpr float Alongs[] = {0, 0.09f, 0.5f, 0.91f, 1};
    constexpr float Radius = 7.5f;
    Model rim{"ArenaRim", true, {}, {}};
    float begin = 0;
    for (int number = 0; number < Blocks; ++number) {
        const float end =
            (static_cast<float>(number) + 1 + (number + 1 < Blocks ? Between(-0.22f, 0.22f) : 0)) / Blocks;
        const float top = -Between(0.07f, 0.17f), out = Between(0.16f, 0.30f);
        // Cross-section of a block: from under the floor over the edge and down into the water.
        const Vec2 profile[] = {{-0.10f, top + 0.01f},
                                {out * 0.45f, top + 0.01f},
                                {out * 0.92f, top - 0.09f},
                                {out + 0.04f, top - 0.34f},
                                {out - 0.04f, -1.3f}};
        Model block{"", true, {}, {}};
        for (const float along : Alongs) {
            const bool isEnd = along == 0 || along == 1;
            // Neighbouring blocks overlap, so that there are no gaps.
            const Vec3 way = Around(begin + (end - begin) * (along * 1.06f - 0.03f));
            for (const Vec2& point : profile) {
                const float bump = 0.018f * Lumps(way * 9.0f + Up * point.y * 3.0f, static_cast<float>(number));
                const Vec2 worn = isEnd ? Vec2(-0.06f, -0.06f) : Vec2(0.0f);
                block.Add(way * (Radius + point.x + bump + (point.x > 0 ? worn.x : 0)) + Up * (point.y + worn.y), Up,
                          Vec3(isEnd ? 0.55f : 1.0f));
            }
        }
        constexpr std::uint32_t Points = std::size(profile);
        for (std::uint32_t step = 0; step + 1 < std::size(Alongs); ++step)
            for (std::uint32_t point = 0; point + 1 < Points; ++point) {
                const std::uint32_t here = step * Points + point, next = here + Points;
                block.Triangle(here, next, next + 1);
                block.Triangle(here, next + 1, here + 1);
            }
        block.Smooth();
        PaintStone(block, Between(-0.5f, 1.0f), static_cast<float>(number) * 1.7f);
        const float tone = Between(0.9f, 1.06f);
        const auto first = static_cast<std::uint32_t>(rim.Corners.size());
        for (Model::Corner& corner : block.Corners) {
            corner.Paint *= tone;
            rim.Corners.push_back(corner);
        }
        for (const std::uint32_t corner : block.Triangles) rim.Triangles.push_back(first + corner);
        begin = end;
    }
    return rim;
}

Model Clump(const char* name, int leaves, float width, float height, float leafSize) {
    Model model{name, false, {}, {}};
    AddClump(model, leaves, width, height, leafSize);
    return model;
}

Model Tuft() {
    Model model = Clump("Moss_Tuft", 16, 0.36f, 0.11f, 0.115f);
    AddGrass(model, {-0.08f, 0.06f, 0.10f}, 8, 0.42f);
    return model;
}

Model Rosette() {
    Model model{"Moss_Rosette", false, {}, {}};
    const Vec3 low(0.15f, 0.36f, 0.10f), high(0.40f, 0.70f, 0.20f);
    for (int leaf = 0; leaf < 7; ++leaf)
        AddBlade(model, Up * 0.02f, Around((static_cast<float>(leaf) + Between(-0.15f, 0.15f)) / 7), 0.42f, 0.085f,
                 0.13f, low, high * 0.88f, false);
    for (int leaf = 0; leaf < 5; ++leaf)
        AddBlade(model, Up * 0.08f, Around((static_cast<float>(leaf) + Between(0.2f, 0.5f)) / 5), 0.26f, 0.065f, 0.20f,
                 low, high * 1.1f, false);
    return model;
}
} // namespace

std::vector<Model> MakeIslandModels() {
    return {Clump("Moss_Clover", 18, 0.36f, 0.19f, 0.122f),
            Clump("Moss_Carpet", 19, 0.44f, 0.11f, 0.118f),
            Rosette(),
            Tuft(),
            Flower("Flowers_Pink", {1.0f, 0.70f, 0.86f}, {1.0f, 0.90f, 0.94f}),
            Flower("Flowers_White", {1.0f, 0.97f, 0.95f}, {0.95f, 0.92f, 0.80f}),
            Flower("Flowers_Rose", {0.99f, 0.58f, 0.80f}, {1.0f, 0.84f, 0.92f}),
            Rock("Rocks_Round", {0.52f, 0.44f, 0.48f}, 0.15f),
            Rock("Rocks_Flat", {0.58f, 0.36f, 0.46f}, 0.3f),
            Rock("Rocks_Tall", {0.44f, 0.52f, 0.46f}, -0.2f),
            Rim()};
}
