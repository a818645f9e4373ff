/*
 * Opens tournament screens from one shared table of scenes and judges what they show. The picture
 * test photographs the scenes and limits their draw calls, while the audit repeats them for the
 * languages, several window sizes and a notch to look for layout faults. Both follow the same
 * path: a UiStage first, then an Exhibit on it, then the scene opens its screen, and the exhibit
 * runs it for the scene's time before anything is measured. A separate test compares the margins
 * of the overlay in wide and tall windows.
 */
#include "engine/app/Display.h"
#include "engine/base/Random.h"
#include "game/core/BotRoster.h"
#include "game/hud/tournament/PodiumScreen.h"
#include "game/hud/tournament/Tournament.h"
#include "game/hud/tournament/TournamentOverlay.h"
#include "game/menu/MainMenu.h"
#include "game/menu/TournamentPage.h"
#include "game/player/progress/MatchRewards.h"
#include "game/ui/UiRoot.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"
#include "tests/game/support/UiStage.h"

#include <cmath>
#include <cstdlib>
#include <fmt/format.h>

// All screens of a tournament. Pictures are saved for a check by eye when QUORBEL_PICTURES names a folder.
namespace {
// The stage is kept by reference and scenes hand out the address of Reward, so an exhibit must be
// declared after its stage and live until its screen has been judged.
struct Exhibit {
    explicit Exhibit(UiStage& stage) : Stage(stage) { Random::Seed(3); }

    // Draws a game before each result, then applies a finishing order made from the entries still
    // alive.
    void Rounds(int count, bool playerFalls = false) {
        for (int round = 0; round < count; ++round) {
            Book.DrawGame();
            Tournament::Order order = Book.AliveEntries();
            const int turn = playerFalls && round + 1 == count ? 1 : round == 0 ? 2 : 0;
            // The first entries move behind the others and the rest keep their order. With a turn
            // of 1, a, b, c becomes b, c, a, so the first remaining entry finishes last; 0 leaves
            // the order alone.
            std::rotate(order.begin(), order.begin() + turn, order.end());
            Book.ApplyRanked(std::move(order));
        }
    }
    // An open overlay is ticked by hand for the whole time and the stage then adds 0.9 s of
    // frames, 18 at this step. Without an overlay the stage alone covers the time, for example 84
    // frames for 4.2 s.
    void Run(float seconds) {
        constexpr float Step = 0.05f;
        for (float time = 0; Overlay && time < seconds; time += Step) Overlay->Tick(Step);
        // The quotient of two floats may fall just short of a whole number, so it is rounded
        // rather than cut off.
        Stage.Frame(RoundToInt((Overlay ? 0.9f : seconds) / Step), Step);
    }
    // The overlay goes through its waiting view first, so that scenes switch from there to the
    // standings or the roulette. Storing it in Overlay is what makes Run tick it.
    TournamentOverlay& Open() {
        Overlay = TournamentOverlay::Create(UiRoot::Host());
        Overlay->ShowWait(0.3f, 3.4f);
        return *Overlay;
    }

    UiStage& Stage;
    Tournament Book{BotRoster::DrawLineup(7)};
    Ref<TournamentOverlay> Overlay;
    MatchReward Reward{.Xp = 1260, .DoubleXp = true, .Damla = 1180, .Kristal = 3};
};

// Each row pairs the time a screen needs with a function that opens it. The lambdas capture
// nothing, since they have to convert to plain function pointers; their state comes in through the
// exhibit.
const struct Scene {
    const char* Name;
    float Seconds;
    void (*Open)(Exhibit& show);
} Scenes[] = {
    {"intro", 2, [](Exhibit& show) { show.Open().ShowStandings(show.Book, StandingsMode::Intro); }},
    {"standings", 2.6f,
     [](Exhibit& show) {
         show.Rounds(1);
         show.Open().ShowStandings(show.Book, StandingsMode::Round, nullptr, show.Book.DrawGame());
     }},
    {"out", 2.6f,
     [](Exhibit& show) {
         show.Rounds(2, true);
         show.Open().ShowStandings(show.Book, StandingsMode::PlayerOut, &show.Reward);
     }},
    {"final", 2.6f,
     [](Exhibit& show) {
         show.Rounds(3);
         show.Open().ShowStandings(show.Book, StandingsMode::Round);
     }},
    {"roulette", 3.6f,
     [](Exhibit& show) {
         show.Rounds(1);
         show.Open().ShowRoulette(show.Book, show.Book.DrawGame());
     }},
    {"podium_won", 4.2f,
     [](Exhibit& show) {
         // A preview is already finished, with the player first after three rounds, so no rounds
         // are played here.
         const Tournament won = Tournament::Preview(BotRoster::DrawLineup(7));
         PodiumScreen::Create(UiRoot::Host(), won, &show.Reward);
     }},
    {"podium_lost", 4.2f,
     [](Exhibit& show) {
         show.Rounds(3, true);
         PodiumScreen::Create(UiRoot::Host(), show.Book, nullptr);
     }},
    {"page", 1.5f,
     [](Exhibit&) {
         MainMenu& menu = MainMenu::Create(UiRoot::Host());
         menu.Show(true);
         menu.OpenPage<TournamentPage>();
     }},
};

struct TournamentPictures : ScreenPictures, testing::WithParamInterface<Int2> {
    // GetParam is static in GoogleTest, so it can be used here before the parameter base has been
    // constructed.
    TournamentPictures() : ScreenPictures(GetParam()) {}
};
} // namespace

TEST_P(TournamentPictures, TakeFewDrawCalls) {
    const char* language = std::getenv("QUORBEL_LANGUAGE");
    for (const Scene& scene : Scenes) {
        // A new stage for each scene keeps one screen out of the next picture. It is declared
        // before the exhibit and thus destroyed after it.
        UiStage stage(GetParam(), language ? language : "en");
        ShowSky();
        Exhibit show(stage);
        scene.Open(show);
        show.Run(scene.Seconds);
        const Picture picture = Photograph();
        Save(fmt::format("{}_{}x{}", scene.Name, picture.Width, picture.Height), picture);
        // The counters are read after the photograph, and the scene's name in the message tells
        // which row went over the limit.
        EXPECT_LE(renderer->Counters().DrawCalls, 90) << scene.Name;
    }
}

INSTANTIATE_TEST_SUITE_P(Sizes, TournamentPictures, testing::Values(Int2(1600, 900), Int2(1280, 590)),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });

TEST(TournamentOverlay, IsCentredInAnyWindow) {
    for (const Int2 size : {Int2(1600, 900), Int2(2560, 720), Int2(800, 1000)}) {
        UiStage stage(size);
        Exhibit show(stage);
        show.Rounds(1);
        SceneObject& overlay = show.Open().Object();
        show.Overlay->ShowStandings(show.Book, StandingsMode::Round, nullptr, show.Book.DrawGame());
        show.Run(2);
        const auto place = [&](const char* name) { return overlay.FindDeep(name)->Get<RectTransform>()->ScreenRect(); };
        const Rect card = place("Card"), next = place("Next");
        // The row reaches from the left edge of the card to the right edge of the next button. In
        // a window 1600 wide, a card at 100 asks for a button that ends at 1500, give or take 2
        // pixels.
        const float left = card.X, right = static_cast<float>(size.x) - next.X - next.Width;
        EXPECT_GT(left, 0) << size.x;
        EXPECT_NEAR(left, right, 2) << size.x;
        const Rect track = place("Track");
        EXPECT_LE(track.X + track.Width, next.X) << size.x << ": the rounds end before it";
    }
}

// Texts must fit in every language, with a notch and without.
struct TournamentAudit : testing::TestWithParam<const char*> {};

TEST_P(TournamentAudit, FindsNoLayoutFaults) {
    for (const Int2 size : {Int2(1600, 900), Int2(1280, 590), Int2(2048, 1536)})
        for (const float notch : {0.0f, 0.055f}) { // width of the notch, as a share of the screen
            UiStage stage(size, GetParam());
            // A share of 0.055 cuts 88 pixels from a width of 1600. The rectangle below loses them
            // on the left and on the right, and 20 pixels at one end of its height.
            const Vec2 corner{std::round(notch * static_cast<float>(size.x)), notch > 0 ? 20 : 0};
            Display::SetSize(size.x, size.y,
                             Rect::FromCorners(corner, {static_cast<float>(size.x) - corner.x, size.y}));
            for (const Scene& scene : Scenes) {
                Exhibit show(stage);
                scene.Open(show);
                show.Run(scene.Seconds);
                const auto report =
                    ExpectNoFindings(fmt::format("{} at {}x{}{}", scene.Name, size.x, size.y, notch > 0 ? " cut" : ""));
                // An empty screen would have no faults either, so a minimum of graphics proves
                // that the scene did open.
                EXPECT_GT(report.Graphics, 10) << scene.Name;
                while (UiRoot::Host().ChildCount() > 0) UiRoot::Host().Child(0).Destroy();
                // The scenes share this stage, so the old screen is removed and a frame passes
                // before the next one opens.
                stage.Frame();
            }
        }
}

INSTANTIATE_TEST_SUITE_P(Languages, TournamentAudit, testing::ValuesIn(Languages), NameOfLanguage);
