#pragma once

#include "tools/sound/Wave.h"

#include <complex>

// Measures the strength of each frequency in a short part of a sound, up to half the sample rate. The part's length in
// samples must be a power of two.
class Spectrum {
public:
    explicit Spectrum(std::size_t length);

    std::size_t Length() const { return window.size(); }
    // Measures the part that starts at the sample `first`; samples outside the wave count as silence. Returns a
    // strength for each frequency bin, which is 1 for a sine wave at full volume.
    const std::vector<float>& Of(const Wave& wave, std::ptrdiff_t first);
    double Hertz(std::size_t bin) const { return static_cast<double>(bin) * Rate / static_cast<double>(Length()); }

private:
    std::vector<float> window, strengths;
    std::vector<std::complex<float>> values, turns;
};

// The share of a sound's energy between two frequencies, 0 to 1.
double ShareBetween(const Wave& wave, double low, double high);
