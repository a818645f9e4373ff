#pragma once

#include "game/hud/HudPieces.h"

#include <array>

class CanvasGroup;

// Short messages about events in the match, the newest on top. Each line disappears after a while, and moves down when
// newer ones arrive.
class HudFeed {
public:
    static constexpr int Lines = 4;

    explicit HudFeed(RectTransform& root);
    void Add(std::string_view text);
    void Clear();
    void Tick(float dt);

private:
    struct Line {
        RectTransform* Root = nullptr;
        CanvasGroup* Fade = nullptr;
        Label* Text = nullptr;
        float Left = 0;    // seconds until the line disappears; 0: the line is unused
        bool Waits = true; // true while the line is invisible, until older ones have moved down
    };
    bool HasRoom(int number) const;

    std::array<Line, Lines> lines; // lines of text, the top one first
};
