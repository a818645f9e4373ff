#include "game/scene/EnvironmentTextures.h"

#include "engine/base/Noise.h"
#include "engine/render/Light.h"
#include "engine/render/Texture.h"
#include "game/look/Shapes.h"

#include <glm/gtc/packing.hpp>
#include <tbb/parallel_for.h>

using Shapes::SmoothStep;

namespace {
constexpr int EnvironmentWidth = 256, EnvironmentHeight = 128, WaterSize = 256; // pixels
constexpr Vec3 Zenith{0.2f, 0.48f, 0.95f}, Horizon{0.8f, 0.91f, 1}, SeaNear{0.04f, 0.42f, 0.74f},
    SeaFar{0.32f, 0.7f, 0.9f}, Island{0.8f, 0.68f, 0.53f}, IslandMoss{0.36f, 0.55f, 0.24f}, Hills{0.2f, 0.42f, 0.3f};
constexpr float SeaFoot = -0.075f; // below this height, the island's edge hides the sea

Vec3 SkyColor(Vec3 way) {
    const float far = 1 / (way.y + 0.12f); // clouds form one flat layer, so they look smaller toward the horizon
    const float cloud = Noise::Fbm(way.x * far * 1.1f + 7, way.z * far * 1.1f - 3, 4, 71);
    const Vec3 lit = Vec3(0.86f, 0.9f, 0.98f) + Vec3(0.14f, 0.1f, 0.02f) * SmoothStep(0.55f, 0.8f, cloud);
    const float cover = 0.9f * SmoothStep(0, 0.12f, way.y) * SmoothStep(0, 0.24f, cloud - 0.5f);
    return glm::mix(glm::mix(Horizon, Zenith, std::min(1.0f, std::sqrt(way.y))), lit, cover);
}

float HillHeight(float longitude) {
    const float places = SmoothStep(0.55f, 0.7f, Noise::Value(longitude * 1.3f + 4, 1.5f, 73));
    return places > 0 ? Noise::Fbm(longitude * 2.2f + 11, 0.5f, 3, 72) * 0.07f * places : 0;
}

Vec3 SunGlow(float toSun) {
    return Vec3(1, 0.95f, 0.82f)
           * (40 * std::pow(toSun, 1200.0f) + 0.45f * std::pow(toSun, 60.0f) + 0.12f * std::pow(toSun, 6.0f));
}

Vec3 SeaColor(float height, float longitude) {
    const float glint = SmoothStep(0.8f, 0.95f, Noise::Value(longitude * 40, height * -300, 74));
    return glm::mix(SeaFar, SeaNear, SmoothStep(0, SeaFoot, height)) + 0.35f * glint;
}

Vec3 CliffColor(float height, float longitude) {
    const float stripes = 0.9f + 0.1f * (0.5f + 0.5f * std::sin(18 * longitude));
    const float mottling = 0.92f + 0.16f * Noise::Value(longitude * 6, height * -20, 75);
    const float moss = 0.8f * (1 - SmoothStep(SeaFoot, -0.11f, height));
    const float shade = 1 - 0.45f * SmoothStep(-0.6f, -1, height);
    return glm::mix(Island * (stripes * mottling), IslandMoss, moss) * shade;
}
} // namespace

Color EnvironmentTextures::Paint(Vec3 way, float longitude, Vec3 toSun) {
    Vec3 color;
    if (way.y >= 0) {
        const float hills = HillHeight(longitude);
        color = way.y < hills ? Hills * (1 + 0.4f * way.y / std::max(hills, 0.001f)) : SkyColor(way);
        color += SunGlow(std::max(0.0f, glm::dot(way, toSun)));
    } else {
        color = way.y > SeaFoot ? SeaColor(way.y, longitude) : CliffColor(way.y, longitude);
        color = glm::mix(color, Horizon, 0.5f * (1 - SmoothStep(0, -0.03f, way.y)));
    }
    return {color.x, color.y, color.z};
}

std::unique_ptr<Texture> EnvironmentTextures::CreateEnvironment(Vec3 toSun) {
    auto texture = std::make_unique<Texture>(
        "Quorbel_Environment", EnvironmentWidth, EnvironmentHeight,
        TextureSettings{
            .Format = PixelFormat::RgbaHalf, .IsData = true, .Mips = true, .Repeat = true, .AcrossOnly = true});
    const std::span<std::uint16_t> halves = texture->Halves();
    const Vec3 sun = Normalized(toSun);
    tbb::parallel_for(0, EnvironmentHeight, [&](int y) {
        const float latitude = ((static_cast<float>(y) + 0.5f) / EnvironmentHeight - 0.5f) * Pi;
        std::size_t index = static_cast<std::size_t>(y) * EnvironmentWidth * 4;
        for (int x = 0; x < EnvironmentWidth; ++x) {
            const float longitude = ((static_cast<float>(x) + 0.5f) / EnvironmentWidth - 0.5f) * Tau;
            const Vec3 way(std::cos(latitude) * std::sin(longitude), std::sin(latitude),
                           std::cos(latitude) * std::cos(longitude));
            const Color color = Paint(way, longitude, sun);
            for (const float light : {ToLight(color.R), ToLight(color.G), ToLight(color.B), 1.0f})
                halves[index++] = glm::packHalf1x16(light);
        }
    });
    return texture;
}

std::unique_ptr<Texture> EnvironmentTextures::CreateWaterNoise() {
    constexpr Noise::Layer Waves{1, {0, 0}, 4, 81, 8};
    std::array<float, WaterSize> places;
    for (std::size_t pixel = 0; pixel < WaterSize; ++pixel)
        places[pixel] = (static_cast<float>(pixel) + 0.5f) / WaterSize * 8;
    std::vector<std::array<float, WaterSize>> heights(WaterSize);
    tbb::parallel_for(0, WaterSize, [&](int y) {
        const auto row = static_cast<std::size_t>(y);
        Waves.Row(places, places[row], heights[row]);
    });

    auto texture =
        std::make_unique<Texture>("Quorbel_WaterNoise", WaterSize, WaterSize,
                                  TextureSettings{.IsData = true, .Mips = true, .Repeat = true, .Slanted = true});
    auto pixel = texture->Pixels().begin();
    constexpr std::size_t Last = WaterSize - 1; // WaterSize is a power of two, so "& Last" wraps pixel indices around
    for (std::size_t y = 0; y < WaterSize; ++y)
        for (std::size_t x = 0; x < WaterSize; ++x) {
            const Vec3 slope((heights[y][(x + Last) & Last] - heights[y][(x + 1) & Last]) * 12,
                             (heights[(y + Last) & Last][x] - heights[(y + 1) & Last][x]) * 12, 1);
            const Vec3 normal = slope / glm::length(slope) * 0.5f + 0.5f;
            *pixel++ = Color32(Color(normal.x, normal.y, normal.z, heights[y][x]));
        }
    return texture;
}
