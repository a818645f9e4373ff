#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Task.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerProfile.h"
#include "tests/game/support/UiStage.h"
#include "tests/support/TemporaryFolder.h"

#include <functional>
#include <stdexcept>

// A test screen with a new player, at noon on an ordinary Wednesday in the first season.
class ScreenPlayer : public UiStage {
public:
    explicit ScreenPlayer(Int2 pixels = {1600, 900}, std::string_view language = "en") : UiStage(pixels, language) {
        constexpr std::int64_t Noon = (std::int64_t{20740} * 24 + 12) * 3600 * 1000; // milliseconds
        Clock::FreezeUtc(Noon);
        GuestAccount::Create("Wobbles");
    }

    // Runs frames until the condition holds. Returns false when that takes too many seconds.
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
