#pragma once

// How much picture this device gets.
namespace Performance {
inline float ParticleBudget() { return 1; }      // share of the particles that effects may use
inline bool HalfRateSoftBody() { return false; } // jelly moves every other frame
} // namespace Performance
