/*
 * Writes a colour as text; Color32 clamps and rounds the channels first.
 */
#include "engine/base/Color.h"

#include <fmt/format.h>

std::string ToHex(Color color) {
    const Color32 bytes(color);
    return fmt::format("{:02X}{:02X}{:02X}{:02X}", bytes.R, bytes.G, bytes.B, bytes.A);
}
