#pragma once

#include "engine/ui/RectTransform.h"
#include "game/director/launch/BootMoment.h"
#include "game/ui/effects/UiAnim.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class CanvasGroup;

// The game's title and tagline, whose letters pop in one by one.
class BootLogo {
public:
    std::function<void(Vec2 place)> Completed; // called once, when all letters have landed

    void Build(RectTransform& content);
    // Writes the tagline in the current language. Its letters start to pop in at `start`, in seconds.
    void WriteTagline(float start);
    void Punch(float speed) { punch.Velocity += speed; }
    void Update(const BootMoment& moment);

private:
    struct Letter { // or a whole word in scripts that join their letters
        Ref<RectTransform> Front, Back;
        Vec2 Home{0.0f};
        float Start = 0;  // seconds
        float Height = 0; // how far it falls
        float Sink = 0;   // how far it sinks when squashed, in units
        float Spin = 0;   // degrees as it flies in
        int Number = 0;   // counted across title and tagline
        UiSpring Squash{1};
        bool Landed = false;
    };
    struct Line {
        float Size, Y, Wave, Height; // layout units; letters fall from Height above the line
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
