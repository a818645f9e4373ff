#pragma once

#include "game/hud/HudPieces.h"
#include "game/hud/HudView.h"

#include <vector>

// Texts over points of the arena: some rise and fade, others ("tags") stay. The labels come from a pool. When it is
// used up, a new text replaces the oldest rising one.
class HudLabels final : public WorldLabels {
public:
    static constexpr int PoolSize = 24; // number of texts; more are created only when all of them are tags

    explicit HudLabels(RectTransform& root);
    void Pop(Vec3 point, std::string_view text, Color color, float size) override;
    // Shows a text that stays over its point. Call this every frame: the text disappears when the calls stop.
    void Tag(int id, Vec3 point, std::string_view text, Color color, float size) override;
    void Clear() override;

    void Tick(float dt); // advances the animations; not called while the match is paused
    void Follow();       // moves the texts to their points on the screen; call after the camera has moved

private:
    struct Text {
        Label* Shown = nullptr;
        Vec3 Point{0.0f};
        float Age = 0, Size = 1;
        int Tag = 0;      // id given to Tag(); 0: a text that rises and fades
        int LastTold = 0; // frame of the last Tag() call
        bool Active = false;
        Color Tone{0, 0, 0, 0}; // colour in which the text is shown
    };
    Text& Take();
    void Dress(Text& text, std::string_view words, Color color);
    void Place(Text& text);

    RectTransform* layer;
    std::vector<Text> texts;
    int frame = 0; // number of Tick() calls so far
};
