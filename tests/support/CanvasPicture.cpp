/*
 * Rasterises canvas meshes on the processor into an array of floating-point colours. Draw goes
 * through the batches and their triangles; for each pixel centre inside a triangle it mixes the
 * corner tints, samples the picture, applies the clip and blends the result over what is there, so
 * the order of batches and triangles matters. Pictures and masks are read through readers that are
 * kept between calls and rebuilt when a texture has a new version. Row 0 is the bottom row of the
 * drawing, and Save turns the rows round for the PNG.
 */
#include "tests/support/CanvasPicture.h"

#include "engine/base/Math.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <png.h>

namespace {
// A texture with its smaller copies, each from four pixels of the larger one.
struct Reader {
    struct Level {
        int Width, Height;
        std::vector<Color> Pixels;
    };
    std::vector<Level> Levels;
    bool Repeat = false;

    explicit Reader(const Texture& texture) : Repeat(texture.Settings().Repeat) {
        Level whole{texture.Width(), texture.Height(), {}};
        for (const Color32 pixel : texture.Pixels())
            whole.Pixels.emplace_back(pixel.R / 255.0f, pixel.G / 255.0f, pixel.B / 255.0f, pixel.A / 255.0f);
        Levels.push_back(std::move(whole));
        // Stops as soon as one side is a single pixel: 8 by 2 gives 4 by 1 and no more. An odd
        // last row or column is left out of the half.
        while (texture.Settings().Mips && Levels.back().Width > 1 && Levels.back().Height > 1) {
            // This reference is valid until the push below, which can move the levels, so the push
            // has to come last.
            const Level& from = Levels.back();
            Level half{from.Width / 2, from.Height / 2, {}};
            for (int y = 0; y < half.Height; ++y)
                for (int x = 0; x < half.Width; ++x) {
                    const auto at = [&](int dx, int dy) {
                        return from.Pixels[static_cast<std::size_t>((2 * y + dy) * from.Width + 2 * x + dx)];
                    };
                    half.Pixels.push_back(Lerp(Lerp(at(0, 0), at(1, 0), 0.5f), Lerp(at(0, 1), at(1, 1), 0.5f), 0.5f));
                }
            Levels.push_back(std::move(half));
        }
    }

    Color Sample(const Level& level, Vec2 uv) const {
        // Pixel centres lie at halves. With a width of 4, u = 0.5 gives 2 - 0.5 = 1.5, an even mix
        // of pixels 1 and 2.
        const Vec2 at = uv * Vec2(level.Width, level.Height) - Vec2(0.5f), low = glm::floor(at);
        const auto pixel = [&](int x, int y) {
            // The remainder of a negative number is negative in C++, so the width is added: -1
            // becomes the last column.
            x = Repeat ? (x % level.Width + level.Width) % level.Width : std::clamp(x, 0, level.Width - 1);
            y = Repeat ? (y % level.Height + level.Height) % level.Height : std::clamp(y, 0, level.Height - 1);
            return level.Pixels[static_cast<std::size_t>(y * level.Width + x)];
        };
        const int x = static_cast<int>(low.x), y = static_cast<int>(low.y);
        return Lerp(Lerp(pixel(x, y), pixel(x + 1, y), at.x - low.x),
                    Lerp(pixel(x, y + 1), pixel(x + 1, y + 1), at.x - low.x), at.y - low.y);
    }
    Color Sample(Vec2 uv, float shrink) const {
        // A shrink of 4 means level 2; 3 means 1.58, which blends levels 1 and 2. Enlarged
        // pictures stay at level 0.
        const float level = std::clamp(std::log2(std::max(shrink, 1.0f)), 0.0f, static_cast<float>(Levels.size() - 1));
        const auto lower = static_cast<std::size_t>(level);
        const Color fine = Sample(Levels[lower], uv);
        return lower + 1 < Levels.size() ? Lerp(fine, Sample(Levels[lower + 1], uv), level - lower) : fine;
    }
};

// Returns null without a texture. The pointer stays valid while other textures are added, because
// map entries do not move, but reading a newer version of the same texture destroys the old
// reader.
const Reader* Read(const Texture* texture) {
    static std::map<std::pair<const Texture*, std::uint32_t>, Reader> readers;
    if (!texture) return nullptr;
    const std::pair key(texture, texture->Version());
    const auto known = readers.find(key);
    if (known != readers.end()) return &known->second;
    std::erase_if(readers, [texture](const auto& entry) { return entry.first.first == texture; });
    return &readers.emplace(key, Reader(*texture)).first->second;
}

float ClipAlpha(const CanvasClip& clip, Vec2 pixel) {
    float alpha = 1;
    for (int axis = 0; axis < 2; ++axis) {
        const float inside = std::min(pixel[axis] - clip.Area.Min()[axis], clip.Area.Max()[axis] - pixel[axis]);
        // With a softness of 10, a pixel 5 inside the edge gets 0.5. Without softness the edge is
        // hard and a pixel right on it counts as inside.
        alpha *= clip.Softness[axis] > 0 ? Clamp01(inside / clip.Softness[axis]) : inside >= 0 ? 1.0f : 0.0f;
    }
    const Reader* mask = Read(clip.Mask.Get());
    if (!mask || alpha == 0) return alpha;
    const Vec2 place = clip.ToMask[0] * pixel.x + clip.ToMask[1] * pixel.y + clip.ToMask[2];
    Vec2 uv(0.0f);
    for (int axis = 0; axis < 2; ++axis) {
        if (place[axis] < clip.Cuts[0][axis] || place[axis] > clip.Cuts[3][axis]) return 0;
        // Four cuts per axis make three parts, each stretched on its own, as in a sliced picture.
        int part = 0;
        while (part < 2 && place[axis] > clip.Cuts[part + 1][axis]) ++part;
        const float from = clip.Cuts[part][axis], length = clip.Cuts[part + 1][axis] - from;
        uv[axis] =
            Lerp(clip.Texels[part][axis], clip.Texels[part + 1][axis], length > 0 ? (place[axis] - from) / length : 0);
    }
    return alpha * mask->Sample(uv, 1).A;
}
} // namespace

CanvasPicture::CanvasPicture(int w, int h, Color32 background)
    : width(w),
      height(h),
      pixels(static_cast<std::size_t>(w * h),
             Color(background.R / 255.0f, background.G / 255.0f, background.B / 255.0f)) {}

void CanvasPicture::Draw(const CanvasMesh& mesh) {
    for (const CanvasBatch& batch : mesh.Batches) {
        const Reader* picture = Read(batch.Picture.Get());
        for (std::uint32_t index = batch.FirstIndex; index < batch.FirstIndex + batch.IndexCount; index += 3) {
            const CanvasVertex* corners[3];
            for (std::uint32_t corner = 0; corner < 3; ++corner)
                corners[corner] = &mesh.Vertices[mesh.Indices[index + corner]];
            // Doubles keep the shares precise, since the edge rule below compares them with
            // exactly zero.
            const glm::dvec2 a = corners[0]->Position, b = corners[1]->Position, c = corners[2]->Position;
            const auto side = [](glm::dvec2 from, glm::dvec2 to, glm::dvec2 at) {
                return (to.x - from.x) * (at.y - from.y) - (to.y - from.y) * (at.x - from.x);
            };
            // Twice the signed area, positive when the corners run counterclockwise. Dividing by
            // it makes the shares positive inside for both directions.
            const double area = side(a, b, c);
            if (area == 0) continue;
            // A pixel on a shared edge belongs to one triangle only.
            const auto owns = [area](glm::dvec2 from, glm::dvec2 to) {
                // Neighbours walk a shared edge in opposite directions once both are turned
                // counterclockwise, so exactly one of them owns it: the one to its left, or above
                // it if it is level.
                const glm::dvec2 way = area > 0 ? to - from : from - to;
                return way.y > 0 || (way.y == 0 && way.x > 0);
            };
            const glm::dvec2 low = glm::max(glm::min(a, glm::min(b, c)), glm::dvec2(0));
            const glm::dvec2 high = glm::min(glm::max(a, glm::max(b, c)), glm::dvec2(width, height));
            const auto shares = [&](glm::dvec2 at) {
                return glm::dvec3(side(b, c, at), side(c, a, at), side(a, b, at)) / area;
            };
            const auto uvAt = [&](glm::dvec3 share) {
                return corners[0]->Uv * float(share.x) + corners[1]->Uv * float(share.y)
                       + corners[2]->Uv * float(share.z);
            };
            // Uv changes evenly across a triangle, so one step right and one step up describe it
            // for all its pixels.
            const Vec2 start = uvAt(shares({0, 0})), right = uvAt(shares({1, 0})) - start,
                       up = uvAt(shares({0, 1})) - start;
            float shrink = 1;
            if (picture) {
                const Vec2 size(picture->Levels[0].Width, picture->Levels[0].Height);
                shrink = std::max(glm::length(right * size), glm::length(up * size));
            }
            for (int y = static_cast<int>(low.y); y < high.y; ++y)
                for (int x = static_cast<int>(low.x); x < high.x; ++x) {
                    const glm::dvec2 at(x + 0.5, y + 0.5);
                    const glm::dvec3 share = shares(at);
                    if (share.x < 0 || share.y < 0 || share.z < 0) continue;
                    if ((share.x == 0 && !owns(b, c)) || (share.y == 0 && !owns(c, a)) || (share.z == 0 && !owns(a, b)))
                        continue;
                    Color color(0, 0, 0, 0);
                    for (int corner = 0; corner < 3; ++corner) {
                        const Color32 tint = corners[corner]->Tint;
                        const auto weight = static_cast<float>(share[corner]) / 255.0f;
                        color = {color.R + tint.R * weight, color.G + tint.G * weight, color.B + tint.B * weight,
                                 color.A + tint.A * weight};
                    }
                    const Vec2 uv = uvAt(share);
                    // A negative edge marks an ordinary picture. Otherwise its alpha is a distance
                    // to an outline.
                    if (picture && corners[0]->Edge < 0) {
                        color = color * picture->Sample(uv, shrink);
                    } else if (picture) {
                        const float distance = picture->Sample(uv, shrink).A;
                        const float slope = std::abs(picture->Sample(uv + right, shrink).A - distance)
                                            + std::abs(picture->Sample(uv + up, shrink).A - distance);
                        // The ramp is 2 * fade wide, so half the slope makes it at least about one
                        // pixel wide. The small minimum prevents a division by zero.
                        const float fade = std::max({corners[0]->Softness, slope * 0.5f, 1e-4f});
                        // Half covered where the distance equals the edge.
                        color.A *= Clamp01((distance - corners[0]->Edge + fade) / (2 * fade));
                        // Takes away what lies deeper than Hollow, which leaves a band.
                        color.A *= 1 - Clamp01((distance - corners[0]->Hollow + fade) / (2 * fade));
                    }
                    if (batch.Clip >= 0) color.A *= ClipAlpha(mesh.Clips[static_cast<std::size_t>(batch.Clip)], at);
                    Color& pixel = pixels[static_cast<std::size_t>(y * width + x)];
                    pixel = Lerp(pixel, color.WithAlpha(1), color.A);
                }
        }
    }
}

Color32 CanvasPicture::At(int x, int y) const { return Color32(pixels[static_cast<std::size_t>(y * width + x)]); }

void CanvasPicture::Save(const std::string& pngFile) const {
    std::vector<Color32> bytes;
    for (int y = height - 1; y >= 0; --y)
        for (int x = 0; x < width; ++x) bytes.push_back(At(x, y));
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = PNG_FORMAT_RGBA;
    png_image_write_to_file(&image, pngFile.c_str(), 0, bytes.data(), 0, nullptr);
}
