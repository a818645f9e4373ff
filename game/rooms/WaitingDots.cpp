/*
 * Offers two ways to show waiting: Add builds three dots under a spinning parent, and Text works
 * out its dots from the clock alone, so it keeps no state between calls.
 */
#include "game/rooms/WaitingDots.h"

#include "engine/base/Clock.h"
#include "game/menu/UiTickers.h"
#include "game/ui/Ui.h"

#include <cmath>
#include <fmt/format.h>

RectTransform& WaitingDots::Add(RectTransform& parent, Vec2 place, float radius) {
    constexpr float Apart = 2.1f, Speed = -200; // angle between dots in radians; rotation in degrees per second
    RectTransform& spinner = Ui::CreateRect("Spinner", parent, {.Position = place});
    spinner.Object().Add<UiSpinner>().Speed = Speed;
    const float size = 0.65f * radius;
    for (int dot = 0; dot < 3; ++dot) {
        // Angles of 0, 2.1 and 4.2 radians lie about 120 degrees apart, which spreads the dots
        // almost evenly.
        const float angle = Apart * static_cast<float>(dot);
        Ui::CreateImage(fmt::format("Dot{}", dot), spinner, UiArt::SolidPill(Vec2(size), size / 2),
                        Color::White.WithAlpha(0.3f + 0.22f * static_cast<float>(dot)),
                        {.Position = radius * Vec2(std::cos(angle), std::sin(angle)), .Size = Vec2(size)});
    }
    return spinner;
}

std::string WaitingDots::Text() {
    constexpr double StepsPerSecond = 2.5;
    // Each count lasts 0.4 seconds: at 1.0 s, 2.5 is cut to 2 and three dots show.
    const int shown = static_cast<int>(Clock::UnscaledTime() * StepsPerSecond) % 3 + 1;
    std::string text;
    for (int dot = 1; dot <= 3; ++dot) text += dot <= shown ? "." : "<alpha=#00>.<alpha=#FF>";
    return text;
}
