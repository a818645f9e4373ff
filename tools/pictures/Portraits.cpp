#include "tools/pictures/Portraits.h"

#include "engine/app/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/ImageFile.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleRenderer.h"
#include "game/look/SdfCanvas.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/scene/RenderKit.h"
#include "game/scene/SceneEnvironment.h"
#include "game/ui/art/BootArt.h"
#include "tools/art/PixelFields.h"
#include "tools/pictures/Poses.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fmt/format.h>
#include <optional>

namespace {
constexpr int BodySize = 512, AccessorySize = 320; // pixels
constexpr float AccessoryShare = 0.62f; // part of a body's picture that an accessory's picture shows, around the eyes
constexpr float EyeLine = BootArt::BodyBottom + 0.278f;
constexpr float Pitch = 22, FieldOfView = 13;
constexpr Color Ink{0.106f, 0.102f, 0.306f};
constexpr float Line = 0.014f; // outline width, relative to a body's picture
constexpr int Finer = 2;       // photographs have twice the window's resolution

// A norble or item cut out of a photograph.
struct CutOut {
    Picture Photo;
    PixelField Mask; // same size as Photo; 1 where the subject is
};

// The square part of a photograph that becomes a picture.
struct Frame {
    Vec2 Corner; // lower left, in the photograph's pixels
    float Side;  // length of the square's sides
    int Size;    // width and height of the finished picture, in pixels
    float Line;  // outline width, in pixels of the finished picture
};

Color Of(Color32 pixel) {
    return {static_cast<float>(pixel.R) / 255, static_cast<float>(pixel.G) / 255, static_cast<float>(pixel.B) / 255};
}

struct Painted {
    std::vector<Color> Colors;
    PixelField Coverage;
};

// Scales the framed part of a photograph down to a picture, averaging many samples per pixel. `warp` moves each sample
// point to where its colour should be read, and returns how much of it belongs to the picture.
template <class Warp> Painted Shrunk(const CutOut& cut, const Frame& frame, const Warp& warp) {
    constexpr int Taps = 4; // samples along each side of a pixel
    Painted result;
    const float step = frame.Side / static_cast<float>(frame.Size);
    for (int y = 0; y < frame.Size; ++y)
        for (int x = 0; x < frame.Size; ++x) {
            Color sum = Color::Clear;
            float covered = 0;
            for (int tap = 0; tap < Taps * Taps; ++tap) {
                Vec2 at = frame.Corner + step * (Vec2(x, y) + (Vec2(tap % Taps, tap / Taps) + 0.5f) / float(Taps));
                const float belongs = warp(at);
                const int column = static_cast<int>(std::floor(at.x)), row = static_cast<int>(std::floor(at.y));
                if (column < 0 || row < 0 || column >= cut.Photo.Width || row >= cut.Photo.Height) continue;
                const float share = cut.Mask[static_cast<std::size_t>(row * cut.Photo.Width + column)];
                const Color paint = Of(cut.Photo.At(column, row));
                const float weight = share * share * share; // edge pixels contain some background, so they count less
                sum = {sum.R + paint.R * weight, sum.G + paint.G * weight, sum.B + paint.B * weight, sum.A + weight};
                covered += belongs * share;
            }
            const float scale = 1 / std::max(sum.A, 0.001f);
            result.Colors.emplace_back(sum.R * scale, sum.G * scale, sum.B * scale);
            result.Coverage.push_back(covered / (Taps * Taps));
        }
    return result;
}
Painted Shrunk(const CutOut& cut, const Frame& frame) {
    return Shrunk(cut, frame, [](Vec2&) { return 1.0f; });
}

// A subject's outline: its radius in every direction.
struct Silhouette {
    static constexpr int Ways = 720;
    Vec2 Middle{0.0f};
    std::array<float, Ways> Radii{};

    explicit Silhouette(const CutOut& cut) {
        const int width = cut.Photo.Width;
        const auto at = [&](Vec2 point) {
            const int x = static_cast<int>(point.x), y = static_cast<int>(point.y);
            const bool isInside = x >= 0 && y >= 0 && x < width && y < cut.Photo.Height;
            return isInside ? cut.Mask[static_cast<std::size_t>(y * width + x)] : 0;
        };
        float all = 0;
        for (int y = 0; y < cut.Photo.Height; ++y)
            for (int x = 0; x < width; ++x) {
                Middle += Vec2(x, y) * at(Vec2(x, y));
                all += at(Vec2(x, y));
            }
        Middle /= all;
        for (int way = 0; way < Ways; ++way)
            while (at(Middle + Way(way) * Radii[static_cast<std::size_t>(way)]) > 0.5f)
                Radii[static_cast<std::size_t>(way)] += 0.25f;
    }
    static Vec2 Way(int way) {
        const float turn = Tau * static_cast<float>(way) / Ways;
        return {std::cos(turn), std::sin(turn)};
    }
    float RadiusTo(Vec2 offset) const {
        const float place = (std::atan2(offset.y, offset.x) / Tau + 1) * Ways, below = std::floor(place);
        const auto at = [&](int way) { return Radii[static_cast<std::size_t>(way % Ways)]; };
        return Lerp(at(static_cast<int>(below)), at(static_cast<int>(below) + 1), place - below);
    }
    // A smooth, symmetric version of the outline. The jelly's own one wobbles and shows its triangles.
    Silhouette Calm() const {
        constexpr int Reach = 36;
        Silhouette calm = *this;
        for (int way = 0; way < Ways; ++way) {
            float sum = 0, all = 0;
            for (int off = -Reach; off <= Reach; ++off) {
                const float weight = std::exp(-5.0f * static_cast<float>(off * off) / (Reach * Reach));
                const int here = (way + off + Ways) % Ways, mirrored = (Ways / 2 - way + off + 2 * Ways) % Ways;
                sum += weight * (Radii[static_cast<std::size_t>(here)] + Radii[static_cast<std::size_t>(mirrored)]);
                all += 2 * weight;
            }
            calm.Radii[static_cast<std::size_t>(way)] = sum / all;
        }
        return calm;
    }
};

Picture Outlined(const Painted& painted, const Frame& frame) {
    SdfCanvas canvas(frame.Size, frame.Size);
    const DistanceField outline(painted.Coverage, frame.Size);
    canvas.Fill([&](Vec2 point) { return outline(point) - frame.Line; }, Ink, 1.5f);
    for (std::size_t pixel = 0; pixel < painted.Colors.size(); ++pixel)
        canvas.Blend(pixel, painted.Colors[pixel], painted.Coverage[pixel]);
    const auto texture = canvas.ToTexture("Portrait");
    return {frame.Size, frame.Size, {texture->Pixels().begin(), texture->Pixels().end()}};
}

// Cuts off both sides, down to this width.
Picture Narrowed(const Picture& picture, int width) {
    Picture narrow{width, picture.Height, {}};
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < width; ++x) narrow.Pixels.push_back(picture.At(x + (picture.Width - width) / 2, y));
    return narrow;
}

// The colour of a soft light behind the face, so that faces stay readable on dark and patterned bodies. Clear for all
// others.
Color GlowOf(std::string_view id, bool isVariant) {
    if (id == "lava") return isVariant ? Color(0.25f, 0.56f, 1, 0.72f) : Color(1, 0.5f, 0.1f, 0.78f);
    if (id == "galaxy") return isVariant ? Color(1, 0.55f, 0.75f, 0.5f) : Color(0.6f, 0.46f, 1, 0.55f);
    if (id == "ink") return isVariant ? Color(0.6f, 0.4f, 0.95f, 0.7f) : Color(0.36f, 0.44f, 0.86f, 0.7f);
    if (id == "pearl" && isVariant) return {0.58f, 0.56f, 0.88f, 0.6f};
    if (id == "chrome") return {0.88f, 0.94f, 1, 0.5f};
    return Color::Clear;
}

// Adjusts a body's colours for its portrait: brighter than on the island, because it is shown on coloured cards, and
// richer toward the bottom, because no ground gives it weight.
void Finish(Painted& painted, Color glow) {
    for (std::size_t pixel = 0; pixel < painted.Colors.size(); ++pixel) {
        const Vec2 at = Vec2(pixel % BodySize, pixel / BodySize) / float(BodySize) - Vec2(0.5f, BootArt::BodyBottom);
        const float deep = 1 + 0.6f * Clamp01(1 - (at.y + BootArt::BodyBottom) / 0.42f);
        Color& color = painted.Colors[pixel];
        const float grey = 0.3f * color.R + 0.59f * color.G + 0.11f * color.B;
        const auto graded = [&](float channel) {
            return std::pow(1 - std::pow(1 - Clamp01(grey + 1.05f * (channel - grey)), 1.16f), deep);
        };
        color = {graded(color.R), graded(color.G), graded(color.B)};
        const float off = glm::length((at - Vec2(0, 0.262f)) / Vec2(0.215f, 0.135f));
        color = Lerp(color, glow.WithAlpha(1), glow.A * Shapes::SmoothStep(1.35f, 0.45f, off));
    }
}

class Studio {
public:
    Studio(SceneObject& given, std::filesystem::path into) : stage(given), folder(std::move(into)) {
        SceneObject& stand = SceneObject::Create("Camera", &stage);
        camera = stand.Add<Camera>();
        SceneEnvironment::Create(&stage, camera.Get());
        camera->ClearsToSky = false;
        stage.FindDeep("Sea")->SetActive(false);
        camera->FieldOfView = FieldOfView;
        camera->Near = 1;
        stand.SetRotation(Euler(Pitch, 0, 0));
        stand.SetPosition(Vec3(0, 1.9f, 0) - stand.Rotation() * Forward * (2.8f / std::tan(Radians(FieldOfView / 2))));
        paper = RenderKit::CreateUnlit(Color::White);
        paper->WritesDepth = true;
    }

    Task<> TakeBody(const Pose& pose, std::string_view resource) {
        NorbleBody& sitter = *co_await Invite(pose);
        // Jelly is translucent, so it is photographed in front of a pale, bright version of its own colour.
        Color behind = Lerp(sitter.Visual->Style().AccentColor, Color(1, 0.97f, 0.92f), 0.55f);
        if (pose.Class == "chrome" || pose.Class == "gold") behind = Color(0.92f, 0.78f, 0.60f); // these reflect stone
        const CutOut cut = co_await ShootBody(sitter, behind);
        const Silhouette own(cut);
        if (!body) Measure(own); // the first body sets the frame for all others
        Painted painted = Shrunk(cut, {corner, side, BodySize, 0}, [&](Vec2& at) {
            constexpr float Edge = 3; // width of the edge that contains background, in pixels
            const Vec2 off = at - body->Middle;
            const float room = body->RadiusTo(off) - glm::length(off);
            at = own.Middle + off * ((own.RadiusTo(off) - Edge) / body->RadiusTo(off));
            return Clamp01(room + 0.5f);
        });
        Finish(painted, GlowOf(pose.Class, pose.Variant));
        Save(resource, Outlined(painted, {corner, side, BodySize, Line * BodySize}));
        sitter.Object().Parent()->Destroy();
    }
    Task<> TakeItem(const CosmeticDef& item) {
        const bool isHat = item.Slot == CosmeticSlot::Hat;
        NorbleBody& wearer = *co_await Invite({.Hat = isHat ? item.Id : "", .Accessory = isHat ? "" : item.Id});
        const CutOut cut = co_await ShootWorn(wearer, isHat ? "Hat" : "Accessory");
        if (isHat) { // hats: as wide as a body's picture, and twice as high
            const Frame frame{corner - Vec2(side / 2, 0), 2 * side, 2 * BodySize, Line * BodySize};
            Save(item.Worn, Narrowed(Outlined(Shrunk(cut, frame), frame), BodySize));
        } else {
            const Frame frame{corner + side * (Vec2(0.5f, EyeLine) - AccessoryShare / 2), AccessoryShare * side,
                              AccessorySize, 0.7f * Line * AccessorySize / AccessoryShare};
            Save(item.Worn, Outlined(Shrunk(cut, frame), frame));
        }
        wearer.Object().Parent()->Destroy();
    }

    Task<bool> IsSaved() {
        bool isAll = true;
        for (Task<bool>& one : saved) isAll = co_await one && isAll;
        co_return isAll;
    }

private:
    Task<NorbleBody*> Invite(const Pose& pose) {
        NorbleBody& sitter = Seat(stage, pose);
        co_await Seconds(1.5f); // let the jelly settle
        co_return &sitter;
    }
    Task<CutOut> ShootBody(NorbleBody& sitter, Color behind) {
        MeshRenderer& jelly = *co_await Hide(sitter, nullptr);
        CutOut cut{.Photo = co_await On(behind)};
        camera->PostProcessing = false;
        jelly.SetLook(paper.get());
        paper->Set(Material::ColorId, Color::White);
        camera->Background = Color::Black;
        for (const Color32 pixel : (co_await Application::Capture(Finer)).Pixels) cut.Mask.push_back(Of(pixel).G);
        camera->PostProcessing = true;
        Clock::SetScale(1);
        co_return cut;
    }
    // Cuts out a worn item. The body is drawn flat, in the background's colour, so it still hides the item's inner
    // parts. Pixels that don't change between black and white background belong to the item.
    Task<CutOut> ShootWorn(NorbleBody& wearer, const char* name) {
        MeshRenderer& jelly = *co_await Hide(wearer, wearer.Visual->VisualRoot()->Find(name));
        jelly.SetLook(paper.get());
        CutOut cut{.Photo = co_await On(Ink)};
        camera->PostProcessing = false;
        const Picture dark = co_await On(Color::Black), light = co_await On(Color::White);
        camera->PostProcessing = true;
        for (std::size_t pixel = 0; pixel < dark.Pixels.size(); ++pixel)
            cut.Mask.push_back(1 - Of(light.Pixels[pixel]).G + Of(dark.Pixels[pixel]).G);
        Clock::SetScale(1);
        co_return cut;
    }
    // Stops time, and hides everything except the body and the wanted item.
    Task<MeshRenderer*> Hide(NorbleBody& sitter, SceneObject* wanted) {
        Clock::SetScale(0);
        co_await NextFrame();
        std::vector<MeshRenderer*> all;
        sitter.Object().Collect(all);
        SceneObject& jelly = *sitter.Visual->VisualRoot()->Find("Body");
        for (MeshRenderer* part : all)
            if (&part->Object() != &jelly && !(wanted && part->Object().IsBelow(*wanted)))
                part->Object().SetActive(false);
        co_return jelly.Get<MeshRenderer>();
    }
    Task<Picture> On(Color color) {
        camera->Background = color;
        paper->Set(Material::ColorId, color);
        return Application::Capture(Finer);
    }
    void Measure(const Silhouette& own) {
        body = own.Calm();
        Vec2 low(1e9f), high(0.0f);
        for (int way = 0; way < Silhouette::Ways; ++way) {
            const Vec2 edge = body->Middle + Silhouette::Way(way) * body->Radii[static_cast<std::size_t>(way)];
            low = glm::min(low, edge);
            high = glm::max(high, edge);
        }
        side = (high.x - low.x) / BootArt::BodyWidth;
        corner = low - Vec2(BootArt::BodyLeft, BootArt::BodyBottom) * side;
    }
    // Saves in the background. If the studio waited for the disk, drifting clouds and bubbles would be different every
    // time.
    void Save(std::string_view resource, Picture picture) {
        const std::filesystem::path file = folder / fmt::format("{}.png", resource);
        std::filesystem::create_directories(file.parent_path());
        saved.push_back(ImageFile::Save(file, std::move(picture)));
    }

    SceneObject& stage;
    std::filesystem::path folder;
    Ref<Camera> camera;
    std::unique_ptr<Material> paper;
    std::vector<Task<bool>> saved;
    std::optional<Silhouette> body;
    Vec2 corner{0.0f}; // lower left corner of the framed square in a photograph
    float side = 0;
};
} // namespace

Task<> TakePortraits(SceneObject& stage, std::filesystem::path folder) {
    Random::Seed(3); // fixed seed: the same clouds every time
    Studio studio(stage, std::move(folder));
    for (const ColorDef& color : SkinCatalog::Colors())
        co_await studio.TakeBody({.Class = "jelly", .Color = color.Id}, color.Portrait);
    for (const NorbleClassDef& def : NorbleClasses::All()) {
        if (!def.Portrait.empty()) co_await studio.TakeBody({.Class = def.Id}, def.Portrait);
        co_await studio.TakeBody({.Class = def.Id, .Level = 2, .Variant = true}, def.VariantPortrait);
    }
    for (const CosmeticDef& item : CosmeticCatalog::All())
        if (item.IsModel()) co_await studio.TakeItem(item);
    if (!co_await studio.IsSaved()) Application::Quit(1);
}
