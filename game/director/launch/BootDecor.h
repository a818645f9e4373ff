#pragma once

#include "engine/ui/RectTransform.h"
#include "game/director/launch/BootMoment.h"

#include <memory>
#include <string_view>
#include <vector>

class CanvasGroup;
class Sprite;

// The launch screen's decoration: light rays, drifting discs and stars in the background, and small texts in the
// corners.
class BootDecor {
public:
    BootDecor();
    ~BootDecor();
    void Build(RectTransform& root);
    // Shows the version, and the player's name unless it is empty.
    void BuildCorners(RectTransform& safeArea, std::string_view playerName);
    void Update(const BootMoment& moment);

private:
    struct Floater { // one drifting disc
        Ref<RectTransform> Disc;
        // Rises with Speed (units a second) and sways around x = Home (units). Phase in radians.
        float Speed = 0, Sway = 0, Phase = 0, Home = 0;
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
