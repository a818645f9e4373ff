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
    void Start(float seconds = 4); // pieces that fell out return at the top for this long
    void Stop();
    void Tick(float dt);

private:
    struct Piece {
        Image* Paper = nullptr;
        Vec2 Speed{0.0f}; // layout units per second
        float Spin = 0;   // degrees per second
        float Phase = 0;
    };
    float Between(float from, float to);

    RectTransform* layer;
    std::array<Piece, Pieces> pieces;
    float age = 0, rainTime = 0;
    // Separate from the match's random numbers, so that confetti does not change how a match goes.
    SeededRandom chance{40};
};
