/*
 * Draws arenas with a camera straight above them and checks that the pixels agree with the rules
 * the matches run on. The core step draws the same still scene twice, with the sea or some
 * renderers on and then off, and takes the pixels that differ as the places where the thing can be
 * seen. Tests set up a match, aim the camera and then ask the resulting mask about world
 * positions. The scene must not advance between the two pictures, or movement would count as a
 * difference. The tests of the net and the beam compare signed brightness per channel instead of a
 * mask.
 */
#include "engine/base/Clock.h"
#include "engine/render/ImageFile.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Scene.h"
#include "game/core/Plane.h"
#include "game/core/Pushable.h"
#include "game/minigames/drops/DropGrabGame.h"
#include "game/minigames/hexfall/HexFallGame.h"
#include "game/minigames/hotpotato/HotPotatoGame.h"
#include "game/minigames/koth/KingHillGame.h"
#include "game/minigames/playground/PlaygroundMode.h"
#include "game/minigames/race/RaceGame.h"
#include "game/minigames/race/RaceTrack.h"
#include "game/minigames/soccer/SoccerGame.h"
#include "game/minigames/soccer/SoccerPitch.h"
#include "game/minigames/sumo/SumoArena.h"
#include "game/scene/Ground.h"
#include "game/scene/SceneEnvironment.h"
#include "tests/game/support/ReplicaBench.h"
#include "tests/support/Screen.h"

#include <cstdlib>
#include <fmt/format.h>
#include <optional>

// Compares a picture of each arena from above with what the rules say about floor, water and obstacles.
namespace {
using Places = std::vector<Vec2>;
// Marks the pixels of a picture where something is visible.
struct Mask {
    Picture Changed;
    bool At(Vec3 place) const {
        const Vec3 pixel = Camera::Main()->ToScreen(place);
        const int x = static_cast<int>(pixel.x), y = static_cast<int>(pixel.y);
        // A place outside the picture counts as not visible, so the camera has to look near a
        // place before the mask can say anything about it. ToScreen goes through the main camera,
        // which must still stand where it stood when the picture was drawn.
        return x >= 0 && y >= 0 && x < Changed.Width && y < Changed.Height && Changed.At(x, y).A > 0;
    }
    bool At(Vec2 place) const { return At(Ground::ToWorld(place)); }
};

struct FromAbove : ScreenTest {
    // The picture covers 2 * Reach = 25 units, so 400 pixels give 16 pixels per world unit on the
    // floor. A gap of 0.12 units is then about two pixels wide.
    static constexpr int Pixels = 400;
    // Height of the camera, and distance from the middle to an edge of the picture, in world units.
    static constexpr float Height = 80, Reach = 12.5f;

    FromAbove() : ScreenTest(Pixels, Pixels) {
        if (!renderer) return;
        eye = &Look({0, Height, 0}, Forward);
        eye->Object().SetRotation(Euler(90, 0, 0));
        // Half the picture spans Reach at a distance of Height, so the half angle is atan(12.5 /
        // 80), about 8.9 degrees, and the full angle about 17.8. Such a narrow view keeps tall
        // objects from leaning far over their neighbours.
        eye->FieldOfView = Degrees(2 * std::atan(Reach / Height));
        // With shadows on, hiding an object would also change the pixels its shadow falls on, and
        // the mask would be larger than the object.
        eye->PostProcessing = eye->Shadows = false;
        sea = SceneEnvironment::Create(nullptr, eye).Object().Find("Sea");
        eye->ClearsToSky = false; // the picture stays black where the sea is hidden
        eye->Background = Color::Black;
        RenderQuality::Current().Samples = 1;
    }
    ~FromAbove() override {
        ImageFile::FinishSaving();
        Scene::Clear();
    }

    void LookAt(Vec2 middle) { eye->Object().SetPosition(Ground::ToWorld(middle, Height)); }
    static void Step() {
        Clock::Advance(1.0f / 60);
        Scene::Step();
    }

    // Draws the picture with and without some objects, and returns where it changes.
    template <class Hidden> Mask Seen(const Hidden& hide) {
        // The first picture needs the objects switched on already. The callback gets false to
        // switch them off and true to bring them back, so they end up on, whatever they were
        // before.
        Mask mask{Draw()};
        if (const char* folder = std::getenv("QUORBEL_PICTURES")) // saves the picture for a check by eye
            ImageFile::Save(std::filesystem::path(folder) / fmt::format("above-{}.png", ++pictures), mask.Changed)
                .Detach();
        hide(false);
        const Picture without = Draw();
        hide(true);
        // Sums the change of the three channels. A change of 8, 7 and 5 gives 20 and still counts
        // as nothing, while 21 counts as visible, so slight differences in colour are ignored.
        for (std::size_t index = 0; index < without.Pixels.size(); ++index) {
            Color32& pixel = mask.Changed.Pixels[index];
            const Color32 other = without.Pixels[index];
            const int change = std::abs(pixel.R - other.R) + std::abs(pixel.G - other.G) + std::abs(pixel.B - other.B);
            pixel.A = change > 20 ? 255 : 0;
        }
        return mask;
    }
    // Where the floor covers the sea, both pictures show the floor and the mask stays empty; open
    // water turns black in the second one.
    Mask SeenWater() {
        return Seen([this](bool on) { sea->SetActive(on); });
    }
    // Matches the start of the name of the object that carries the renderer, not the names of its
    // parents, so longer names that begin alike are included. If nothing matches, the two pictures
    // are equal and the mask is empty.
    Mask SeenOf(const SceneObject& root, std::string_view name) {
        std::vector<MeshRenderer*> parts;
        root.Collect(parts);
        std::erase_if(parts, [name](const MeshRenderer* part) { return !part->Object().Name().starts_with(name); });
        return Seen([&parts](bool on) {
            for (MeshRenderer* part : parts) part->SetEnabled(on);
        });
    }
    // Hides decoration: plants, rocks and foam.
    static void HideDressing(const SceneObject& root) {
        std::vector<MeshRenderer*> parts;
        root.Collect(parts);
        for (MeshRenderer* part : parts)
            for (const char* name : {"Props", "Decor", "Foam", "ShoreRocks", "RimStones"})
                if (part->Object().Name() == name) part->SetEnabled(false);
    }

    Camera* eye = nullptr;
    SceneObject* sea = nullptr;
    int pictures = 0;
};

// Whether a check passes at a place and all around it.
template <class Test> bool Around(Vec2 place, float reach, const Test& test) {
    // Tests the middle first, then 12 points on a circle of radius reach, 30 degrees apart, and
    // stops at the first failure. Points between these are not tested.
    if (!test(place)) return false;
    for (int way = 0; way < 12; ++way)
        if (!test(place + Plane::OfAngle(Tau * static_cast<float>(way) / 12) * reach)) return false;
    return true;
}

TEST_F(FromAbove, ShowsFloorWhereCreaturesStandAndWaterWhereTheyFall) {
    constexpr float Edge = 0.5f, Crack = 0.12f; // world units at edges and between stones that are not checked
    using Stands = std::function<bool(Minigame*, Vec2)>;
    const Stands bySumo = [](Minigame* game, Vec2 place) {
        return glm::length(place) < game->Arena()->CurrentRadius();
    };
    const Stands byGame = [](Minigame* game, Vec2 place) { return game->IsGround(place); };
    struct {
        GameModeKind Mode;
        Stands IsGround;
        bool CanFall;
        // Middles of the pictures. The race track is longer than one picture, so it gets six that
        // overlap: the first two cover y from about -7 to 17 and from 13 to 37.
        Places Views = {Vec2(0.0f)};
    } const cases[] = {
        {GameModeKind::Sumo, bySumo, true},
        {GameModeKind::DropGrab, bySumo, true},
        {GameModeKind::Race, byGame, true, {{0, 5}, {0, 25}, {0, 45}, {0, 65}, {0, 85}, {0, 98}}},
        {GameModeKind::HotPotato, byGame, false},
        {GameModeKind::KingOfHill, byGame, true},
        {GameModeKind::HexFall, byGame, true},
        {GameModeKind::Soccer,
         [](Minigame*, Vec2 place) { return Rect::FromCorners(-SoccerPitch::Half, SoccerPitch::Half).Contains(place); },
         false},
        {GameModeKind::Playground, [](Minigame*, Vec2 place) { return PlaygroundMode::Area.Contains(place); }, false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(ModeCatalog::Of(each.Mode).Name);
        NorbleWorld world;
        CameraRig blind;
        Match match(each.Mode, world);
        // Without a game the match is opened as a playground. The ground test may then be handed a
        // null game, which the playground's lambda ignores.
        if (match.Game()) {
            match.MakeRound();
            match.Begin(nullptr, nullptr);
        } else {
            match.OpenPlayground(blind);
        }
        if (each.Mode == GameModeKind::HexFall) {
            const HexTiles& floor = dynamic_cast<HexFallGame*>(match.Game())->Floor();
            std::vector<HexTile>& tiles = const_cast<HexTiles&>(floor).All(); // as if many creatures had walked there
            // The first matching rule decides: tile 35 divides by 7 and by 5 and is Gone, 15 is
            // Cracked, 3 is Weak and 1 is Solid. This has to happen before Step, which lets the
            // visible floor follow the states.
            for (std::size_t tile = 0; tile < tiles.size(); ++tile)
                tiles[tile].State = tile % 7 == 0   ? TileState::Gone
                                    : tile % 5 == 0 ? TileState::Cracked
                                    : tile % 3 == 0 ? TileState::Weak
                                                    : TileState::Solid;
        }
        Step();
        HideDressing(match.Root());
        const auto stands = [&](Vec2 place) { return each.IsGround(match.Game(), place); };
        int ground = 0, water = 0, wrongWater = 0, wrongFloor = 0;
        std::string wrong;
        for (const Vec2 view : each.Views) {
            LookAt(view);
            const Mask sees = SeenWater();
            for (float x = -12; x <= 12; x += 0.37f)
                for (float y = -12; y <= 12; y += 0.37f) {
                    const Vec2 place = view + Vec2(x, y);
                    const auto isWater = [&](Vec2 point) { return sees.At(point); };
                    if (Around(place, Edge, stands)) {
                        ++ground;
                        // Counts only if water shows at the place and at all 12 points around it.
                        // A crack narrower than the circle's 0.24 leaves some of them on stone and
                        // is accepted.
                        if (!Around(place, Crack, isWater)) continue;
                        ++wrongWater;
                        wrong += fmt::format("water at {:.1f}, {:.1f}; ", place.x, place.y);
                    } else if (each.CanFall && Around(place, Edge, [&](Vec2 point) { return !stands(point); })) {
                        ++water;
                        if (isWater(place)) continue;
                        ++wrongFloor;
                        wrong += fmt::format("floor at {:.1f}, {:.1f}; ", place.x, place.y);
                    }
                }
        }
        // Guards against a test that compares next to nothing. Each sample stands for 0.37 * 0.37
        // = 0.137 square units, so 200 of them are about 27.
        EXPECT_GT(ground, 200);
        EXPECT_EQ(wrongWater, 0) << wrong;
        // Posts and flags reach out over the water.
        EXPECT_LE(wrongFloor, each.Mode == GameModeKind::Race ? water / 100 : 0) << wrong;
    }
}

// Player markers, black holes and ink pools lie just above the floor.
TEST_F(FromAbove, FloorsDoNotHideWhatLiesOnThem) {
    constexpr float Size = 9, Lift = 0.03f;
    for (const GameModeKind mode : {GameModeKind::Sumo, GameModeKind::HexFall}) {
        SCOPED_TRACE(ModeCatalog::Of(mode).Name);
        NorbleWorld world;
        Match match(mode, world);
        match.MakeRound();
        match.Begin(nullptr, nullptr);
        // The sheet of 9 by 9 units lies 0.03 above the floor. Where the floor rises higher than
        // that, it covers the sheet and the mask stays empty.
        MeshRenderer& sheet = Show(Square(), Color(1, 0, 1));
        sheet.Object().SetPosition(Up * Lift);
        sheet.Object().SetRotation(Ground::Flat());
        sheet.Object().SetScale(Size);
        Step();
        const Mask sees = Seen([&sheet](bool on) { sheet.SetEnabled(on); });
        int hidden = 0;
        for (float x = -0.45f * Size; x < 0.45f * Size; x += 0.31f)
            for (float y = -0.45f * Size; y < 0.45f * Size; y += 0.31f) hidden += sees.At(Vec2(x, y)) ? 0 : 1;
        EXPECT_EQ(hidden, 0);
        // The match does not own the sheet, and the fixture clears the scene only after both
        // modes, so it would lie in the next arena too.
        sheet.Object().Destroy();
    }
}

// A thing in the arena, with places where it must be visible and places where it must not.
struct Thing {
    std::string Name;
    std::vector<Vec3> Here, NotHere;
};

std::vector<Thing> Things(Minigame& game) {
    // Reads positions from the rules, not from the visible objects, so that the pictures can
    // disagree with them. Things that may be in transit are left out: bombs in flight, drops
    // outside the ages of 1 to 10, and the ring of a hill that hops.
    std::vector<Thing> things;
    const auto at = [](Vec2 place, float height = 0) { return Ground::ToWorld(place, height); };
    if (const auto* race = dynamic_cast<RaceGame*>(&game)) {
        const RaceTrack::Sweeper& sweeper = race->Track().Sweepers()[0];
        // Takes points 0.2 inside both tips of the bar. The bar must not show a quarter turn away
        // at the same distance, so a sweeper drawn at a wrong angle is found.
        const Vec2 end = sweeper.BarDirection(0) * (sweeper.Arm - 0.2f), aside = Plane::Perpendicular(end);
        things.push_back({"Sweeper0",
                          {at(sweeper.Center + end, 0.8f), at(sweeper.Center - end, 0.8f)},
                          {at(sweeper.Center + aside), at(sweeper.Center - aside)}});
    } else if (const auto* soccer = dynamic_cast<SoccerGame*>(&game)) {
        const Vec2 ball = soccer->Ball().Position;
        things.push_back({"Ball", {at(ball, 1)}, {at(ball + Vec2(1.5f, 0)), at(ball - Vec2(1.5f, 0))}});
    } else if (const auto* potato = dynamic_cast<HotPotatoGame*>(&game)) {
        for (const HotPotatoGame::Bomb& bomb : potato->Bombs())
            if (bomb.Lit && bomb.Holder && bomb.Flight >= 1)
                things.push_back({"Bomb", {at(bomb.Holder->Position, 2)}, {}});
    } else if (const auto* drops = dynamic_cast<DropGrabGame*>(&game)) {
        for (const DropField::Drop& drop : drops->Field().Drops())
            if (drop.State == DropState::Landed && drop.Age > 1 && drop.Age < 10)
                things.push_back({"Drop", {at(drop.Position, 0.3f)}, {}});
    } else if (const auto* hill = dynamic_cast<KingHillGame*>(&game)) {
        const Vec2 center = hill->Zone().Center(), rim(HillZone::Radius, 0);
        if (!hill->Zone().Hops())
            things.push_back({"Ring", {at(center + rim), at(center - rim)}, {at(center), at(center + rim * 1.3f)}});
    }
    return things;
}

TEST_F(FromAbove, ShowsObjectsWhereTheRulesHaveThemOnHostAndClient) {
    const std::pair<GameModeKind, float> cases[] = {{GameModeKind::Race, 5.3f},
                                                    {GameModeKind::Soccer, 6},
                                                    {GameModeKind::HotPotato, 5.6f},
                                                    {GameModeKind::DropGrab, 9},
                                                    {GameModeKind::KingOfHill, 21}}; // seconds, including the countdown
    for (const auto& [mode, seconds] : cases) {
        SCOPED_TRACE(ModeCatalog::Of(mode).Name);
        MatchBench host(
            {.Mode = mode, .Seed = 3, .WithBots = mode != GameModeKind::DropGrab}); // bots would pick up all drops
        ReplicaBench replica(host, 0.05f);
        for (float passed = 0; passed < seconds; passed += 1.0f / 60) replica.Frame();
        Scene::Step(); // lets the visible objects follow the rules
        int seen = 0;
        for (Minigame* game : {&host.Game(), &replica.Game()}) {
            SCOPED_TRACE(game == &host.Game() ? "host" : "replica");
            // Both games stand at the same place in one scene, so only the one being checked may
            // be active, or one could cover up the other's mistakes.
            host.Played.Root().SetActive(game == &host.Game());
            replica.Game().Object().SetActive(game != &host.Game());
            for (NorbleBody* body : host.Norbles) body->Object().SetActive(false); // the creatures would hide too much
            HideDressing(game->Object());                                          // palms hang over the beach
            for (const Thing& thing : Things(*game)) {
                // Straight under the camera a raised object, such as a bomb at height 2, is not
                // shifted by perspective.
                LookAt(Ground::ToPlane(thing.Here.front()));
                const Mask sees = SeenOf(game->Object(), thing.Name);
                for (const Vec3 place : thing.Here)
                    EXPECT_TRUE(sees.At(place)) << thing.Name << " at " << place.x << ", " << place.z;
                for (const Vec3 place : thing.NotHere)
                    EXPECT_FALSE(sees.At(place)) << thing.Name << " not at " << place.x << ", " << place.z;
                ++seen;
            }
            for (NorbleBody* body : host.Norbles) body->Object().SetActive(true);
        }
        host.Played.Root().SetActive(true);
        replica.Game().Object().SetActive(true);
        // A race yields one thing per game, so 2 is reached only if both the host's and the
        // replica's were checked.
        EXPECT_GE(seen, 2);
    }
}

TEST_F(FromAbove, ShowsDoorsClosedOrOpenLikeTheRules) {
    MatchBench match({.Mode = GameModeKind::Race, .WithBots = false});
    const RaceTrack& track = match.GameAs<RaceGame>().Track();
    bool wasOpen = false, wasShut = false;
    for (int moment = 0; moment < 12; ++moment) {
        match.Run(0.6f);
        for (std::size_t door = 0; door < 2; ++door) {
            const RaceTrack::Gate& gate = track.Gates()[door];
            const bool isOpen = gate.IsOpen();
            match.Run(0.25f); // doors take a moment to sink or rise
            // The rule may have switched during the wait, and the door would then be caught
            // moving, so this moment is skipped.
            if (gate.IsOpen() != isOpen) continue;
            LookAt({gate.DoorX(), gate.Y});
            const Mask sees = SeenOf(match.Game().Object(), fmt::format("Door{}", door));
            EXPECT_EQ(sees.At(Ground::ToWorld({gate.DoorX(), gate.Y}, 1)), !isOpen);
            (isOpen ? wasOpen : wasShut) = true;
        }
    }
    EXPECT_TRUE(wasOpen && wasShut);
}

TEST_F(FromAbove, ShowsRacersBehindTheFinishArch) {
    MatchBench match({.Mode = GameModeKind::Race, .WithPlayer = true, .WithBots = false});
    const auto hides = [&] {
        LookAt({0, RaceTrack::FinishY});
        return SeenOf(match.Game().Object(), "FinishArch").At(Ground::ToWorld({0, RaceTrack::FinishY}, 5));
    };
    match.SkipCountdown();
    match.Run(1);
    EXPECT_TRUE(hides());
    match.Body(0).Position = {0, RaceTrack::FinishY + 3};
    match.Run(1);
    EXPECT_FALSE(hides());
}

// How far each channel of each pixel is brighter because of a thing; below zero where it is darker.
template <class Paint> std::vector<int> LightOf(const SceneObject& root, std::string_view name, const Paint& paint) {
    // Unlike SeenOf this needs the exact name and keeps the sign. The result has three entries per
    // pixel, so 400 by 400 pixels give 480000.
    std::vector<MeshRenderer*> parts;
    root.Collect(parts);
    std::erase_if(parts, [name](const MeshRenderer* part) { return part->Object().Name() != name; });
    const Picture with = paint();
    for (MeshRenderer* part : parts) part->SetEnabled(false);
    const Picture without = paint();
    for (MeshRenderer* part : parts) part->SetEnabled(true);
    std::vector<int> light;
    for (std::size_t index = 0; index < with.Pixels.size(); ++index) {
        const Color32 a = with.Pixels[index], b = without.Pixels[index];
        light.insert(light.end(), {a.R - b.R, a.G - b.G, a.B - b.B});
    }
    return light;
}

TEST_F(FromAbove, ANetHidesNobodyInItsGoal) {
    MatchBench match({.Mode = GameModeKind::Soccer, .WithBots = false});
    // Counts channels, not pixels: a strand that changes red, green and blue by more than 60 adds
    // 3.
    const auto strandsIn = [&](Vec2 goal) {
        LookAt(goal);
        const std::vector<int> light = LightOf(match.Game().Object(), "Net", [this] { return Draw(); });
        return std::ranges::count_if(light, [](int change) { return std::abs(change) > 60; });
    };
    const Vec2 goal(SoccerPitch::Half.x + 0.8f, 0);
    match.Run(0.5f);
    const auto strands = strandsIn(goal);
    EXPECT_GT(strands, 200);
    NorbleBody& body = *match.Norbles.front();
    body.ResetAt(goal);
    match.Run(0.5f);
    // With 600 channels in the empty goal, fewer than 200 may remain around the body, while the
    // other net must keep more than 300.
    EXPECT_LT(strandsIn(goal), strands / 3);
    EXPECT_GT(strandsIn(-goal), strands / 2) << "the other net";
    body.ResetAt({0, 0});
    match.Run(0.5f);
    EXPECT_GT(strandsIn(goal), strands / 2);
}

TEST_F(FromAbove, TheHillsLightMakesNothingDarker) {
    const MatchBench match({.Mode = GameModeKind::KingOfHill, .WithBots = false});
    RenderQuality::Current().SmoothsEdges = false;
    // From 50 up and 50 back, a tilt of 45 degrees aims at the middle from about 71 units away, so
    // the beam is seen at a slant.
    eye->Object().SetPosition({0, 50, -50});
    eye->Object().SetRotation(Euler(45, 0, 0));
    eye->FieldOfView = 10;
    Step();
    const std::vector<int> light = LightOf(match.Game().Object(), "Beam", [this] { return Draw(); });
    // Makes sure that the beam is in the picture at all, or the check for darker pixels would pass
    // without testing anything.
    EXPECT_GT(std::ranges::count_if(light, [](int change) { return change > 2; }), 1000);
    EXPECT_GE(std::ranges::min(light), -4); // rounding
}
} // namespace
