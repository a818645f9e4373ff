/*
 * Shows the HUD in its fullest states, with long names, large numbers and many messages, and
 * checks them in two ways. A table of scenes fills a fresh HudStage, which then runs until the
 * animations rest. HudAudit searches the layout for faults across languages and screens, while
 * HudPictures draws the canvases and can save the pictures. Both use the same scenes, so a new
 * entry in the table is audited and drawn.
 */
#include "engine/app/Display.h"
#include "engine/render/ImageFile.h"
#include "engine/ui/Canvas.h"
#include "game/core/NorbleBody.h"
#include "game/hud/PausePopup.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/player/progress/MatchRewards.h"
#include "game/ui/Ui.h"
#include "game/ui/UiPopup.h"
#include "game/ui/text/Loc.h"
#include "tests/game/hud/HudStage.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/support/Screen.h"

#include <cstdlib>
#include <fmt/format.h>

namespace {
// The longest player name, and one that contains markup.
const std::string Longest = "=WWWWWWWWWWWWWWWWWW", Outside = "=<size=300>";

// A game in which everybody has many points.
struct BusyGame final : Minigame {
    // Set by ShowPlay before the scoreboard is configured, as the scoring decides what the
    // scoreboard shows.
    MinigameScoring Rules = MinigameScoring::Score;

    std::string TitleKey() const override { return "mode.hotpotato"; }
    float RoundDuration() const override { return 60; }
    MinigameScoring Scoring() const override { return Rules; }
    int TeamCount() const override { return 2; }
    std::string TeamNameKey(int team) const override { return team == 0 ? "soccer.blue" : "soccer.red"; }
    int TeamScore(int) const override { return 28; }
    // The HUD reads scores and names alone, so building, resetting and ticking can stay empty.
    void Build() override {}
    Vec2 GetSpawnPoint(int, int) const override { return Vec2(0.0f); }
    void ResetLevel() override {}
    void Tick(float, const NorbleList&) override {}
    // Formatted by the rules of the current language, so the width of the number can differ
    // between languages.
    std::string ScoreText(const NorbleBody&) const override { return Loc::Culture().Show(12800, "N0"); }
};

// Show is a plain function pointer. Lambdas without captures convert to it, which lets the table
// be constexpr; a scene that captures something would not compile.
struct Scene {
    const char* Name;
    void (*Show)(HudStage& stage);
};

// Fills the result card with large rewards. Winner and loser get different texts, and offer
// decides about the button for doubling.
void ShowCard(HudStage& stage, bool won, bool offer) {
    stage.Hud.SetAbility(&NorbleClasses::OrDefault("lava"));
    stage.Hud.HideTitle(0);
    MatchReward reward;
    reward.Xp = 1240;
    reward.Damla = 12450;
    reward.SeasonPoints = 120;
    reward.DoubleXp = true;
    // The texts are passed as functions that can be called again later, so they hold won by value
    // and not by reference.
    stage.Hud.ShowResults(
        [won] { return won ? Loc::Get("results.crown_yours") : Loc::Format("results.winner", {Longest.substr(1)}); },
        [won] {
            return won ? Loc::Format("results.champion", {LocKey{"mode.hotpotato"}})
                       : Loc::Format("results.placement", {Loc::Ordinal(8), 8});
        },
        won);
    stage.Hud.ShowRewards(&reward);
    stage.Hud.OfferDouble(offer);
}

// Fills the HUD for a round with eight players. The scoring rules choose the kind of scoreboard.
void ShowPlay(HudStage& stage, MinigameScoring rules) {
    BusyGame& game = SceneObject::Create("Game").Add<BusyGame>();
    game.Rules = rules;
    NorbleList bodies;
    for (int number = 0; number < 8; ++number) {
        NorbleBody& body = SceneObject::Create("Norble").Add<NorbleBody>();
        // The first name is the longest and the second contains markup, which must appear as plain
        // text. The others are keys of translated bot names.
        body.SetupHeadless(number == 0 ? Longest : number == 1 ? Outside : number == 2 ? "bot.pembis" : "bot.damla");
        bodies.push_back(&body);
    }
    HudView& hud = stage.Hud;
    hud.Scores().Configure(game, bodies, bodies[5]);
    hud.Scores().Refresh(game, bodies, {});
    hud.SetTimer(7, true);
    hud.SetRemaining(8, 8);
    hud.SetTournamentRound(2, 3, false);
    hud.SetNetwork(true, true);
    hud.SetAbility(&NorbleClasses::OrDefault("galaxy"));
    hud.SetHintKey("hint.desktop");
    // Names go through Loc::Get here, which takes both bot keys and names starting with "=". Where
    // a name is used directly, substr(1) cuts that sign off.
    for (const std::string& name : {Longest, std::string("bot.pembis"), Outside})
        hud.AddFeed(Loc::Format("feed.fell", {Loc::Get(name)}));
    hud.AddFeed(Loc::Format("hotpotato.passed", {Longest.substr(1), Loc::Get("name.you")}));
}

// The name of a scene appears in the fault reports and in the names of saved pictures, so it
// should be unique and fit in a file name.
constexpr Scene Scenes[] = {
    {"countdown",
     [](HudStage& stage) {
         ShowPlay(stage, MinigameScoring::LastStanding);
         stage.Hud.SetTitleKey("mode.hotpotato");
         stage.Hud.ShowObjective("race.objective", UiIcon::Trophy);
         stage.Hud.SetObjectiveNote([] { return Loc::Get("race.dnf"); });
         stage.Hud.ShowMessageKey("round.overtime", 9, HudView::WarningColor);
     }},
    {"play",
     [](HudStage& stage) {
         ShowPlay(stage, MinigameScoring::Score);
         stage.Hud.HideTitle(0);
     }},
    {"teams",
     [](HudStage& stage) {
         ShowPlay(stage, MinigameScoring::Team);
         stage.Hud.HideTitle(0);
     }},
    {"out",
     [](HudStage& stage) {
         ShowPlay(stage, MinigameScoring::Race);
         stage.Hud.HideTitle(0);
         stage.Hud.ShowEliminated();
     }},
    {"won", [](HudStage& stage) { ShowCard(stage, true, true); }},
    {"lost", [](HudStage& stage) { ShowCard(stage, false, false); }},
    {"room",
     [](HudStage& stage) {
         // Set before the card is shown, so that the card is built for a room from the start.
         stage.Hud.SetRoomResults(true);
         ShowCard(stage, false, true);
     }},
    {"doubled",
     [](HudStage& stage) {
         ShowCard(stage, true, true);
         // Exactly twice the rewards of ShowCard: 1240 becomes 2480, 12450 becomes 24900 and 120
         // becomes 240.
         stage.Hud.CelebrateDouble({.Xp = 2480, .Damla = 24900, .SeasonPoints = 240});
     }},
    {"pause", [](HudStage&) { PausePopup::Open({}, true); }},
    {"leave", [](HudStage& stage) { stage.Tap(*PausePopup::Open({}, true).Object().FindDeep("Home")); }},
};
// Seconds to wait after showing a scene. Measured or drawn earlier, cards could still be moving or
// growing.
constexpr float Settled = 1.2f;

struct Screen {
    Int2 Size;
    Vec4 Cut{0.0f}; // screen area lost to notches, in pixels: left, bottom, right, top
    void Apply() const {
        // The cut at the right and top is taken off the size: 1600x900 with 88, 34, 88 and 0
        // leaves the area from (88, 34) to (1512, 900).
        Display::SetSize(Size.x, Size.y, Rect::FromCorners({Cut.x, Cut.y}, Vec2(Size) - Vec2(Cut.z, Cut.w)));
    }
};
// Three shapes without a cut, from wide to nearly square, and two of them again with notches at
// both sides and the bottom.
const Screen Screens[] = {
    {{1600, 900}}, {{1280, 590}}, {{2048, 1536}}, {{1600, 900}, {88, 34, 88, 0}}, {{1280, 590}, {64, 20, 64, 0}}};

// Texts must fit in every language, and nothing may touch the rim of a card.
struct HudAudit : testing::TestWithParam<const char*> {};

TEST_P(HudAudit, FindsNoLayoutFaults) {
    for (const Screen& screen : Screens) {
        for (const Scene& scene : Scenes) {
            // A new stage for each scene, so nothing shown by the last one can hide or cause a
            // fault.
            HudStage stage(screen.Size, GetParam());
            // Comes after the stage, which is given the size but not the cut.
            screen.Apply();
            stage.Run(0.1f);
            scene.Show(stage);
            stage.Run(Settled);
            // The function picks findings to ignore. Both conditions must hold, so a cut text
            // outside the rows still counts, as does another fault inside them.
            const auto report = ExpectNoFindings(
                fmt::format("{} at {}x{}", scene.Name, screen.Size.x, screen.Size.y), [](const auto& finding) {
                    // The scoreboard may cut long names.
                    return finding.Path.find("/Row") != std::string::npos && finding.Detail.starts_with("truncated");
                });
            // An audit that found no card to look at would otherwise pass as faultless.
            EXPECT_GT(report.Cards, 0);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Languages, HudAudit, testing::ValuesIn(Languages), NameOfLanguage);

struct HudPictures : ScreenTest, testing::WithParamInterface<Int2> {
    HudPictures() : ScreenTest(GetParam().x, GetParam().y) {}
};

// Pictures are saved for a check by eye when QUORBEL_PICTURES names a folder.
TEST_P(HudPictures, AreDrawn) {
    for (const char* language : {"en", "de", "ar", "ja"}) {
        for (const Scene& scene : Scenes) {
            HudStage stage(GetParam(), language);
            // A plain sea colour below the HUD, so that see-through parts are drawn over something
            // like the game.
            Ui::Stretch(
                Ui::CreatePlain("Sea", UiRoot::CreateCanvas("Below", nullptr, 0).Rect(), {0.25f, 0.72f, 0.82f}, {})
                    .Rect());
            stage.Run(0.1f);
            scene.Show(stage);
            stage.Run(Settled);
            // The first rebuild asks for the glyphs the texts need, Finish completes them, and the
            // second rebuild puts them into the meshes. Drawing after the first could leave
            // letters out.
            Canvas::RebuildAll();
            Glyphs::Finish();
            Canvas::RebuildAll();
            std::vector<const CanvasMesh*> meshes;
            for (const Canvas* canvas : Canvas::All()) meshes.push_back(&canvas->Mesh());
            const Picture picture = Draw(meshes);
            // The sea's red is 0.25, about 64 of 255, so these bright pixels must come from the
            // HUD itself.
            EXPECT_GT(Find(picture, [](Color32 pixel) { return pixel.R > 200; }).Pixels, 1000) << scene.Name;
            const char* folder = std::getenv("QUORBEL_PICTURES");
            if (!folder) continue;
            const std::string path =
                fmt::format("{}/hud_{}_{}x{}_{}.png", folder, scene.Name, picture.Width, picture.Height, language);
            ImageFile::Save(path, picture).Detach();
            // Saving goes on in the background after Detach, so this waits until the file is
            // written before the next scene begins.
            ImageFile::FinishSaving();
        }
    }
}

// The sizes also name the tests, as in 1600x900.
INSTANTIATE_TEST_SUITE_P(Sizes, HudPictures, testing::Values(Int2(1600, 900), Int2(1280, 590)),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });
} // namespace
