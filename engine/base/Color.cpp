#include "engine/base/Color.h"

#include "engine/base/Math.h"

namespace {
std::uint8_t ToByte(float channel) { return static_cast<std::uint8_t>(RoundToInt(Clamp01(channel) * 255.0f)); }
} // namespace

Color32::Color32(Color color) : R(ToByte(color.R)), G(ToByte(color.G)), B(ToByte(color.B)), A(ToByte(color.A)) {}
