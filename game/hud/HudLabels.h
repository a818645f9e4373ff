#pragma once

#include "game/hud/HudPieces.h"
#include "game/hud/HudView.h"

#include <vector>

// Texts over points of the arena. They are taken from a pool: new ones push out the oldest that rise.
class HudLabels final : public WorldLabels {
public:
    static constexpr int PoolSize = 24; // it grows only when so many tags stay

    explicit HudLabels(RectTransform& root);
    void Pop(Vec3 point, std::string_view text, Color color, float size) override;
    // Called for every frame in which it shall stand there.
    void Tag(int id, Vec3 point, std::string_view text, Color color, float size) override;
    void Clear() override;

    void Tick(float dt); // while the match goes on
    void Follow();       // after the camera has moved

private:
    struct Text {
        Label* Shown = nullptr;
        Vec3 Point{0.0f};
        float Age = 0, Size = 1;
        int Tag = 0;      // 0: it rises and fades
        int LastTold = 0; // frame of the last call
        bool Active = false;
        Color Tone{0, 0, 0, 0}; // for which it has its look
    };
    Text& Take();
    void Dress(Text& text, std::string_view words, Color color);
    void Place(Text& text);

    RectTransform* layer;
    std::vector<Text> texts;
    int frame = 0; // of the match
};
