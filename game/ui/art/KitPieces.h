#pragma once

#include "engine/render/Sprite.h"

#include <span>
#include <string>
#include <string_view>

enum class KitShape { Pill, Bean, Hero, Badge, WellPill, WellBean, Plate, Field, Fill };

// Measurements of the jelly kit's textures, in pixels. Used to paint them and to cut them.
struct KitSpec {
    SpriteBorder Border; // fixed border of the sliced image, from the texture's edges
    float ArtHeight;
    float Lip;         // height of the lip below the face
    SpriteBorder Face; // distances from the art's edges to the flat face
    float Edge;        // width of the soft edge around the face
    float Band;        // height of the band along the bottom of the face
};

namespace KitPieces {
inline constexpr int Margin = 96;                                            // transparent border around the art
inline constexpr float BeanCorner = 101, PlateCorner = 208, WellCorner = 72; // corner radii in pixels

struct NamedColor {
    std::string_view Name;
    Color Reference;
};

std::string_view NameOf(KitShape shape);
const KitSpec& SpecOf(KitShape shape);
// Whether a shape has a separate texture for the pressed state.
constexpr bool CanSink(KitShape shape) { return shape <= KitShape::Hero; }

std::span<const NamedColor> Colors(); // colours of buttons and plates; white comes last
std::string_view Nearest(std::span<const NamedColor> colors, Color wanted);
// Colours in which a shape ships. For plates, fields and fills, the first one replaces any missing colour.
std::span<const std::string_view> ColorsOf(KitShape shape);
// Name of a texture: "Kit_Pill_Green_N", or "Kit_Pill_Green_P" when pressed.
std::string TextureName(KitShape shape, std::string_view color, bool pressed);
} // namespace KitPieces

// Measurements of the art for capsules, whose body moves over a separate lip, and for bubbles.
namespace JellyPieces {
inline constexpr int FrameWidth = 768, FrameHeight = 256;
// Where the art lies in its frame, in pixels; the right margin equals the left.
inline constexpr int ArtBottom = 7, ArtTop = 249, ArtLeft = 23;
inline constexpr int ArtHeight = ArtTop - ArtBottom, Lip = 33;
inline constexpr SpriteBorder Border{128, 110, 128, 77};
inline constexpr int BubbleSize = 256;

std::span<const KitPieces::NamedColor> Colors(); // colours of capsules and bubbles; white and glass come last
} // namespace JellyPieces
