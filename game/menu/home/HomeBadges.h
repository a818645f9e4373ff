#pragma once

#include "engine/base/Ref.h"

#include <functional>
#include <vector>

class UiBadge;

// The badges on the buttons of the home screen. They are updated after events from the game, and every few seconds for
// changes that come with time.
class HomeBadges final : public Referable {
public:
    HomeBadges();

    enum class Shows { Count, Mark }; // what a badge shows; Mark: an exclamation mark instead of a number
    void Add(UiBadge& badge, std::function<int()> count, Shows shows = Shows::Count);
    void Add(std::function<void()> refresh); // adds a function to call at every update
    void Refresh();
    void Tick(float dt);

private:
    std::vector<std::function<void()>> all;
    float timer = 0; // seconds until the next update
};
