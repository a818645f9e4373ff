#pragma once

#include "engine/base/Math.h"
#include "engine/base/Random.h"

#include <array>

class Image;
class RectTransform;

// Paper that rains over the whole screen and turns as it falls.
class HudConfetti {
public:
    static constexpr int Pieces = 40;

    explicit HudConfetti(RectTransform& parent);
    void Start(float seconds = 4); // for which paper that has fallen comes again
    void Stop();
    void Tick(float dt);

private:
    struct Piece {
        Image* Paper = nullptr;
        Vec2 Speed{0.0f}; // layout units a second
        float Spin = 0;   // degrees a second
        float Phase = 0;
    };
    float Between(float from, float to);

    RectTransform* layer;
    std::array<Piece, Pieces> pieces;
    float age = 0, rainTime = 0;
    SeededRandom chance{40}; // its own: a match goes the same way whatever is shown over it
};
