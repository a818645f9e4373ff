#pragma once

#include "game/ui/Ui.h"

#include <array>
#include <functional>
#include <string>

class LocalizedText;
class UiProgressBar;
struct ModeDef;

// What the screens between the rounds are made of.
namespace TournamentPieces {
// A pill with an icon and a few words, all of which may change.
class Chip {
public:
    Chip(std::string name, RectTransform& parent, float fontSize, const UiPlace& place);
    RectTransform& Root() const { return *root; }
    void Show(UiIcon icon, const UiArt::PillStyle& style, std::function<std::string()> text);

private:
    RectTransform* root;
    Image *art, *icon;
    Label* text;
};

// A number on a small jelly.
class Badge {
public:
    Badge(std::string name, RectTransform& parent, float fontSize, const UiPlace& place);
    RectTransform& Root() const { return *root; }
    void Show(int number, std::string_view color); // of the kit

private:
    RectTransform* root;
    Label* text;
    int shown = -1;
    std::string shownColor;
};

// How long a screen waits for the player: seconds, and a bar that fills.
class WaitClock {
public:
    WaitClock(Badge seconds, UiProgressBar& bar) : seconds(std::move(seconds)), bar(&bar) {}
    void Show(float progress, float remaining);
    void Tick(float dt);

private:
    Badge seconds;
    UiProgressBar* bar;
    int shown = -1;
};

// A game's photo in a window, or its drawing where there is none.
class ModePicture {
public:
    ModePicture(RectTransform& window, float aspect); // width over height
    void Show(const ModeDef& mode);

private:
    Image *shot, *art;
    float aspect;
};

// Stars that fly apart and fall.
class StarBursts {
public:
    explicit StarBursts(RectTransform& parent);
    void Fire(Vec2 at, Color color, int count);
    void Tick(float dt);

private:
    struct Star {
        Image* Picture = nullptr;
        Vec2 Speed{0.0f};         // layout units a second
        float Life = 0, Spin = 0; // seconds left, degrees a second
    };
    std::array<Star, 14> stars;
};

// How far something has popped up that begins to appear after so many seconds.
float Entrance(float time, float delay, float seconds, float overshoot = 1.6f);
} // namespace TournamentPieces
