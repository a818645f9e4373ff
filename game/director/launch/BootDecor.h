#pragma once

#include "engine/ui/RectTransform.h"
#include "game/director/launch/BootMoment.h"

#include <memory>
#include <string_view>
#include <vector>

class CanvasGroup;
class Sprite;

// Light, drifting discs and stars behind everything, and what stands small in the corners of the launch screen.
class BootDecor {
public:
    BootDecor();
    ~BootDecor();
    void Build(RectTransform& root);
    // The version, and who plays here, when somebody does.
    void BuildCorners(RectTransform& safeArea, std::string_view playerName);
    void Update(const BootMoment& moment);

private:
    struct Floater { // one drifting disc
        Ref<RectTransform> Disc;
        float Speed = 0, Sway = 0, Phase = 0, Home = 0; // units a second upward, units, radians, units
    };
    struct Twinkle {
        Ref<RectTransform> Star;
        float Speed = 0, Phase = 0; // radians a second, radians
    };
    void AddDiscs(RectTransform& layer);
    void AddStars(RectTransform& layer);

    std::unique_ptr<Sprite> light;
    Ref<RectTransform> root, rays, glow;
    Ref<CanvasGroup> group, corners;
    std::vector<Floater> floaters;
    std::vector<Twinkle> twinkles;
};
