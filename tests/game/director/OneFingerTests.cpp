#include "engine/app/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/scene/Scene.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Plane.h"
#include "game/player/ModeCatalog.h"
#include "game/player/progress/PlayerStats.h"
#include "tests/game/support/RunningGame.h"
#include "tests/support/BlindWindow.h"

#include <gtest/gtest.h>

namespace {
constexpr Vec2 Thumb{400, 250}; // where the thumb goes down, in pixels
constexpr float FullPush = 110; // pixels that the thumb moves for full speed
constexpr float SafeRadius = 1; // world units around the middle of the island

// A player with one thumb, who runs back to the middle and flicks toward rivals that come near. After the results, the
// player starts again. All input goes through the window, as on a phone.
class Thumbs final : public BlindWindow {
public:
    int Rounds = 0;
    int Steered = 0, Obeyed = 0; // frames in which the thumb steered, and in which the body followed it

    bool PollEvents() override {
        const RoundManager* round = GameBootstrap::Instance()->Round();
        const bool begins = round->Phase() == RoundPhase::Countdown && last != RoundPhase::Countdown;
        Rounds += begins;
        last = round->Phase();
        if (last == RoundPhase::Playing)
            Play(*GameBootstrap::Instance()->Player());
        else if (last == RoundPhase::Results && round->PhaseTime() > 1)
            Tap(Scene::Find("Quorbel/HUD/SafeArea/Results/Card/RestartButton")
                    ->Get<RectTransform>()
                    ->ScreenRect()
                    .Center());
        else
            Touch(Thumb, false);
        return Rounds < 2;
    }

private:
    void Touch(Vec2 place, bool held) {
        Input::FeedTouch(0, place, held);
        down = held;
    }
    void Tap(Vec2 place) { Touch(place, !down); }

    void Play(const NorbleBody& body) {
        if (!body.CanAct()) return Touch(Thumb, false);
        if (steering && body.StunTimer <= 0 && !body.IsDashing()) {
            ++Steered;
            Obeyed += glm::dot(body.MoveInput, way) > 0.9f;
        }
        const NorbleBody* rival = body.DashReady() && glm::length(body.Position) < 3 ? Near(body) : nullptr;
        const bool steered = std::exchange(steering, false);
        if (rival)
            Flick(glm::normalize(rival->Position - body.Position), steered);
        else if (glm::length(body.Position) > SafeRadius)
            Steer(-glm::normalize(body.Position));
        else
            Touch(Thumb, false);
    }
    static const NorbleBody* Near(const NorbleBody& body) {
        for (const NorbleBody* other : GameBootstrap::Instance()->Matches().Current()->Norbles)
            if (other != &body && other->Collides() && Plane::Distance(other->Position, body.Position) < 2.5f)
                return other;
        return nullptr;
    }
    void Steer(Vec2 toward) {
        steering = down;
        way = toward;
        Touch(down ? Thumb + toward * FullPush : Thumb, true);
    }
    // The finger goes down in one frame, and moves and lifts in the next.
    void Flick(Vec2 toward, bool steered) {
        const bool fresh = down && !steered;
        Touch(fresh ? Thumb + toward * FullPush : Thumb, !down);
    }

    RoundPhase last = RoundPhase::Results;
    Vec2 way{0.0f};
    bool down = false, steering = false;
};

TEST(OneFinger, PlaysAMatchAndTheNextOne) {
    const RunningGame game;
    Random::Seed(5); // none of these rivals makes pools of ink, which prevent dashes
    game.Director().Matches().StartGameMode(ModeCatalog::Modes().front());
    Thumbs thumbs;
    Clock::SetCaptureRate(60);
    EXPECT_EQ(Application::Run(&thumbs), 0);
    EXPECT_EQ(thumbs.Rounds, 2);
    EXPECT_GT(thumbs.Steered, 60);
    EXPECT_GT(thumbs.Obeyed, thumbs.Steered * 9 / 10);
    EXPECT_GT(PlayerStats::Get(Stat::Dashes), 2);
    EXPECT_EQ(PlayerStats::Get(Stat::Matches), 1);
}
} // namespace
