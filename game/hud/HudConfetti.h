#pragma once

#include "engine/base/Math.h"
#include "engine/base/Random.h"

#include <array>

class Image;
class RectTransform;

// Confetti that rains over the whole screen.
class HudConfetti {
public:
    static constexpr int Pieces = 40;

    explicit HudConfetti(RectTransform& parent);
    void Start(float seconds = 4); // starts the confetti; for this many seconds, fallen pieces return at the top
    void Stop();
    void Tick(float dt);

private:
    struct Piece {
        Image* Paper = nullptr;
        Vec2 Speed{0.0f}; // speed of a piece of paper, in layout units per second
        float Spin = 0;   // rotation of a piece of paper, in degrees per second
        float Phase = 0;
    };
    float Between(float from, float to);

    RectTransform* layer;
    std::array<Piece, Pieces> pieces;
    float age = 0, rainTime = 0;
    // The confetti's own random numbers: with those of the match, it would change how the match goes.
    SeededRandom chance{40};
};
