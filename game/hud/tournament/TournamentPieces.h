#pragma once

#include "game/ui/Ui.h"

#include <array>
#include <functional>
#include <string>

class LocalizedText;
class UiProgressBar;
struct ModeDef;

// Widgets shared by the screens between the rounds of a tournament.
namespace TournamentPieces {
// A pill with an icon and a short text. Icon, text and style can change.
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

// A number on a small jelly badge.
class Badge {
public:
    Badge(std::string name, RectTransform& parent, float fontSize, const UiPlace& place);
    RectTransform& Root() const { return *root; }
    void Show(int number, std::string_view color); // color: a colour name of UiKit

private:
    RectTransform* root;
    Label* text;
    int shown = -1;
    std::string shownColor;
};

// The countdown to the next screen: the seconds left, and a bar that fills.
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

// A game's photo in a window, or its illustration if there is no photo.
class ModePicture {
public:
    ModePicture(RectTransform& window, float aspect); // width over height
    void Show(const ModeDef& mode);

private:
    Image *shot, *art;
    float aspect;
};

// Bursts of stars that fly apart and fall.
class StarBursts {
public:
    explicit StarBursts(RectTransform& parent);
    void Fire(Vec2 at, Color color, int count);
    void Tick(float dt);

private:
    struct Star {
        Image* Picture = nullptr;
        Vec2 Speed{0.0f};         // layout units per second
        float Life = 0, Spin = 0; // seconds left, degrees per second
    };
    std::array<Star, 14> stars;
};

// Scale of a widget that pops up: 0 until `delay`, then it grows to 1 within `seconds`, and goes a little past 1 on the
// way.
float Entrance(float time, float delay, float seconds, float overshoot = 1.6f);
} // namespace TournamentPieces
