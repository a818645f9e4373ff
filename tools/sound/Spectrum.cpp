#include "tools/sound/Spectrum.h"

#include <cmath>

Spectrum::Spectrum(std::size_t length) : window(length), strengths(length / 2), values(length), turns(length / 2) {
    for (std::size_t at = 0; at < length; ++at)
        window[at] =
            static_cast<float>(0.5 - 0.5 * std::cos(Turn * static_cast<double>(at) / static_cast<double>(length)));
    for (std::size_t at = 0; at < turns.size(); ++at)
        turns[at] = std::polar(1.0f, static_cast<float>(-Turn * static_cast<double>(at) / static_cast<double>(length)));
}

const std::vector<float>& Spectrum::Of(const Wave& wave, std::ptrdiff_t first) {
    const std::size_t length = Length();
    for (std::size_t at = 0, turned = 0; at < length; ++at) { // in bit-reversed order, as the transform needs them
        const std::ptrdiff_t place = first + static_cast<std::ptrdiff_t>(at);
        const bool inside = place >= 0 && place < static_cast<std::ptrdiff_t>(wave.size());
        values[turned] = inside ? wave[static_cast<std::size_t>(place)] * window[at] : 0.0f;
        for (std::size_t bit = length / 2; bit > 0 && ((turned ^= bit) & bit) == 0; bit /= 2) {
        }
    }
    for (std::size_t half = 1; half < length; half *= 2)
        for (std::size_t start = 0; start < length; start += 2 * half)
            for (std::size_t at = 0; at < half; ++at) {
                std::complex<float>& low = values[start + at];
                std::complex<float>& high = values[start + at + half];
                const std::complex<float> turned = high * turns[at * (length / 2 / half)];
                high = low - turned;
                low += turned;
            }
    for (std::size_t bin = 0; bin < strengths.size(); ++bin)
        strengths[bin] = std::abs(values[bin]) * 4 / static_cast<float>(length);
    return strengths;
}

double ShareBetween(const Wave& wave, double low, double high) {
    Spectrum spectrum(4096);
    double inside = 0, all = 1e-12;
    for (std::size_t first = 0; first < wave.size() + 2048; first += 2048) {
        const std::vector<float>& strengths = spectrum.Of(wave, static_cast<std::ptrdiff_t>(first) - 2048);
        for (std::size_t bin = 0; bin < strengths.size(); ++bin) {
            const double energy = static_cast<double>(strengths[bin]) * static_cast<double>(strengths[bin]);
            all += energy;
            if (spectrum.Hertz(bin) >= low && spectrum.Hertz(bin) <= high) inside += energy;
        }
    }
    return inside / all;
}
