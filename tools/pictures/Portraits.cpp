#include "tools/pictures/Portraits.h"

#include "engine/app/Application.h"
#include "engine/base/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/ImageFile.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleRenderer.h"
#include "game/look/SdfCanvas.h"
#include "game/player/CosmeticCatalog.h"
#include "game/player/NorbleClasses.h"
#include "game/player/SkinCatalog.h"
#include "game/scene/RenderKit.h"
#include "game/scene/SceneEnvironment.h"
#include "game/ui/BootArt.h"
#include "tools/art/PixelFields.h"
#include "tools/pictures/Poses.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr int BodySize = 512, AccessorySize = 320; // pixels
constexpr float AccessoryShare = 0.62f;            // of a body's picture, around the eyes
constexpr float EyeLine = BootArt::BodyBottom + 0.278f;
constexpr float Pitch = 22, FieldOfView = 13;
constexpr Color Ink{0.106f, 0.102f, 0.306f};
constexpr float Line = 0.014f; // of a body's picture
constexpr int Finer = 2;       // times the window

// Somebody or something cut out of a photograph.
struct CutOut {
    Picture Photo;
    PixelField Mask; // as large
};

// The part of a photograph that a picture shows.
struct Frame {
    Vec2 Corner; // lower left, in the photograph's pixels
    float Side;  // of a square
    int Size;    // of the picture, in its own pixels
    float Line;  // the outline, in those
};

Color Of(Color32 pixel) {
    return {static_cast<float>(pixel.R) / 255, static_cast<float>(pixel.G) / 255, static_cast<float>(pixel.B) / 255};
}

struct Painted {
    std::vector<Color> Colors;
    PixelField Coverage;
};

Painted Shrunk(const CutOut& cut, const Frame& frame) {
    constexpr int Taps = 4; // along each side of a pixel
    Painted result;
    const float step = frame.Side / static_cast<float>(frame.Size);
    for (int y = 0; y < frame.Size; ++y)
        for (int x = 0; x < frame.Size; ++x) {
            Color sum = Color::Clear;
            for (int tap = 0; tap < Taps * Taps; ++tap) {
                const Vec2 at =
                    frame.Corner + step * (Vec2(x, y) + (Vec2(tap % Taps, tap / Taps) + 0.5f) / float(Taps));
                const int column = static_cast<int>(std::floor(at.x)), row = static_cast<int>(std::floor(at.y));
                if (column < 0 || row < 0 || column >= cut.Photo.Width || row >= cut.Photo.Height) continue;
                const float share = cut.Mask[static_cast<std::size_t>(row * cut.Photo.Width + column)];
                const Color paint = Of(cut.Photo.At(column, row));
                sum = {sum.R + paint.R * share, sum.G + paint.G * share, sum.B + paint.B * share, sum.A + share};
            }
            const float scale = 1 / std::max(sum.A, 0.001f);
            result.Colors.emplace_back(sum.R * scale, sum.G * scale, sum.B * scale);
            result.Coverage.push_back(sum.A / (Taps * Taps));
        }
    return result;
}

Picture Outlined(const Painted& painted, const Frame& frame) {
    SdfCanvas canvas(frame.Size, frame.Size);
    const DistanceField outline(painted.Coverage, frame.Size);
    canvas.Fill([&](Vec2 point) { return outline(point) - frame.Line; }, Ink, 1.5f);
    for (std::size_t pixel = 0; pixel < painted.Colors.size(); ++pixel)
        canvas.Blend(pixel, painted.Colors[pixel], painted.Coverage[pixel]);
    const auto texture = canvas.ToTexture("Portrait");
    return {frame.Size, frame.Size, {texture->Pixels().begin(), texture->Pixels().end()}};
}

// Only the columns in the middle.
Picture Narrowed(const Picture& picture, int width) {
    Picture narrow{width, picture.Height, {}};
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < width; ++x) narrow.Pixels.push_back(picture.At(x + (picture.Width - width) / 2, y));
    return narrow;
}

// Dark and patterned bodies get a calm light behind the whole face: eyes move, blink and change.
Color GlowOf(std::string_view id, bool isVariant) {
    if (id == "lava") return isVariant ? Color(0.25f, 0.56f, 1, 0.72f) : Color(1, 0.5f, 0.1f, 0.78f);
    if (id == "galaxy") return isVariant ? Color(1, 0.55f, 0.75f, 0.5f) : Color(0.6f, 0.46f, 1, 0.55f);
    if (id == "ink") return isVariant ? Color(0.6f, 0.4f, 0.95f, 0.7f) : Color(0.36f, 0.44f, 0.86f, 0.7f);
    if (id == "pearl" && isVariant) return {0.58f, 0.56f, 0.88f, 0.6f};
    if (id == "chrome") return {0.88f, 0.94f, 1, 0.5f};
    return Color::Clear;
}

// Richer toward the foot, where flat pictures have no ground to give them weight.
void Finish(Painted& painted, Color glow) {
    for (std::size_t pixel = 0; pixel < painted.Colors.size(); ++pixel) {
        const Vec2 at = Vec2(pixel % BodySize, pixel / BodySize) / float(BodySize) - Vec2(0.5f, BootArt::BodyBottom);
        const float deep = 1 + 0.9f * Clamp01(1 - (at.y + BootArt::BodyBottom) / 0.42f);
        Color& color = painted.Colors[pixel];
        color = {std::pow(color.R, deep), std::pow(color.G, deep), std::pow(color.B, deep)};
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
        const CutOut cut = co_await Shoot(sitter, *sitter.Visual->VisualRoot()->Find("Body"));
        if (side == 0) Measure(cut); // the first one settles it for all
        Painted painted = Shrunk(cut, {corner, side, BodySize, 0});
        Finish(painted, GlowOf(pose.Class, pose.Variant));
        co_await Save(resource, Outlined(painted, {corner, side, BodySize, Line * BodySize}));
        sitter.Object().Parent()->Destroy();
    }
    Task<> TakeItem(const CosmeticDef& item) {
        const bool isHat = item.Slot == CosmeticSlot::Hat;
        NorbleBody& wearer = *co_await Invite({.Hat = isHat ? item.Id : "", .Accessory = isHat ? "" : item.Id});
        const CutOut cut = co_await Shoot(wearer, *wearer.Visual->VisualRoot()->Find(isHat ? "Hat" : "Accessory"));
        if (isHat) { // as wide as the body's picture, and twice as high
            const Frame frame{corner - Vec2(side / 2, 0), 2 * side, 2 * BodySize, Line * BodySize};
            co_await Save(item.Worn, Narrowed(Outlined(Shrunk(cut, frame), frame), BodySize));
        } else {
            const Frame frame{corner + side * (Vec2(0.5f, EyeLine) - AccessoryShare / 2), AccessoryShare * side,
                              AccessorySize, 0.7f * Line * AccessorySize / AccessoryShare};
            co_await Save(item.Worn, Outlined(Shrunk(cut, frame), frame));
        }
        wearer.Object().Parent()->Destroy();
    }

private:
    Task<NorbleBody*> Invite(const Pose& pose) {
        NorbleBody& sitter = Seat(stage, pose);
        co_await Seconds(1.5f); // until it has settled
        co_return &sitter;
    }
    // What it is compared with, black and white: where both pictures are the same, there it is.
    Task<CutOut> Shoot(NorbleBody& sitter, SceneObject& wanted) {
        Clock::SetScale(0);
        std::vector<MeshRenderer*> all, kept;
        sitter.Object().Collect(all);
        wanted.Collect(kept);
        for (MeshRenderer* part : all) {
            if (std::ranges::find(kept, part) != kept.end()) continue;
            if (part->Object().Name() == "Body")
                part->SetLook(paper.get()); // it hides what lies inside
            else
                part->Object().SetActive(false);
        }
        CutOut cut{.Photo = co_await On(Ink)};
        camera->PostProcessing = false;
        const Picture dark = co_await On(Color::Black), light = co_await On(Color::White);
        camera->PostProcessing = true;
        for (std::size_t pixel = 0; pixel < dark.Pixels.size(); ++pixel)
            cut.Mask.push_back(1 - static_cast<float>(light.Pixels[pixel].G - dark.Pixels[pixel].G) / 255);
        Clock::SetScale(1);
        co_return cut;
    }
    Task<Picture> On(Color color) {
        camera->Background = color;
        paper->Set(Material::ColorId, color);
        return Application::Capture(Finer);
    }
    void Measure(const CutOut& body) {
        Vec2 low(1e9f), high(0.0f);
        for (std::size_t pixel = 0; pixel < body.Mask.size(); ++pixel) {
            if (body.Mask[pixel] < 0.5f) continue;
            const auto width = static_cast<std::size_t>(body.Photo.Width);
            const Vec2 at(pixel % width, pixel / width);
            low = glm::min(low, at);
            high = glm::max(high, at + 1.0f);
        }
        side = (high.x - low.x) / BootArt::BodyWidth;
        corner = low - Vec2(BootArt::BodyLeft, BootArt::BodyBottom) * side;
    }
    Task<> Save(std::string_view resource, Picture picture) {
        const std::filesystem::path file = folder / fmt::format("{}.png", resource);
        std::filesystem::create_directories(file.parent_path());
        if (!co_await ImageFile::Save(file, std::move(picture))) Application::Quit(1);
    }

    SceneObject& stage;
    std::filesystem::path folder;
    Ref<Camera> camera;
    std::unique_ptr<Material> paper;
    Vec2 corner{0.0f}; // of the square in which a body's picture lies, in a photograph
    float side = 0;
};
} // namespace

Task<> TakePortraits(SceneObject& stage, std::filesystem::path folder) {
    Studio studio(stage, std::move(folder));
    for (const ColorDef& color : SkinCatalog::Colors())
        co_await studio.TakeBody({.Class = "jelly", .Color = color.Id}, color.Portrait);
    for (const NorbleClassDef& def : NorbleClasses::All()) {
        if (!def.Portrait.empty()) co_await studio.TakeBody({.Class = def.Id}, def.Portrait);
        co_await studio.TakeBody({.Class = def.Id, .Level = 2, .Variant = true}, def.VariantPortrait);
    }
    for (const CosmeticDef& item : CosmeticCatalog::All())
        if (item.IsModel()) co_await studio.TakeItem(item);
}
