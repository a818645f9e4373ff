#pragma once

#include "engine/base/Clock.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerProfile.h"
#include "tests/game/support/UiStage.h"
#include "tests/support/TemporaryFolder.h"

// A stage with a player who has just begun, on a quiet Wednesday noon in the first season.
class ScreenPlayer : public UiStage {
public:
    explicit ScreenPlayer(Int2 pixels = {1600, 900}, std::string_view language = "en") : UiStage(pixels, language) {
        constexpr std::int64_t Noon = (std::int64_t{20740} * 24 + 12) * 3600 * 1000; // milliseconds
        Clock::FreezeUtc(Noon);
        GuestAccount::Create("Wobbles");
    }

private:
    TemporaryFolder folder;
};
