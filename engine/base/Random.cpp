/*
 * Holds two separate generators. The functions of Random draw from one shared state, which starts
 * from the system's random device and is replaced by Seed and ResetStatics. Each SeededRandom has
 * a table of its own, so draws from one never shift the sequence of the other.
 */
#include "engine/base/Random.h"

#include "engine/base/Statics.h"

#include <algorithm>
#include <bit>
#include <random>

namespace {
// xoshiro128**: four words of state, using only operations that are the same on every processor.
std::array<std::uint32_t, 4> words = [] {
    std::random_device device;
    // The last word is made odd because a state of four zeros would yield nothing but zeros.
    return std::array<std::uint32_t, 4>{device(), device(), device(), device() | 1};
}();

std::uint32_t Next() {
    const std::uint32_t drawn = std::rotl(words[1] * 5, 7) * 9;
    // Must be taken before words[1] changes below.
    const std::uint32_t shifted = words[1] << 9;
    words[2] ^= words[0];
    words[3] ^= words[1];
    words[1] ^= words[2];
    words[0] ^= words[3];
    words[2] ^= shifted;
    words[3] = std::rotl(words[3], 11);
    return drawn;
}

const Statics::Entry reset{&Random::ResetStatics};
} // namespace

void Random::Seed(std::uint32_t seed) {
    for (std::uint32_t& word : words) { // the seed is mixed, so that similar seeds give unrelated numbers
        seed += 0x9E3779B9u;
        // These steps are reversible and the four inputs differ, so at most one word can become
        // zero and the state is never all zeros.
        word = (seed ^ (seed >> 16)) * 0x21F0AAADu;
        word = (word ^ (word >> 15)) * 0x735A2D97u;
        word ^= word >> 15;
    }
}

// The upper 24 bits fit a float exactly, and the largest, 16777215, gives exactly 1.
float Random::Value() { return static_cast<float>(Next() >> 8) / 16777215.0f; }

float Random::Range(float from, float to) {
    const float share = Value();
    const float drawn = from * (1.0f - share) + to * share;
    // Rounding could push the result slightly past an end. The ends may come in either order, but
    // clamp needs the lower one first.
    return std::clamp(drawn, std::min(from, to), std::max(from, to));
}

int Random::Range(int from, int below) {
    if (below <= from) return from;
    // The unsigned difference is right even where an int would overflow, as from -2147483648 to
    // 2147483647.
    const std::uint64_t count = static_cast<std::uint32_t>(below) - static_cast<std::uint32_t>(from);
    // Scales the draw to the count and keeps the upper half: a draw of 2147483648 with a count of
    // 10 gives 5.
    return static_cast<int>(static_cast<std::uint32_t>(from) + static_cast<std::uint32_t>(Next() * count >> 32));
}

Vec2 Random::InCircle() {
    // Draws points in the square until one lies in the circle, which keeps them evenly spread. The
    // number of draws therefore varies.
    for (;;) {
        const float x = Range(-1.0f, 1.0f);
        const float y = Range(-1.0f, 1.0f);
        if (x * x + y * y <= 1.0f) return {x, y};
    }
}

Vec3 Random::InSphere() {
    for (;;) {
        const float x = Range(-1.0f, 1.0f);
        const float y = Range(-1.0f, 1.0f);
        const float z = Range(-1.0f, 1.0f);
        if (x * x + y * y + z * z <= 1.0f) return {x, y, z};
    }
}

Vec3 Random::OnSphere() {
    // A point too close to the center has no usable direction, so another is drawn.
    for (;;)
        if (const Vec3 direction = Normalized(InSphere()); direction != Vec3(0.0f)) return direction;
}

void Random::ResetStatics() { Seed(std::random_device()()); }

// Knuth's subtractive generator. Sums wrap around as 32-bit integers do.
namespace {
constexpr int Big = 2147483647;

int Difference(int one, int other) {
    const int wrapped = static_cast<int>(static_cast<std::uint32_t>(one) - static_cast<std::uint32_t>(other));
    // Negative differences move up by Big: 3 minus 5 gives 2147483645.
    return wrapped < 0 ? static_cast<int>(static_cast<std::uint32_t>(wrapped) + Big) : wrapped;
}
} // namespace

SeededRandom::SeededRandom(int seed) {
    // Seeds 5 and -5 give the same sequence. The lowest int has no positive counterpart, so Big
    // replaces it.
    int last = 161803398 - (seed == -Big - 1 ? Big : std::abs(seed));
    int next = 1;
    table[55] = last;
    for (std::size_t step = 1; step < 55; ++step) {
        // 21 and 55 share no factor, so the steps reach each entry from 1 to 54 once.
        int& entry = table[21 * step % 55];
        entry = next;
        next = Difference(last, next);
        last = entry;
    }
    for (int pass = 0; pass < 4; ++pass)
        for (std::size_t at = 1; at < 56; ++at) table[at] = Difference(table[at], table[1 + (at + 30) % 55]);
}

int SeededRandom::Next() {
    // Both positions circle through 1 to 55, skipping entry 0.
    first = first % 55 + 1;
    second = second % 55 + 1;
    int drawn = Difference(table[first], table[second]);
    // Big itself would make NextDouble return 1.
    if (drawn == Big) --drawn;
    return table[first] = drawn;
}

int SeededRandom::Next(int below) { return static_cast<int>(NextDouble() * below); }

int SeededRandom::Next(int from, int below) {
    // Computed as a double, because the span may exceed an int.
    const double span = static_cast<double>(below) - from;
    // The offset is cut to a whole number before from is added. For -3 to 3, a draw of 0.25 gives
    // 1.5, cut to 1, so -2; cutting the sum -1.5 would give -1.
    return static_cast<int>(from + static_cast<std::int64_t>(NextDouble() * span));
}

double SeededRandom::NextDouble() { return Next() * (1.0 / Big); }
