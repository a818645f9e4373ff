#pragma once

#include "engine/base/Ref.h"

#include <functional>
#include <vector>

class UiBadge;

// What waits behind the buttons of the home screen: looked up when something says that it changed, and every few
// seconds, for what comes with the clock.
class HomeBadges final : public Referable {
public:
    HomeBadges();

    enum class Shows { Count, Mark }; // a mark says only that there is something
    void Add(UiBadge& badge, std::function<int()> count, Shows shows = Shows::Count);
    void Add(std::function<void()> refresh); // anything else that follows them
    void Refresh();
    void Tick(float dt);

private:
    std::vector<std::function<void()>> all;
    float timer = 0; // seconds to the next look
};
