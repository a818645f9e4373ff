// Paints the repeating pictures of sky and sea: clouds, and the net of light and foam on the water.
//     paint_weather <folder>
#include "engine/base/Math.h"
#include "engine/render/ImageFile.h"

#include <array>
#include <cmath>
#include <fmt/format.h>
#include <fstream>
#include <random>

namespace {
// Rises from 0 at low to 1 at high with level ends; halfway it gives 0.5. With low above high it
// falls instead: Smooth(0.85, 0.5, x) is 1 up to 0.5 and 0 from 0.85 on. The two must differ, as
// their difference is the divisor.
float Smooth(float low, float high, float value) {
    const float share = Clamp01((value - low) / (high - low));
    return share * share * (3.0f - 2.0f * share);
}

bool Write(const std::filesystem::path& path, const Picture& picture) {
    const std::vector<std::uint8_t> bytes = ImageFile::EncodePng(picture);
    // The stream does not create missing folders itself.
    std::filesystem::create_directories(path.parent_path());
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    return !bytes.empty() && file.good();
}

Picture Blank(int width, int height) {
    return {width, height, std::vector<Color32>(static_cast<std::size_t>(width) * static_cast<std::size_t>(height))};
}

// A cell pattern for the water whose cell centres move on small circles. The four colour channels are four moments of
// one round. Each holds the distance to the nearest border between two cells, 1 in a cell's centre. Repeats in both
// directions.
Picture PaintCells() {
    constexpr int Size = 256, Cells = 8;
    constexpr float Roam = 0.16f;
    // A fixed seed, so that each run paints the same cells.
    std::mt19937 chance(5);
    const auto random = [&] { return static_cast<float>(chance()) / 4294967296.0f; };
    std::array<Vec3, Cells * Cells> cells; // position in its square, and phase
    // A centre starts between 0.2 and 0.8 of its square and roams by 0.16, so it stays between
    // 0.04 and 0.96 and does not leave the square.
    for (Vec3& cell : cells) cell = {0.2f + 0.6f * random(), 0.2f + 0.6f * random(), random()};

    Picture picture = Blank(Size, Size);
    for (int y = 0; y < Size; ++y) {
        for (int x = 0; x < Size; ++x) {
            // The middle of the pixel, measured in cells: 256 pixels span 8 cells, 32 pixels each.
            const Vec2 at = (Vec2(x, y) + 0.5f) / static_cast<float>(Size) * static_cast<float>(Cells);
            std::uint8_t moments[4];
            for (int moment = 0; moment < 4; ++moment) {
                Vec2 toNearest(9.0f);
                const auto visit = [&](const auto& meet) {
                    // Looks two squares each way, because the nearest centre may lie in a
                    // neighbouring square and the cell that it borders on one square farther.
                    for (int row = -2; row <= 2; ++row)
                        for (int column = -2; column <= 2; ++column) {
                            const Int2 square = Int2(at) + Int2(column, row);
                            // Wraps around so that the picture repeats. Cells is added because the
                            // remainder of a negative number is negative: square -1 becomes 7.
                            const Int2 home = (square % Cells + Cells) % Cells;
                            const Vec3& cell = cells[static_cast<std::size_t>(home.y * Cells + home.x)];
                            // Each moment is a quarter turn on from the last, so a fifth would
                            // equal the first and the motion closes.
                            const float turn = (cell.z + static_cast<float>(moment) / 4.0f) * Tau;
                            // Hands over the way from the pixel to the centre. It uses the square
                            // before wrapping, so that distances stay right across the picture's
                            // edge.
                            meet(Vec2(square) + Vec2(cell) + Vec2(std::cos(turn), std::sin(turn)) * Roam - at);
                        }
                };
                visit([&](Vec2 way) {
                    if (glm::dot(way, way) < glm::dot(toNearest, toNearest)) toNearest = way;
                });
                float border = 9.0f;
                // Needs a second visit, because borders can be measured only once the nearest
                // centre is settled.
                visit([&](Vec2 way) {
                    const Vec2 between = way - toNearest;
                    const float apart = glm::length(between);
                    // The border lies midway between two centres, so the middle point is projected
                    // on the line between them. With centres at -0.2 and 0.8 along one axis, the
                    // middle is 0.3 away. The test leaves out the nearest centre itself, where the
                    // division would be by zero.
                    if (apart > 1e-4f) border = std::min(border, glm::dot((way + toNearest) * 0.5f, between / apart));
                });
                // Half a cell from the border already gives full brightness.
                moments[moment] = static_cast<std::uint8_t>(Clamp01(border * 2.0f) * 255.0f);
            }
            picture.At(x, y) = Color32(moments[0], moments[1], moments[2], moments[3]);
        }
    }
    return picture;
}

// Paints a picture of the sky that covers a third of the horizon and is 30 degrees high. Clouds are heaps of balls, lit
// from the upper left.
class CloudPainter {
public:
    // A third of the horizon is 120 degrees, so both directions have about 17 pixels to a degree
    // and clouds are not stretched.
    static constexpr int Width = 2048, Height = 512;

    // Adds a cloud with a flat bottom.
    void AddHeap(Vec2 foot, float width, float height, float haze) {
        // The list holds one cloud at a time, while the picture collects them all.
        balls.clear();
        const int count = 8 + static_cast<int>(width / 30.0f);
        for (int number = 0; number < count; ++number) {
            // Bulk follows a half circle over the cloud's width: 1 in the middle and 0 at the
            // ends, where the balls get smaller and lower.
            const float side = Random() * 2.0f - 1.0f, bulk = std::sqrt(std::max(1.0f - side * side, 0.0f));
            const float radius = height * (0.20f + 0.22f * bulk) * (0.75f + 0.5f * Random());
            // Subtracts the radius so that a ball's top, not its centre, reaches the chosen
            // height. The lower limit keeps each centre above the foot, also at the thin ends.
            const float rise = std::max(height * bulk * (0.4f + 0.6f * Random()) - radius, radius * 0.2f);
            balls.push_back({{foot.x + side * width * 0.5f, foot.y + rise, 0.0f}, radius});
        }
        // To look puffy, the balls are covered with smaller ones, and those with even smaller ones.
        for (const int each : {10, 2}) {
            // The count is taken before the loop because the list grows within it. A cloud 470
            // wide starts with 23 balls, then has 253 and finally 759.
            const std::size_t large = balls.size();
            for (std::size_t number = 0; number < large * static_cast<std::size_t>(each); ++number) {
                // A copy, since push_back may move the list's storage.
                const Ball on = balls[number % large];
                // Leans upward and toward the viewer; balls on the far side would not be seen.
                const Vec3 way = Normalized(Vec3(Random() * 2.0f - 1.0f, Random() * 1.6f - 0.5f, Random() * 0.9f));
                balls.push_back({on.Center + way * on.Radius * 0.86f, on.Radius * (0.30f + 0.22f * Random())});
            }
        }
        // Shade reads the heights that Raise leaves behind, so the order matters. Larger clouds
        // are blurred more: a height of 165 gives 16 passes.
        Raise(foot.y, static_cast<int>(height / 10.0f));
        Shade(foot.y, height, haze);
    }
    // Adds a distant island: a hill with a long ridge, whose foot fades into the haze.
    void AddIslet(Vec2 foot, float width, float height) {
        for (int x = 0; x < static_cast<int>(width); ++x) {
            // The peak climbs from 0.38 to 0.62 of the width and falls from 0.66 to the end. The
            // lower ridge beside it reaches 0.36 of the height, and the greater of the two forms
            // the outline.
            const float along = static_cast<float>(x) / width,
                        peak = Smooth(0.38f, 0.62f, along) * Smooth(1.0f, 0.66f, along);
            const float back = 0.36f * std::sqrt(Smooth(0.0f, 0.3f, along)) * Smooth(0.85f, 0.5f, along);
            const float rise = height * std::max(peak, back) * (1.0f + 0.04f * std::sin(along * 61.0f));
            for (int y = 0; y < static_cast<int>(height) + 2; ++y) {
                // The first factor softens the outline over one pixel, the second fades the foot,
                // which is wholly clear at y = 0.
                const float cover =
                    Clamp01(rise - static_cast<float>(y)) * Smooth(0.0f, 0.7f * height, static_cast<float>(y));
                if (cover <= 0) continue;
                const Vec3 color =
                    glm::mix(Vec3(0.70f, 0.87f, 0.95f), Vec3(0.42f, 0.66f, 0.74f), static_cast<float>(y) / height);
                // Replaces the pixel instead of blending as Shade does. Only x wraps around, so
                // the islet must fit into the picture's height.
                picture.At((static_cast<int>(foot.x) + x) % Width, static_cast<int>(foot.y) + y) =
                    Color32(Color(color.x, color.y, color.z, cover));
            }
        }
    }
    const Picture& Done() const { return picture; }

private:
    struct Ball {
        Vec3 Center; // z toward the viewer
        float Radius;
    };
    // All clouds draw from one sequence, so an extra call, or another cloud added earlier, changes
    // the ones after it.
    float Random() { return static_cast<float>(chance()) / 4294967296.0f; }

    // Calculates how far the cloud bulges toward the viewer at each pixel.
    void Raise(float floor, int softness) {
        // Zero means that there is no cloud at a pixel.
        bulge.assign(bulge.size(), 0.0f);
        for (const auto& [center, radius] : balls) {
            // Cutting the balls off at the floor makes the flat bottom. The first and last rows
            // stay empty, since the blur and the shading read one row beyond their own.
            const int low = std::max(static_cast<int>(std::max(center.y - radius, floor)), 1);
            const int high = std::min(static_cast<int>(center.y + radius) + 1, Height - 1);
            for (int y = low; y < high; ++y) {
                for (int x = static_cast<int>(center.x - radius); x <= static_cast<int>(center.x + radius); ++x) {
                    const Vec2 off = Vec2(x, y) - Vec2(center);
                    const float rest = radius * radius - glm::dot(off, off);
                    if (rest <= 0.0f) continue;
                    float& place = bulge[Index(x, y)];
                    // The front of the ball at this pixel: with radius 5 and a distance of 3 it
                    // stands 4 before the centre. The greatest value wins, as the foremost ball
                    // hides the others.
                    place = std::max(place, center.z + std::sqrt(rest));
                }
            }
        }
        for (int pass = 0; pass < softness; ++pass) {
            // Reads the old values and writes to a copy, so that no pixel is mixed with neighbours
            // already blurred. The weights, 4 and four times 1, add up to the divisor 8, so a
            // level area keeps its height.
            std::vector<float> blurred = bulge;
            for (int y = 1; y + 1 < Height; ++y)
                for (int x = 0; x < Width; ++x)
                    blurred[Index(x, y)] = (bulge[Index(x, y)] * 4.0f + bulge[Index(x - 1, y)] + bulge[Index(x + 1, y)]
                                            + bulge[Index(x, y - 1)] + bulge[Index(x, y + 1)])
                                           / 8.0f;
            bulge = std::move(blurred);
        }
    }

    void Shade(float foot, float height, float haze) {
        const Vec3 toSun = Normalized(Vec3(-0.5f, 0.75f, 0.45f));
        for (int y = 1; y + 1 < Height; ++y) {
            for (int x = 0; x < Width; ++x) {
                const float here = bulge[Index(x, y)];
                if (here <= 0.0f) continue;
                // The slope comes from the neighbours on both sides. Where the left one is higher,
                // the surface faces right.
                const Vec3 normal = Normalized(Vec3((bulge[Index(x - 1, y)] - bulge[Index(x + 1, y)]) * 0.5f,
                                                    (bulge[Index(x, y - 1)] - bulge[Index(x, y + 1)]) * 0.5f, 1.0f));
                const float rise = Clamp01((static_cast<float>(y) - foot) / height);
                const float lit = Clamp01(glm::dot(normal, toSun) * 0.62f + 0.30f + 0.28f * rise);
                const Vec3 shade = glm::mix(Vec3(0.62f, 0.75f, 0.95f), Vec3(0.80f, 0.88f, 0.99f), rise);
                Vec3 color = glm::mix(shade, Vec3(1.0f, 0.995f, 0.98f), Smooth(0.25f, 0.85f, lit));
                color = glm::mix(color, Vec3(0.84f, 0.93f, 1.0f), haze);
                const float foggy =
                    Smooth(foot - 2.0f, foot + height * 0.22f, static_cast<float>(y)); // the bottom fades out
                // Thin edges are transparent and reach full cover at a bulge of 7. Haze makes the
                // whole cloud thinner: 0.62 leaves about 72 per cent.
                const float cover = Smooth(0.5f, 7.0f, here) * foggy * (1.0f - haze * 0.45f);
                Color32& pixel = picture.At((x % Width + Width) % Width, y);
                const Color under(pixel.R / 255.0f, pixel.G / 255.0f, pixel.B / 255.0f, pixel.A / 255.0f);
                // Lays the cloud over what is already painted. A cover of 0.5 over an alpha of 0.5
                // gives 0.75, and two thirds of the colour come from the new cloud. Where both are
                // clear, the share is 0 to avoid dividing by zero.
                const float alpha = cover + under.A * (1.0f - cover);
                const Color over = Lerp(under, Color(color.x, color.y, color.z), alpha > 0 ? cover / alpha : 0);
                pixel = Color32(over.WithAlpha(alpha));
            }
        }
    }

    // Wraps x, so a cloud that crosses one side goes on at the other: -1 becomes 2047. It does not
    // wrap y, which callers must keep within the picture.
    static std::size_t Index(int x, int y) {
        return static_cast<std::size_t>(y) * Width + static_cast<std::size_t>((x % Width + Width) % Width);
    }

    std::mt19937 chance{23};
    std::vector<Ball> balls;
    std::vector<float> bulge = std::vector<float>(static_cast<std::size_t>(Width) * Height);
    Picture picture = [] {
        Picture clear = Blank(Width, Height);
        clear.Pixels.assign(clear.Pixels.size(), Color32(235, 245, 255, 0)); // transparent, in the colour of soft edges
        return clear;
    }();
};

// Paints from far to near, because each cloud covers those before it.
Picture PaintClouds() {
    CloudPainter painter;
    // Twelve steps of 171 go about once around the width of 2048. The remainders scatter place and
    // size without using the random sequence: number 1 stands at x 309, y 59 and is 161 wide and
    // 41 high.
    for (int far = 0; far < 12; ++far) // a row of pale clouds along the horizon
        painter.AddHeap({85.0f + 171.0f * static_cast<float>(far) + static_cast<float>(far * 53 % 60),
                         44.0f + static_cast<float>(far * 37 % 22)},
                        90.0f + static_cast<float>(far * 71 % 80), 34.0f + static_cast<float>(far * 29 % 22), 0.62f);
    painter.AddHeap({330, 118}, 470, 165, 0.0f);
    painter.AddHeap({1180, 190}, 250, 90, 0.08f);
    painter.AddHeap({1720, 100}, 400, 150, 0.04f);
    painter.AddHeap({860, 125}, 190, 70, 0.25f);
    painter.AddIslet({215, 4}, 150, 33);
    painter.AddIslet({1340, 4}, 90, 18);
    return painter.Done();
}
} // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        fmt::print(stderr, "usage: paint_weather <folder>\n");
        return 2;
    }
    const std::filesystem::path folder = arguments[1];
    // Stops at the first failure, so the clouds are not painted if the water could not be written.
    return Write(folder / "WaterCells.png", PaintCells()) && Write(folder / "Clouds.png", PaintClouds()) ? 0 : 1;
}
