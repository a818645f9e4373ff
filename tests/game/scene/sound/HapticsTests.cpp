/*
 * Replaces the vibration motor with one that writes down what it is asked to do, and checks when
 * and how Haptics uses it. A request first goes to the motor as a named effect. If the motor
 * declines, a pulse with a length and a strength follows. The tests also cover the player's
 * setting, desktops and a motor that throws.
 */
#include "game/scene/sound/Haptics.h"

#include "engine/app/Device.h"
#include "engine/app/Vibration.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/player/GameSettings.h"
#include "tests/game/GameFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
using Haptics::Kind;

struct HapticsTest : testing::Test {
    struct Motor final : Vibration {
        explicit Motor(HapticsTest& feels) : hand(feels) {}
        // Returning false tells Haptics that there is no such effect, so that it falls back to
        // Pulse. A broken motor throws before it writes anything down.
        bool Play(Effect effect) override {
            if (hand.IsBroken) throw std::runtime_error("worn out");
            if (hand.HasEffects) hand.Felt += fmt::format("effect {} ", static_cast<int>(effect));
            return hand.HasEffects;
        }
        void Pulse(int milliseconds, int strength) override {
            hand.Felt += fmt::format("{}/{} ", milliseconds, strength);
        }
        HapticsTest& hand;
    };

    GameFolder Folder;
    bool HasEffects = false, IsBroken = false;
    std::string Felt;

    HapticsTest() {
        Device::SetFacts({.IsMobile = true});
        Haptics::Use(std::make_unique<Motor>(*this));
    }
    // Returns only what this one call caused, as earlier notes are cleared. The clock moves before
    // the request, so after is the pause since the previous call.
    std::string Play(Kind kind, float after) {
        Felt.clear();
        Clock::Advance(after);
        Haptics::Play(kind);
        return Felt;
    }
};

TEST_F(HapticsTest, OnlyStrongerPulsesFollowWithoutAPause) {
    struct Case {
        float After;
        Kind Plays;
        const char* Felt;
    };
    // The rows build on each other and must stay in order. Light is stronger than the Selection
    // before it and plays after 0.06 seconds. Heavy follows at once, but then Medium is still
    // refused 0.1 seconds later, being weaker. Failure, as strong as Heavy, plays after 0.13
    // seconds.
    for (const auto& [after, kind, felt] : {
             Case{1, Kind::Selection, "12/60 "},
             Case{0.03f, Kind::Selection, ""},
             Case{0.03f, Kind::Light, "18/110 "},
             Case{0.02f, Kind::Heavy, "45/255 "},
             Case{0.02f, Kind::Selection, ""},
             Case{0.08f, Kind::Medium, ""},
             Case{0.03f, Kind::Failure, "70/255 "},
         })
        EXPECT_EQ(Play(kind, after), felt) << static_cast<int>(kind) << " after " << after;
    // A second has passed, so only the setting can be the reason for silence.
    GameSettings::SetHaptics(false);
    EXPECT_EQ(Play(Kind::Heavy, 1), "");
}

TEST_F(HapticsTest, AreOffOnDesktops) { // even if a gamepad could vibrate
    Device::SetFacts({.IsMobile = false});
    EXPECT_EQ(Play(Kind::Heavy, 1), "");
}

TEST_F(HapticsTest, UseTheDevicesOwnEffectsIfItHasAny) {
    HasEffects = true;
    EXPECT_EQ(Play(Kind::Selection, 1), "effect 2 ");
    EXPECT_EQ(Play(Kind::Success, 1), "effect 1 ");
    // Failure uses its own long pulse even on a motor with effects.
    EXPECT_EQ(Play(Kind::Failure, 1), "70/255 ");
}

TEST_F(HapticsTest, ReportABrokenMotorOnce) {
    Log::Recorder log;
    IsBroken = true;
    Play(Kind::Heavy, 1);
    Play(Kind::Heavy, 1);
    // Both calls fail, but only the first is logged.
    EXPECT_EQ(log.Count("Titreşim çalmadı: worn out"), 1);
    IsBroken = false;
    // A failure does not switch vibrations off for good: once the motor works, it is used again.
    EXPECT_EQ(Play(Kind::Heavy, 1), "45/255 ");
}
} // namespace
