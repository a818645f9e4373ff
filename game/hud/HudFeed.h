#pragma once

#include "game/hud/HudPieces.h"

#include <array>

class CanvasGroup;

// What happened to whom, the newest on top. Each line stays for a while and moves down when others come.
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
        float Left = 0;    // seconds; 0: free
        bool Waits = true; // invisible until the older lines have moved down
    };
    bool HasRoom(int number) const;

    std::array<Line, Lines> lines; // from the top
};
