#pragma once

#include "tools/sound/Wave.h"

#include <complex>

// How strongly a stretch of sound swings at each frequency, up to half the rate; its length is a power of two.
class Spectrum {
public:
    explicit Spectrum(std::size_t length);

    std::size_t Length() const { return window.size(); }
    // From a place in the wave on; what lies outside is silent. Strengths by bin, 1 for a full wave.
    const std::vector<float>& Of(const Wave& wave, std::ptrdiff_t first);
    double Hertz(std::size_t bin) const { return static_cast<double>(bin) * Rate / static_cast<double>(Length()); }

private:
    std::vector<float> window, strengths;
    std::vector<std::complex<float>> values, turns;
};

// What of a sound's energy lies between two frequencies, from 0 to 1.
double ShareBetween(const Wave& wave, double low, double high);
