#pragma once

#include "game/look/SdfCanvas.h"
#include "game/ui/art/KitPieces.h"

// Paints the textures of the UI kit: buttons, panels and bars, as well as capsules and bubbles.
namespace KitPainter {
SdfCanvas Piece(KitShape shape, std::string_view color, bool pressed);
SdfCanvas CapsuleBody(std::string_view color);
SdfCanvas CapsuleLip(std::string_view color);
SdfCanvas Bubble(std::string_view color);
} // namespace KitPainter
