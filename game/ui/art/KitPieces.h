#pragma once

#include "engine/render/Sprite.h"

#include <span>
#include <string>
#include <string_view>

enum class KitShape { Pill, Bean, Hero, Badge, WellPill, WellBean, Plate, Field, Fill };

// What the textures of the jelly kit measure, in pixels: whoever paints them and whoever cuts them reads it here.
struct KitSpec {
    SpriteBorder Border; // from the texture's edges
    float ArtHeight;
    float Lip;         // below the face
    SpriteBorder Face; // the flat face's distances from the art's edges
    float Edge;        // soft, around the face
    float Band;        // along the bottom
};

namespace KitPieces {
inline constexpr int Margin = 96;                                            // transparent, around the art
inline constexpr float BeanCorner = 101, PlateCorner = 208, WellCorner = 72; // pixels

struct NamedColor {
    std::string_view Name;
    Color Reference;
};

std::string_view NameOf(KitShape shape);
const KitSpec& SpecOf(KitShape shape);
// Only these have a texture of their own when pressed.
constexpr bool CanSink(KitShape shape) { return shape <= KitShape::Hero; }

std::span<const NamedColor> Colors(); // of buttons and plates; white is the last one
std::string_view Nearest(std::span<const NamedColor> colors, Color wanted);
// The colours in which a shape ships. The first one stands in for those that a plate, field or fill lacks.
std::span<const std::string_view> ColorsOf(KitShape shape);
// "Kit_Pill_Green_N", or _P when pressed.
std::string TextureName(KitShape shape, std::string_view color, bool pressed);
} // namespace KitPieces

// The art of capsules, whose body moves over a lip of its own, and of bubbles.
namespace JellyPieces {
inline constexpr int FrameWidth = 768, FrameHeight = 256;
inline constexpr int ArtBottom = 7, ArtTop = 249, ArtLeft = 23; // pixels of the frame; as much is clear on the right
inline constexpr int ArtHeight = ArtTop - ArtBottom, Lip = 33;
inline constexpr SpriteBorder Border{128, 110, 128, 77};
inline constexpr int BubbleSize = 256;

std::span<const KitPieces::NamedColor> Colors(); // white and glass are the last ones
} // namespace JellyPieces
