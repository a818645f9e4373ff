#pragma once

#include "game/hud/HudPieces.h"
#include "game/hud/HudView.h"

#include <vector>

// Texts over points of the arena: some rise and fade, others ("tags") stay. The labels come from a pool. When it is
// used up, a new text replaces the oldest rising one.
class HudLabels final : public WorldLabels {
public:
    static constexpr int PoolSize = 24; // exceeded only when all labels are tags

    explicit HudLabels(RectTransform& root);
    void Pop(Vec3 point, std::string_view text, Color color, float size) override;
    // Call this every frame. The tag disappears when the calls stop.
    void Tag(int id, Vec3 point, std::string_view text, Color color, float size) override;
    void Clear() override;

    void Tick(float dt); // not called while the match is paused
    void Follow();       // call after the camera has moved

private:
    struct Text {
        Label* Shown = nullptr;
        Vec3 Point{0.0f};
        float Age = 0, Size = 1;
        int Tag = 0;      // id of the tag; 0: a rising text
        int LastTold = 0; // frame of the last Tag() call
        bool Active = false;
        Color Tone{0, 0, 0, 0}; // colour of the current text style
    };
    Text& Take();
    void Dress(Text& text, std::string_view words, Color color);
    void Place(Text& text);

    RectTransform* layer;
    std::vector<Text> texts;
    int frame = 0; // number of Tick() calls so far
};
