/*
 * Stages the named scenes and photographs them one after another. A scene is a function that fills
 * a Set: it builds an arena, seats norbles in it and aims the camera. TakeScenes creates the
 * camera, the environment and the effects once for all scenes. For each name it then builds the
 * scene below a fresh root, lets it run for a while, saves the captured image and clears up before
 * the next one.
 */
#include "tools/pictures/Scenes.h"

#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/ImageFile.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleRenderer.h"
#include "game/minigames/sumo/SumoArena.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/scene/FxKit.h"
#include "game/scene/SceneEnvironment.h"
#include "tools/pictures/Poses.h"
#include "tools/pictures/Set.h"

#include <fmt/format.h>

namespace {
void BuildIsland(Set& set) { SceneObject::Create("Island", &set.Root).Add<SumoArena>(); }

// A party of dressed-up norbles that shows all hats and most accessories.
void StageParty(Set& set) {
    BuildIsland(set);
    // Whatever a guest leaves out keeps its default from Pose: the first one is a green "jelly" on
    // level 1.
    const Pose guests[] = {
        {.Color = "green", .Place = {-5.4f, 4.3f}, .Hat = "hat.party", .Accessory = "acc.clown_nose"},
        {.Color = "yellow", .Place = {-2.7f, 4.5f}, .Hat = "hat.cap", .Accessory = "acc.sunglasses"},
        {.Class = "pearl", .Place = {0, 4.6f}, .Hat = "hat.beanie"},
        {.Color = "pink", .Place = {2.7f, 4.5f}, .Hat = "hat.cat_ears", .Mouth = "mouth.cat"},
        {.Class = "galaxy", .Place = {5.4f, 4.3f}, .Hat = "hat.chef", .Accessory = "acc.mustache"},
        {.Color = "blue", .Place = {-6.1f, 1.0f}, .Hat = "hat.bunny", .Accessory = "acc.heart_glasses"},
        {.Class = "gold", .Place = {-3.65f, 1.1f}, .Hat = "hat.propeller"},
        {.Color = "red", .Place = {-1.22f, 1.2f}, .Hat = "hat.top_hat", .Accessory = "acc.monocle"},
        {.Class = "ink", .Place = {1.22f, 1.2f}, .Hat = "hat.devil", .Mouth = "mouth.fangs"},
        {.Color = "teal", .Place = {3.65f, 1.1f}, .Hat = "hat.cowboy", .Skin = "skin.cow"},
        {.Class = "lava", .Place = {6.1f, 1.0f}, .Hat = "hat.antenna", .Level = 4},
        {.Class = "chrome", .Place = {-4.3f, -2.2f}, .Hat = "hat.flower_crown"},
        {.Color = "green", .Place = {-2.15f, -2.3f}, .Hat = "hat.viking", .Accessory = "acc.eyepatch"},
        {.Class = "water", .Place = {0, -2.4f}, .Hat = "hat.wizard", .Accessory = "acc.round_glasses"},
        {.Color = "orange", .Place = {2.15f, -2.3f}, .Hat = "hat.halo", .Skin = "skin.dots"},
        {.Color = "purple", .Place = {4.3f, -2.2f}, .Hat = "hat.crown", .Accessory = "acc.star_glasses"}};
    for (const Pose& guest : guests) Seat(set.Root, guest);
    set.Camera.Shot({0, 1.0f, 1.0f}, 19.5f, 33, 0, 25, true);
}

// A close-up of eight items of one kind.
void StageRow(Set& set, CosmeticSlot slot, std::size_t first, bool isMoving = false) {
    // Both tables are indexed by the item's number and need eight entries. The last speed is zero,
    // so one norble stands still even in the moving rows.
    constexpr Vec2 Speeds[] = {{6, 0}, {-7, 0}, {0, -7}, {0, 7}, {12, 0}, {5, -5}, {-5, -5}, {0, 0}};
    constexpr const char* Colors[] = {"green", "pink", "blue", "yellow", "purple", "red", "teal", "orange"};
    BuildIsland(set);
    // The slot must hold at least first + 8 items, since the loop below reads them by index.
    // MoreHats starts at 8 and so needs 16 hats.
    const std::vector<const CosmeticDef*> items = CosmeticCatalog::OfSlot(slot);
    for (std::size_t number = 0; number < 8; ++number) {
        const std::string& id = items[first + number]->Id;
        // Two rows of four, centred on x = 0. Number 5 is in column 1 of the second row: x = (1 -
        // 1.5) * 2.7 = -1.35, and -1.2 for the other coordinate.
        Seat(set.Root, {.Color = Colors[number],
                        .Place = {(static_cast<float>(number % 4) - 1.5f) * 2.7f, number < 4 ? 2.2f : -1.2f},
                        .Hat = slot == CosmeticSlot::Hat ? id : "",
                        .Accessory = slot == CosmeticSlot::Accessory ? id : "",
                        .Speed = isMoving ? Speeds[number] : Vec2(0.0f),
                        .Look = {0, 0}});
    }
    set.Camera.Shot({0, 0.85f, 0.2f}, 13.4f, 23, 0, 28, true);
}

// The ornaments that norbles get on levels 1 to 5.
void StageOrnaments(Set& set) {
    constexpr const char* Classes[] = {"jelly", "water", "pearl", "lava", "gold"};
    BuildIsland(set);
    // Level 3 stands in the middle; levels 1 and 5 end up at x = -5.5 and 5.5.
    for (int level = 1; level <= 5; ++level)
        Seat(set.Root, {.Class = Classes[level - 1],
                        .Color = "green",
                        .Place = {(static_cast<float>(level) - 3) * 2.75f, 0},
                        .Level = level});
    set.Camera.Shot({0, 0.7f, 0.2f}, 18.5f, 28, 0, 25, true);
}

// The party as seen by the match camera.
void StageMatch(Set& set) {
    StageParty(set);
    // Has to follow StageParty, which aims the camera with a shot of its own.
    set.Camera.FrameCircle(Vec2(0.0f), 8.15f, true);
}

// The number passed to StageRow is the first item shown: 0 shows items 0 to 7, 8 shows items 8 to
// 15.
const SceneList Scenes{{"Party", StageParty},
                       {"Match", StageMatch},
                       {"Ornaments", StageOrnaments},
                       {"Hats", [](Set& set) { StageRow(set, CosmeticSlot::Hat, 0); }},
                       {"MoreHats", [](Set& set) { StageRow(set, CosmeticSlot::Hat, 8); }},
                       {"Faces", [](Set& set) { StageRow(set, CosmeticSlot::Accessory, 0); }},
                       {"RunningHats", [](Set& set) { StageRow(set, CosmeticSlot::Hat, 0, true); }},
                       {"RunningMoreHats", [](Set& set) { StageRow(set, CosmeticSlot::Hat, 8, true); }},
                       {"RunningFaces", [](Set& set) { StageRow(set, CosmeticSlot::Accessory, 0, true); }}};
} // namespace

std::vector<std::string> NamesOfModeScenes() {
    std::vector<std::string> names;
    // The list is a std::map, so the names come out in alphabetical order.
    for (const auto& [name, stage] : ModeScenes()) names.push_back(name);
    return names;
}

Task<> TakeScenes(SceneObject& stage, std::vector<std::string> names, std::filesystem::path folder) {
    GameCamera& camera = GameCamera::Create();
    SceneEnvironment::Create(&stage, Camera::Main());
    FxKit::Init(stage);
    // Works on a copy, because merge changes the map and Scenes is const. If both lists have a
    // scene of the same name, merge keeps the one from Scenes.
    SceneList scenes = Scenes;
    scenes.merge(ModeScenes());
    for (const std::string& name : names) {
        const auto scene = scenes.find(name);
        if (scene == scenes.end()) {
            // An unknown name costs only its own picture; the remaining names are still taken.
            Log::Error(fmt::format("[Pictures] there is no scene {}", name));
            continue;
        }
        // Seeding inside the loop makes a picture independent of the scenes taken before it.
        Random::Seed(7); // fixed seed: the same picture every time
        Set set{SceneObject::Create(name, &stage), camera};
        scene->second(set);
        // Read after the scene function has run, so a scene can set its own waiting time in the
        // Set.
        co_await Seconds(set.Seconds);
        co_await ImageFile::Save(folder / (name + ".jpg"), co_await Application::Capture(), 90);
        set.Root.Destroy();
        // The effects were set up on the stage, not below this scene's root, so they need clearing
        // on their own. A frame then passes before the next scene is built.
        FxKit::Clear();
        co_await NextFrame();
    }
}
