#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Task.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerProfile.h"
#include "tests/game/support/UiStage.h"
#include "tests/support/TemporaryFolder.h"

#include <functional>
#include <stdexcept>

// A stage with a player who has just begun, on a quiet Wednesday noon in the first season.
class ScreenPlayer : public UiStage {
public:
    explicit ScreenPlayer(Int2 pixels = {1600, 900}, std::string_view language = "en") : UiStage(pixels, language) {
        constexpr std::int64_t Noon = (std::int64_t{20740} * 24 + 12) * 3600 * 1000; // milliseconds
        Clock::FreezeUtc(Noon);
        GuestAccount::Create("Wobbles");
    }

    // False when it did not come true within so many seconds.
    bool Until(const std::function<bool()>& condition, float most = 20) {
        for (float passed = 0; !condition() && passed < most; passed += FrameTime) Frame();
        return condition();
    }
    template <class T> T Get(Task<T> task) {
        if (!Until([&] { return task.Done(); })) throw std::runtime_error("the task does not end");
        return task.Result();
    }

private:
    TemporaryFolder folder;
};
