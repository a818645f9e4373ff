/*
 * Turns a shape, colour, pressed state, scale and padding into a sliced sprite cut from a texture,
 * and keeps textures and sprites in two maps shared by the whole namespace. Requests end in Get,
 * which settles the values, finds or loads the texture and cuts the sprite once. The measuring
 * functions divide texture pixels by the scales used for drawing, so insets, lips and windows fit
 * the picture. ColorOf and Tone turn a style into a colour name, and UiArt::Pill picks the shape.
 * Sprite names carry the values, which TryParse and ColorOfSprite read back.
 */
#include "game/ui/UiKit.h"

#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/base/Statics.h"
#include "engine/render/ImageFile.h"
#include "engine/ui/Image.h"
#include "game/ui/art/PillStyle.h"

#include <algorithm>
#include <fmt/format.h>
#include <map>
#include <tuple>

using namespace KitPieces;

namespace {
constexpr std::string_view Folder = "Quorbel/Ui5Kit/";
constexpr std::string_view NamePrefix = "Kit_";
constexpr float LargestScale = 32 / 3.0f; // largest scale of a sprite, with the texture's whole margin
// Also the least divisor in FaceInsets and HardBands, so a scale of 0 cannot divide by zero there.
constexpr float SmallestScale = 0.5f;
constexpr float LargestBeanRadius = 48, LargestPlateRadius = 84; // largest corner radii, in layout units

// Identifies a sprite by its shape, colour, pressed state, scale x 1000 and padding.
using SpriteKey = std::tuple<KitShape, std::string, bool, int, int>;
// A null entry means that the texture was missing; Get tries it again, which is cheap because the
// texture map remembers the miss.
std::map<SpriteKey, std::unique_ptr<Sprite>> sprites;
std::map<std::string, std::unique_ptr<Texture>> textures; // textures by name; null for missing ones
const Statics::Entry reset{&UiKit::ResetStatics};

Texture* FindTexture(const std::string& name) {
    // A new name gets a null entry before loading, so a failed load is tried and logged once,
    // until ResetStatics empties the map.
    const auto [entry, isNew] = textures.try_emplace(name);
    if (isNew) {
        const std::string path = fmt::format("{}{}", Folder, name);
        entry->second = ImageFile::Load(path, {.Mips = true});
        if (!entry->second) Log::Warning("[Quorbel] UI5 jöle kiti yok: Resources/" + path);
    }
    return entry->second.get();
}

// For plates, fields and fills, a colour that is not in the shape's list becomes the first one of
// that list. Other shapes keep the name as it is, so an unknown colour there ends as a missing
// texture and a null sprite.
std::string_view ShippedColor(KitShape shape, std::string_view color) {
    const auto colors = ColorsOf(shape);
    const bool hasStandIn = shape == KitShape::Plate || shape == KitShape::Field || shape == KitShape::Fill;
    return hasStandIn && std::find(colors.begin(), colors.end(), color) == colors.end() ? colors.front() : color;
}

std::unique_ptr<Sprite> CutOut(Texture& texture, const KitSpec& spec, std::string name, float scale, float padding) {
    // Of the margin around the shape, only scale * padding pixels stay: scale 2 and padding 3 keep
    // 6 pixels on each side and cut off the rest.
    const float cut = std::max(Margin - scale * padding, 0.0f);
    const Vec2 size(texture.Width(), texture.Height());
    // Borders count from the sprite's edge, so they shrink by the same cut; otherwise the slices
    // would run into the corners.
    const SpriteBorder border{spec.Border.Left - cut, spec.Border.Bottom - cut, spec.Border.Right - cut,
                              spec.Border.Top - cut};
    return std::make_unique<Sprite>(std::move(name), texture, Rect::FromCorners(Vec2(cut), size - cut), Vec2(0.5f),
                                    100 * scale / UiKit::Density, border);
}

// Several palettes may share one colour: Mint and Jade both show Jade, and Paper shows White. A
// palette that is not listed here is matched by its looks in ColorOf.
constexpr struct {
    const UiArt::PillStyle& Style;
    std::string_view Color;
} KnownStyles[] = {
    {UiArt::Gold, "Gold"},     {UiArt::Green, "Green"},    {UiArt::Blue, "Blue"},   {UiArt::Navy, "Navy"},
    {UiArt::Ink, "Ink"},       {UiArt::Purple, "Purple"},  {UiArt::Pink, "Pink"},   {UiArt::Red, "Red"},
    {UiArt::Orange, "Orange"}, {UiArt::Teal, "Cyan"},      {UiArt::Mint, "Jade"},   {UiArt::Jade, "Jade"},
    {UiArt::Grey, "Grey"},     {UiArt::White, "White"},    {UiArt::Paper, "White"}, {UiArt::Glass, "Ink"},
    {UiArt::Dark, "Ink"},      {UiArt::CardStyle, "Navy"},
};

// SetStatic finds the image by the name "Kit", so the two must agree.
Image& AddImage(RectTransform& root, Sprite* art) {
    Image& image = RectTransform::Create("Kit", root).Object().Add<Image>();
    image.SetSprite(art);
    UiKit::Fit(image);
    image.Object().MoveToBack();
    return image;
}
} // namespace

Sprite* UiKit::Get(KitShape shape, std::string_view color, bool pressed, float scale, float padding) {
    // The upper limit keeps the wanted padding within the texture's margin. Taking at least the
    // standard padding also avoids a division by zero for wells, which ask for none.
    scale = Clamp(scale, SmallestScale, Margin / std::max(padding, Padding));
    // Shapes that cannot sink share their released sprite instead of filling a second entry.
    pressed = pressed && CanSink(shape);
    // Rounding lets nearly equal scales share a sprite: 1.2341 and 1.2342 both become 1234, and
    // the first request decides the exact cut.
    const int thousandths = RoundToInt(1000 * scale), units = RoundToInt(padding);
    std::string shown(ShippedColor(shape, color));
    // Creates an empty entry if there is none. The reference stays valid because map entries do
    // not move.
    std::unique_ptr<Sprite>& sprite = sprites[{shape, shown, pressed, thousandths, units}];
    if (!sprite) {
        const std::string name = TextureName(shape, shown, pressed);
        // The name ends in the key's numbers, such as "@1500p8" for scale 1.5 and padding 8.
        // TryParse depends on this format.
        if (Texture* texture = FindTexture(name))
            sprite = CutOut(*texture, SpecOf(shape), fmt::format("{}@{}p{}", name, thousandths, units), scale, padding);
    }
    return sprite.get();
}

Sprite* UiKit::Well(float height, float radius, bool light) {
    const std::string_view color = light ? "Light" : "Dark";
    // From 45% of the height on, the ends count as round and the pill is used. Below that, a bean
    // gets corners of at least a quarter of the height: height 60 and radius 10 give 15.
    if (radius >= 0.45f * height)
        return Get(KitShape::WellPill, color, false, ScaleFor(KitShape::WellPill, {height, height}), 0);
    const float corner = std::max(0.25f * height, radius);
    return Get(KitShape::WellBean, color, false, WellCorner / Clamp(corner, 4, LargestBeanRadius), 0);
}

// Takes the colour by value, so the coroutine owns it. Only the released texture is prepared; a
// pressed one still loads in Get.
Task<> UiKit::Prepare(KitShape shape, std::string color) {
    const std::string name = TextureName(shape, ShippedColor(shape, color), false);
    // Missing textures are in the map too, so they are not prepared again.
    if (textures.contains(name)) co_return;
    co_await ImageFile::Prepare(std::string(Folder) + name);
    // Enters the texture into the map. If a Get did so during the wait, this finds that entry and
    // loads nothing.
    FindTexture(name);
}

// Beans and plates are scaled by their corners, so their size may vary while the corners keep
// their form. Other shapes fit the art's height to the wanted height: 128 pixels shown 64 units
// high would give 2. The minimum height of 4 avoids a division by zero.
float UiKit::ScaleFor(KitShape shape, Vec2 size) {
    const float scale = shape == KitShape::Bean    ? BeanCorner / BeanRadius(size)
                        : shape == KitShape::Plate ? PlateCorner / PlateRadius(size)
                                                   : SpecOf(shape).ArtHeight / std::max(size.y, 4.0f);
    return std::min(scale, LargestScale);
}
float UiKit::ScaleForRadius(float radius) { return std::min(BeanCorner / std::max(radius, 2.0f), LargestScale); }
// The shorter side decides: 200 x 100 gives 42, while 300 x 200 would give 84 and is held at 48.
float UiKit::BeanRadius(Vec2 size) { return Clamp(0.42f * std::min(size.x, size.y), 4, LargestBeanRadius); }
float UiKit::PlateRadius(Vec2 size) { return Clamp(0.28f * std::min(size.x, size.y), 12, LargestPlateRadius); }

float UiKit::LipUnits(KitShape shape, Vec2 size) { return SpecOf(shape).Lip / ScaleFor(shape, size); }
// The lip takes up the bottom of the shape, so the centre of the face moves up by half of it.
float UiKit::FaceLift(KitShape shape, Vec2 size) { return 0.5f * LipUnits(shape, size); }
float UiKit::SinkUnits(KitShape shape, float scale) { return 0.7f * SpecOf(shape).Lip / scale; }
float UiKit::BeanLip(float radius) { return SpecOf(KitShape::Bean).Lip / ScaleForRadius(radius); }

UiKit::Insets UiKit::FaceInsets(KitShape shape, float scale) {
    const SpriteBorder& face = SpecOf(shape).Face;
    // The same lower limit as in Get, so the insets match the sprite that is drawn.
    scale = std::max(scale, SmallestScale);
    return {face.Left / scale, face.Bottom / scale, face.Right / scale, face.Top / scale};
}
UiKit::Insets UiKit::FaceInsets(KitShape shape, Vec2 size) { return FaceInsets(shape, ScaleFor(shape, size)); }

UiKit::Bands UiKit::HardBands(KitShape shape, float scale) {
    scale = std::max(scale, SmallestScale);
    return {SpecOf(shape).Edge / scale, SpecOf(shape).Band / scale};
}

// Works from the centre: with size 200 x 100, an inset of 5 and a band of 10, the area starts at
// (-95, -35) and measures 190 x 80. The band is taken from the bottom only, and the left inset
// serves for all sides.
UiKit::FaceWindow UiKit::Window(KitShape shape, Vec2 size, float radius) {
    const KitSpec& spec = SpecOf(shape);
    const float scale = radius > 0 ? ScaleForRadius(radius) : ScaleFor(shape, size);
    const float inset = spec.Face.Left / scale, band = spec.Band / scale;
    const float corner = shape == KitShape::Bean    ? BeanCorner / scale
                         : shape == KitShape::Plate ? PlateCorner / scale
                                                    : size.y / 2;
    // The corner is limited to half the height above the band, then shrinks by the inset. In the
    // example a pill gets min(50, 45) - 5 = 40, exactly half of the area's height.
    return {{inset - size.x / 2, inset - size.y / 2 + band, size.x - 2 * inset, size.y - 2 * inset - band},
            std::max(std::min(corner, (size.y - band) / 2) - inset, 0.0f)};
}

// Tries an exact match of the palette first, then the dark glass and light tests, and last the
// colour nearest to the middle of the gradient. That search leaves out the last entry of Colors().
std::string_view UiKit::ColorOf(const UiArt::PillStyle& style) {
    static const auto known = [] {
        std::map<std::string, std::string_view> colors;
        for (const auto& [palette, color] : KnownStyles) colors[palette.Key()] = color;
        return colors;
    }();
    if (const auto entry = known.find(style.Key()); entry != known.end()) return entry->second;
    if (style.IsDarkGlass()) return "Ink";
    if (style.IsLight()) return "White";
    return Nearest(Colors().first(Colors().size() - 1), Lerp(style.Top, style.Bottom, 0.5f));
}

// Returns the part between the first two underscores after the prefix. It is a view into the
// sprite's name, so it must not outlive the sprite.
std::string_view UiKit::ColorOfSprite(const Sprite* sprite) {
    if (!sprite || !sprite->Name().starts_with(NamePrefix)) return {};
    const std::string_view rest = std::string_view(sprite->Name()).substr(NamePrefix.size());
    const std::size_t shapeEnd = rest.find('_');
    return shapeEnd == rest.npos ? rest.substr(0, 0)
                                 : rest.substr(shapeEnd + 1, rest.find('_', shapeEnd + 1) - shapeEnd - 1);
}

// Both limits are exclusive: a plain area of 100 x 60 is exactly 6000 and stays green, and a
// button also counts as large when wider than 400.
bool UiKit::IsLargeGreenArea(Vec2 size, bool button) {
    return button ? size.x * size.y > 32000 || size.x > 400 : size.x * size.y > 6000;
}

std::string_view UiKit::Tone(std::string_view color, Vec2 size, bool button) {
    return color == "Green" && IsLargeGreenArea(size, button) ? "Jade" : color;
}

std::optional<UiKit::Cut> UiKit::TryParse(const Sprite* sprite) {
    if (!sprite || !sprite->Name().starts_with(NamePrefix)) return std::nullopt;
    const std::string_view name = std::string_view(sprite->Name()).substr(NamePrefix.size());
    // Searches for the last "p", because a colour such as Purple contains one too. A "p" that lies
    // before the "@" means that there is no padding.
    const std::size_t at = name.find('@'), padding = name.rfind('p');
    if (at == name.npos || padding == name.npos || padding < at) return std::nullopt;
    const auto thousandths = Parse::Int(name.substr(at + 1, padding - at - 1)),
               units = Parse::Int(name.substr(padding + 1));
    if (!thousandths || !units) return std::nullopt;
    // Relies on Fill being the last shape: one added after it would not be recognised.
    for (int shape = 0; shape <= static_cast<int>(KitShape::Fill); ++shape)
        if (NameOf(static_cast<KitShape>(shape)) == name.substr(0, name.find('_')))
            return Cut{static_cast<KitShape>(shape), static_cast<float>(*thousandths) / 1000,
                       static_cast<float>(*units)};
    return std::nullopt;
}

void UiKit::Fit(Image& image) {
    image.Rect().SetAnchors(Vec2(0), Vec2(1));
    image.Rect().SetPivot(Vec2(0.5f));
    // The image grows by the padding, so the shape itself covers the parent exactly. This suits
    // sprites cut with the standard padding, not wells, which have none.
    image.Rect().SetOffsets(Vec2(-Padding), Vec2(Padding));
    image.SetSliced(true, Density);
}

Image& UiKit::AddStatic(RectTransform& root, std::string_view color, Vec2 size, KitShape shape) {
    return AddImage(root, Get(shape, Tone(color, size, false), false, ScaleFor(shape, size)));
}

// Knows no size, so unlike AddStatic it does not pass the colour through Tone.
Image& UiKit::AddBean(RectTransform& root, std::string_view color, float radius) {
    return AddImage(root, Get(KitShape::Bean, color, false, ScaleForRadius(radius)));
}

// Does nothing when the root has no "Kit" image.
void UiKit::SetStatic(RectTransform& root, std::string_view color, Vec2 size, KitShape shape) {
    const SceneObject* kit = root.Object().Find("Kit");
    if (Image* image = kit ? kit->Get<Image>() : nullptr)
        image->SetSprite(Get(shape, Tone(color, size, false), false, ScaleFor(shape, size)));
}

// The image must be a child of the element it decorates, because Fit stretches it over its parent.
void UiKit::Banner(Image& image, const UiArt::PillStyle& style, Vec2 size) {
    image.SetSprite(Get(KitShape::Pill, Tone(ColorOf(style), size, false), false, ScaleFor(KitShape::Pill, size)));
    Fit(image);
}

void UiKit::ResetStatics() {
    // Sprites go before the textures they were cut from. Pointers that Get returned earlier are
    // invalid after this.
    sprites.clear();
    textures.clear();
}

Sprite* UiArt::Pill(Vec2 size, float radius, const PillStyle& style) {
    const std::string_view color = UiKit::Tone(UiKit::ColorOf(style), size, false);
    const float shorter = std::min(size.x, size.y);
    radius = std::min(radius, shorter / 2);
    // Long shapes with round ends: 200 x 60 with radius 30 passes, since 200 > 63 and 30 >= 25.2.
    // A square never does, so circles go on to the bean below.
    if (size.x > 1.05f * size.y && radius >= 0.42f * size.y) {
        const KitShape shape = color == "Ink" ? KitShape::Field : KitShape::Pill;
        return UiKit::Get(shape, color, false, UiKit::ScaleFor(shape, size));
    }
    if (radius >= 0.45f * shorter) return UiKit::Get(KitShape::Bean, color, false, UiKit::ScaleForRadius(shorter / 2));
    // Plates derive their corners from the size and ignore the wanted radius.
    if (shorter >= 160) return UiKit::Get(KitShape::Plate, color, false, UiKit::ScaleFor(KitShape::Plate, size));
    // Small shapes get rounder than asked: 120 x 100 with radius 10 becomes a bean with radius 42.
    radius = Clamp(std::max(radius, 0.42f * shorter), 4, LargestBeanRadius);
    return UiKit::Get(KitShape::Bean, color, false, UiKit::ScaleForRadius(radius));
}

Sprite* UiArt::Circle(float diameter, const PillStyle& style) { return Pill(Vec2(diameter), diameter / 2, style); }
// The 48 only keeps the card out of the round cases. A 620 x 360 card becomes a plate, whose
// radius is 84.
Sprite* UiArt::Card(Vec2 size) { return Pill(size, 48, CardStyle); }
