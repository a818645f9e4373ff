#pragma once

#include <bit>
#include <cstdint>
#include <string>

// A colour as a paint program shows it, with straight alpha. The renderer converts it to linear light. Channels above 1
// are not converted and make the bloom glow.
struct Color {
    float R = 1, G = 1, B = 1, A = 1;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1.0f) : R(r), G(g), B(b), A(a) {}

    constexpr Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    constexpr bool operator==(const Color&) const = default;

    static const Color White;
    static const Color Black;
    static const Color Clear;
};

inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

constexpr Color operator*(Color a, Color b) { return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A}; }

constexpr Color Lerp(Color from, Color to, float share) {
    const float t = share < 0 ? 0 : share > 1 ? 1 : share;
    return {from.R + (to.R - from.R) * t, from.G + (to.G - from.G) * t, from.B + (to.B - from.B) * t,
            from.A + (to.A - from.A) * t};
}

// Eight bits per channel, in the memory order red, green, blue, alpha.
struct Color32 {
    std::uint8_t R = 255, G = 255, B = 255, A = 255;

    constexpr Color32() = default;
    constexpr Color32(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a = 255) : R(r), G(g), B(b), A(a) {}
    // Converts a colour. Each channel is clamped to 0..1 and rounded, halves to even.
    explicit constexpr Color32(Color color)
        : R(ToByte(color.R)), G(ToByte(color.G)), B(ToByte(color.B)), A(ToByte(color.A)) {}
    constexpr bool operator==(const Color32&) const = default;

private:
    static constexpr std::uint8_t ToByte(float channel) {
        const float share = !(channel > 0) ? 0 : channel > 1 ? 1 : channel;
        // Rounds a channel without a function call: the sum is so large a float that it has no bits left for a
        // fraction, and its lowest bits hold the rounded channel.
        return static_cast<std::uint8_t>(std::bit_cast<std::uint32_t>(share * 255.0f + 8388608.0f));
    }
};

std::string ToHex(Color color); // the colour as hexadecimal digits "RRGGBBAA"
