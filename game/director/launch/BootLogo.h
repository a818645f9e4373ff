#pragma once

#include "engine/ui/RectTransform.h"
#include "game/director/launch/BootMoment.h"
#include "game/ui/effects/UiAnim.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class CanvasGroup;

// The title and its tagline, whose letters pop in one by one.
class BootLogo {
public:
    std::function<void(Vec2 place)> Completed; // once, when every letter has landed

    void Build(RectTransform& content);
    // In the player's language of now; its letters come in from this time on.
    void WriteTagline(float start);
    void Punch(float speed) { punch.Velocity += speed; }
    void Update(const BootMoment& moment);

private:
    struct Letter { // or a word, where the letters of a script hold hands
        Ref<RectTransform> Front, Back;
        Vec2 Home{0.0f};
        float Start = 0;  // seconds
        float Height = 0; // that it falls
        float Sink = 0;   // units that it gives way when squashed
        float Spin = 0;   // degrees as it flies in
        int Number = 0;   // over both lines
        UiSpring Squash{1};
        bool Landed = false;
    };
    struct Line {
        float Size, Y, Wave, Height; // layout units; from how far above its letters come
        float Start, Step;           // seconds
        int FirstNumber;
        bool IsTitle;
    };
    std::vector<Letter> Write(const std::vector<std::string_view>& pieces, const Line& line, bool rightToLeft);
    Letter AddLetter(std::string_view piece, int place, const Line& line);
    void Drop(Letter& letter, const BootMoment& moment);

    Ref<RectTransform> logo, back, front;
    Ref<CanvasGroup> group;
    std::vector<Letter> title, tagline;
    UiSpring punch{1};
    bool isComplete = false;
};
