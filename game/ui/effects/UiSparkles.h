#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <vector>

class Image;

// A short burst of spinning sparks that removes itself.
class UiSparkles final : public Component {
public:
    static UiSparkles& Burst(RectTransform& parent, Vec2 place, int count, Color color, float radius);
    void Update() override;

private:
    struct Spark {
        Ref<Image> Shown;
        Vec2 From{0.0f}, To{0.0f};
        float Delay = 0, Life = 1, Time = 0; // delay, lifetime and elapsed time of a spark, in seconds
        float Spin = 0;                      // rotation of a spark, in degrees a second
    };
    static void Show(Spark& spark);
    std::vector<Spark> sparks;
};
