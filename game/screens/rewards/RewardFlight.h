#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <functional>
#include <vector>

class Sprite;

// Icons that burst out of a point and fly to a counter. Positions are relative to the layer's centre.
//     RewardFlight::Launch(layer, {UiIcons::Get(UiIcon::Drop), 5, 58}, banner.DamlaPoint(), *pill.IconTarget,
//                          [pill = Ref(pill)] { if (pill) pill->AddHeld(6); });
class RewardFlight final : public Component {
public:
    struct Flock {
        Sprite* Art = nullptr;
        int Count = 0;
        float Size = 50; // size of each icon, in layout units
    };

    // Calls `arrived` for each icon that lands, and `done` once, one frame after the last. If the layer is destroyed
    // first, the remaining calls don't happen.
    static RewardFlight& Launch(RectTransform& layer, const Flock& flock, Vec2 from, RectTransform& target,
                                std::function<void()> arrived, std::function<void()> done = {});
    // Removes all flights and reward banners from the layer, without calling `done`.
    static void ClearAll(RectTransform& layer);

    void Update() override;

private:
    struct Piece {
        Ref<RectTransform> Rt;
        Vec2 Start{0.0f}, Burst{0.0f};
        float Delay = 0, Time = 0, Duration = 0; // seconds until the icon starts, since then, and of its whole flight
        float Spin = 0;
        bool Landed = false;
    };
    void Move(Piece& piece, Vec2 home) const;

    std::vector<Piece> pieces;
    Ref<RectTransform> layer, target;
    std::function<void()> arrived, done;
};
