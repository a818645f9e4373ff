// Times whole frames of a match, from the player's input to the finished picture, and the wait for the first one.
#include "bench/support/BenchFolder.h"
#include "bench/support/BenchScreen.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/director/TournamentFlow.h"
#include "game/hud/tournament/TournamentDirector.h"
#include "game/look/NorbleDecor.h"
#include "game/look/NorbleRenderer.h"
#include "game/menu/MainMenu.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/scene/RenderKit.h"

#include <string_view>

namespace {
// The order matters: Play takes every value from Standings on for a tournament screen when it
// decides whether to report of_low_sumo.
enum class Shown { Match, BareMatch, Menu, Standings, Podium }; // BareMatch has no HUD on top
// OfThePlayers leaves the outfits as the match created them. The other two make Dress overwrite
// them on every norble.
enum class Clothes { OfThePlayers, None, EverythingThereIs };

// The defaults describe a plain match of Sumo with its HUD, so a benchmark names only what
// differs. GAME and the tournament benchmarks fill the fields by position, so their order must
// stay.
struct Staging {
    const char* Mode = "sumo";
    Shown What = Shown::Match;
    Clothes Worn = Clothes::OfThePlayers;
};

// Time per frame of earlier benchmarks, summed over all cores, in milliseconds. Later ones are compared with it.
double bareSumo = 0, lowSumo = 0;

// Dresses every norble in a different hat, accessory and pattern plus the ornaments of the highest level, or undresses
// them all.
void Dress(const std::vector<NorbleBody*>& everybody, Clothes clothes) {
    if (clothes == Clothes::OfThePlayers) return;
    const bool isDressed = clothes == Clothes::EverythingThereIs;
    // The number wraps around at the end of the slot's list: with five hats, number 6 gives hat 6
    // % 5 = 1. When dressing, a slot therefore needs at least one item.
    const auto item = [&](CosmeticSlot slot, std::size_t number) {
        const auto all = CosmeticCatalog::OfSlot(slot);
        return isDressed ? all[number % all.size()]->Id : "";
    };
    for (std::size_t number = 0; number < everybody.size(); ++number) {
        NorbleRenderer& visual = *everybody[number]->Visual;
        // The three slots advance differently, so neighbours differ in more than one piece. Before
        // wrapping, norble 0 gets hat 0, accessory 0 and skin 1, and norble 3 gets hat 6,
        // accessory 3 and skin 4.
        visual.SetOutfit(CosmeticLook{.Hat = item(CosmeticSlot::Hat, 2 * number),
                                      .Accessory = item(CosmeticSlot::Accessory, number),
                                      .Skin = item(CosmeticSlot::Skin, number + 1)});
        NorbleDecor::Apply(visual, isDressed ? 5 : 1, visual.Style().AccentColor);
    }
}

// Boots the whole game, lets it run untimed to the situation in staging and then times the same
// frame function that brought it there. The start-up counters are taken on the way, so each
// benchmark also reports how long its own start took.
void Play(benchmark::State& state, const char* quality, BenchScreen::Drawn drawn, const Staging& staging = {}) {
    BenchScreen screen(state, drawn);
    if (!screen) return;
    const BenchFolder folder;
    // Has to come before AutoBoot, so that the game starts with this quality and mode and plays by
    // itself.
    CommandLine::Set({"quorbel", "-quality", quality, "-autoplay", "-frames", "-norbleshotmode", staging.Mode});
    // A fixed seed gives each benchmark the same sequence of random numbers, which keeps their
    // times comparable.
    Random::Seed(1);

    using Seen = BenchScreen::Shown;
    const Seen all = staging.What == Shown::BareMatch ? Seen::WithoutCanvases : Seen::Everything;
    // Holds the highest value of any frame, not the last one, because the number of calls changes
    // during a match.
    RenderCounters most;
    // The frame function captures this by reference, so switching it off lets later frames run
    // without drawing anything.
    bool isLookedAt = true;
    const auto frame = [&] {
        screen.Frame(isLookedAt ? all : Seen::Nothing);
        most.DrawCalls = std::max(most.DrawCalls, screen.Counters().DrawCalls);
        most.TextureChanges = std::max(most.TextureChanges, screen.Counters().TextureChanges);
    };
    // Both start-up counters are measured from here, so countdown includes first_picture.
    const double start = BenchScreen::CoreMilliseconds();
    GameBootstrap::AutoBoot();
    frame();
    state.counters["first_picture"] = BenchScreen::CoreMilliseconds() - start;
    GameBootstrap& director = *GameBootstrap::Instance();
    while (director.CurrentFlow() == GameBootstrap::Flow::Boot) frame();
    // The loop ends with the frame in which the flow leaves Boot. One more frame brings the state
    // after it into the countdown time.
    frame();
    state.counters["countdown"] = BenchScreen::CoreMilliseconds() - start;

    // Comes after the start-up counters, so that changing clothes doesn't count as part of the
    // start.
    Dress(director.World.Norbles, staging.Worn);
    if (staging.What == Shown::Menu) {
        director.Matches().EnterLobby();
        director.Arrive(GameBootstrap::Flow::Menu);
        MainMenu::Instance()->Show(true);
        // Opening the menu stays out of the measurement: sixty frames pass before the timing
        // begins.
        for (int count = 0; count < 60; ++count) frame();
    } else if (staging.What == Shown::Standings || staging.What == Shown::Podium) {
        const TournamentFlow& tournament = director.Matches().Tournament();
        const bool isPodium = staging.What == Shown::Podium;
        // The rounds before the wanted screen run without drawing, which shortens the wait. For
        // the podium the loop runs until Screen() returns something, for the standings until the
        // leading director reaches that state.
        isLookedAt = false;
        while (isPodium ? !tournament.Screen() : tournament.Lead()->State() != TournamentState::Standings) frame();
        isLookedAt = true;
        for (int count = 0; count < 170; ++count) frame();     // until everything has appeared
    } else if (const RoundManager* round = director.Round()) { // the playground has no rounds
        while (round->PlayTime() < 0.5f) frame();              // early enough that nobody is out yet
    }
    // Drops the maxima of the start and of the way here, so that calls and textures describe only
    // the timed frames.
    most = {};
    // Must come before the lines below, which read the core_ms of this measurement.
    screen.Time(frame);
    state.counters["calls"] = most.DrawCalls;
    state.counters["textures"] = most.TextureChanges;
    if (staging.What == Shown::BareMatch) bareSumo = state.counters["core_ms"];
    // Neither the mode nor the clothes are checked, so a further match in low quality would
    // replace this baseline.
    if (staging.What == Shown::Match && std::string_view(quality) == "low") lowSumo = state.counters["core_ms"];
    if (staging.What >= Shown::Standings && lowSumo > 0)
        state.counters["of_low_sumo"] = state.counters["core_ms"] / lowSumo;
    // The baseline is zero until BareSumo has run, and the counter is then left out. BareSumo
    // itself reports 1, as its time was stored just above.
    if (bareSumo > 0) state.counters["of_bare_sumo"] = state.counters["core_ms"] / bareSumo;
}

// For comparison: a bare loop that paints the picture as many times over as a match does, for the ground or sea, the
// objects on it and the canvases.
void Layers(benchmark::State& state, float scale, bool effects) {
    constexpr int Count = 3;
    BenchScreen screen(state);
    if (!screen) return;
    RenderQuality::Current().Samples = 1;
    RenderQuality::Current().SmoothsEdges = effects;
    RenderQuality::Current().Scale = scale;
    RenderQuality::Current().PostProcessing = effects;
    SceneObject::Create("Camera").Add<Camera>();
    // Half transparent, so that each layer is blended over the ones behind it instead of hiding
    // them. The renderers get a plain pointer, so this owner must outlive the drawing.
    const auto look = RenderKit::CreateUnlit(Color::White.WithAlpha(0.5f));
    for (int layer = 0; layer < Count; ++layer) {
        SceneObject& object = SceneObject::Create("Layer");
        // All layers lie at the same place and cover the same pixels. Seen from the origin, a quad
        // 20 wide at distance 5 fills a view of up to 2 * atan(10 / 5), about 126 degrees.
        object.SetPosition({0, 0, 5});
        object.SetScale(20);
        object.Add<MeshRenderer>(RenderKit::UnitQuad(), look.get());
    }
    screen.Time([&] { screen.Draw(); });
    Statics::ResetAll();
}

// Takes variable arguments because the preprocessor splits Staging{...} at its commas. The fixed
// number of iterations keeps the library from calling Play, and thus booting the game, several
// times to find a suitable number.
#define MATCH(name, ...)                                                                                               \
    BENCHMARK_CAPTURE(Play, name, __VA_ARGS__)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(120)

// Stays ahead of the tournament screens, since benchmarks run in the order of their registration
// and of_low_sumo needs this time.
MATCH(Low, "low", BenchScreen::Drawn::Yes);
// Limits: 1.7 and 1.1 times the time of a match.
MATCH(StandingsLow, "low", BenchScreen::Drawn::Yes, Staging{"tournament", Shown::Standings});
MATCH(PodiumLow, "low", BenchScreen::Drawn::Yes, Staging{"tournament", Shown::Podium});
MATCH(Medium, "medium", BenchScreen::Drawn::Yes);
MATCH(High, "high", BenchScreen::Drawn::Yes);
// The same match as High but without drawing, so the difference between the two is the cost of the
// picture.
MATCH(WithoutPicture, "high", BenchScreen::Drawn::No);
MATCH(HomeLow, "low", BenchScreen::Drawn::Yes, Staging{.What = Shown::Menu});
MATCH(HomeHigh, "high", BenchScreen::Drawn::Yes, Staging{.What = Shown::Menu});
MATCH(HighUndressed, "high", BenchScreen::Drawn::Yes, Staging{.Worn = Clothes::None});
MATCH(HighDressed, "high", BenchScreen::Drawn::Yes, Staging{.Worn = Clothes::EverythingThereIs});

// All minigames, compared with Sumo without a HUD. Limit: 1.7 times its time.
#define GAME(name, mode, ...)                                                                                          \
    BENCHMARK_CAPTURE(Play, name, "medium", BenchScreen::Drawn::Yes, Staging{mode, ##__VA_ARGS__})                     \
        ->Unit(benchmark::kMillisecond)                                                                                \
        ->UseRealTime()                                                                                                \
        ->Iterations(60)

// Comes first among the minigames, because the later ones are divided by its time.
GAME(BareSumo, "sumo", Shown::BareMatch);
// Without a third argument, ##__VA_ARGS__ also removes the comma before it, which leaves
// Staging{"sumo"} with the default HUD.
GAME(Sumo, "sumo");
GAME(DropGrab, "drops");
GAME(Race, "race");
GAME(HotPotato, "hotpotato");
GAME(KingOfHill, "koth");
GAME(HexFall, "hexfall");
GAME(Soccer, "soccer");
GAME(Playground, "playground");

#define LAYERS(name, ...)                                                                                              \
    BENCHMARK_CAPTURE(Layers, name, __VA_ARGS__)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(120)

LAYERS(Low, 0.75f, false);
LAYERS(High, 1, true);
} // namespace
