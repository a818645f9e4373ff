#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <vector>

class Image;

// Little bubbles that rise inside a rectangle and pop.
class UiBubbles final : public Component {
public:
    Vec2 Region{120, 30}; // half the width and height of the area around the rectangle's centre
    int Max = 4;
    float Interval = 0.6f; // average seconds between two bubbles
    Color Tint{1, 1, 1, 0.75f};

    void Update() override;

private:
    struct Bubble {
        Ref<Image> Shown;
        float X = 0, Y = 0, Speed = 0, Sway = 0, Phase = 0, Size = 0;
        float Pop = -1; // 0 to 1 while the bubble pops, below 0 before
    };
    void Spawn();
    bool Move(Bubble& bubble, float dt); // animates the bubble; returns false once it is gone
    void Recycle(const Bubble& bubble);

    std::vector<Bubble> bubbles;
    std::vector<Ref<Image>> pool;
    float timer = 0;
};
