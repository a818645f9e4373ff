#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <functional>
#include <vector>

class Sprite;

// Icons that burst out of a place and fly into a counter. All points are counted from the middle of their layer.
//     RewardFlight::Launch(layer, {UiIcons::Get(UiIcon::Drop), 5, 58}, banner.DamlaPoint(), *pill.IconTarget,
//                          [pill = Ref(pill)] { if (pill) pill->AddHeld(6); });
class RewardFlight final : public Component {
public:
    struct Flock {
        Sprite* Art = nullptr;
        int Count = 0;
        float Size = 50; // of each, layout units
    };

    // Arrived is called for each that lands, done once, a frame after the last. Neither when the layer goes before.
    static RewardFlight& Launch(RectTransform& layer, const Flock& flock, Vec2 from, RectTransform& target,
                                std::function<void()> arrived, std::function<void()> done = {});
    // Takes every flight off the layer, and a banner too; nobody hears of it.
    static void ClearAll(RectTransform& layer);

    void Update() override;

private:
    struct Piece {
        Ref<RectTransform> Rt;
        Vec2 Start{0.0f}, Burst{0.0f};
        float Delay = 0, Time = 0, Duration = 0; // seconds
        float Spin = 0;
        bool Landed = false;
    };
    void Move(Piece& piece, Vec2 home) const;

    std::vector<Piece> pieces;
    Ref<RectTransform> layer, target;
    std::function<void()> arrived, done;
};
