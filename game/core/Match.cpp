/*
 * Builds a match under one root object, runs it frame by frame and tears it down. A normal match
 * spawns its creatures, calls MakeRound and then Begin, which makes the bots; the playground calls
 * OpenPlayground instead. Norbles and skills grow together in SpawnNorble, and Begin relies on
 * their equal indexes. Tick then advances bots, world and round or playground.
 */
#include "game/core/Match.h"

#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/RoundManager.h"
#include "game/look/NorbleDecor.h"
#include "game/look/NorbleRenderer.h"
#include "game/minigames/playground/PlaygroundMode.h"
#include "game/player/ModeCatalog.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/scene/FxKit.h"
#include "game/scene/SceneEnvironment.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// NoBot is negative, so that a bot with skill 0 still counts as a bot.
constexpr float PassiveSkill = 0.5f, NoBot = -1;
}

Match::Match(GameModeKind kind, NorbleWorld& world, SceneObject* parent)
    : Kind(kind), world(world), root(&SceneObject::Create("Mode_" + ModeCatalog::Of(kind).Name, parent)) {
    if (kind == GameModeKind::Playground) return;
    game = &MinigameFactory::Create(kind, *root);
    game->Attach(world);
    game->Build();
}

Match::~Match() {
    // The bots point to bodies under the root, so they go first.
    Bots.clear();
    // The root may already be gone together with its parent.
    if (root) {
        root->SetActive(false);
        root->Destroy();
    }
    FxKit::Clear();
    world.Clear();
}

NorbleBody& Match::SpawnNorble(const Seat& seat) {
    const bool isPlayer = seat.Driver == SeatDriver::Player;
    const NorbleClassDef& def = NorbleClasses::OrDefault(seat.Class);
    NorbleBody& body = SceneObject::Create("Norble_" + seat.NameKey, root.Get()).Add<NorbleBody>();
    if (SceneEnvironment::Instance()) {
        // The look uses the higher of the two levels, while ApplyClass below gets only the real
        // one: level 2 with look level 5 looks like 5 and plays like 2.
        const int lookLevel = std::max(seat.Level, seat.LookLevel);
        body.Setup(seat.NameKey, isPlayer, NorbleClasses::BuildStyle(def.Id, seat.Color, lookLevel, seat.Variant));
        NorbleDecor::Apply(*body.Visual, lookLevel, body.Visual->Style().AccentColor);
        body.Visual->SetOutfit(seat.Outfit);
    } else {
        body.SetupHeadless(seat.NameKey);
        // SetupHeadless takes only the name, so the flag is set here.
        body.IsPlayer = isPlayer;
    }
    body.ApplyClass(&def, seat.Level);
    world.Add(body);
    Norbles.push_back(&body);
    skills.push_back(seat.Driver == SeatDriver::Bot ? seat.Skill : NoBot);
    if (isPlayer) player = body;
    return body;
}

RoundManager& Match::MakeRound() {
    round = root->Add<RoundManager>();
    return *round;
}

// Needs MakeRound first and a minigame, as it uses both unchecked. Creatures spawned later get no
// bot here.
void Match::Begin(HudView* hud, CameraRig* rig) {
    round->Init(*game, Norbles, player.Get(), hud, rig);
    for (std::size_t index = 0; index < Norbles.size(); ++index)
        if (skills[index] != NoBot) Bots.push_back(MakeBot(*Norbles[index], skills[index]));
}

void Match::OpenPlayground(CameraRig& rig) {
    playground = root->Add<PlaygroundMode>();
    playground->Init(world, rig);
    for (int guests = 0; NorbleBody * body : Norbles) {
        if (body == player.Get()) {
            body->ResetAt(PlaygroundMode::PlayerSpawn);
            continue;
        }
        // Counts only the guests, so the player's place in the list leaves no gap in the spawn
        // points.
        body->ResetAt(PlaygroundMode::GetPassiveSpawn(guests++));
        Bots.push_back(std::make_unique<BotBrain>(*body, world, nullptr, BotMode::Passive, PassiveSkill));
    }
}

std::unique_ptr<BotBrain> Match::MakeBot(NorbleBody& body, float skill) {
    // A minigame that offers no planner gets bots that fight on its arena.
    if (auto planner = game->CreateBotPlanner(body))
        return std::make_unique<BotBrain>(body, world, game, std::move(planner), skill);
    return std::make_unique<BotBrain>(body, world, game->Arena(), BotMode::Sumo, skill);
}

void Match::Tick(float dt, float unscaledDt) {
    // Bots go first, so that the world step uses the input they chose in this frame.
    for (const auto& bot : Bots) bot->Drive(dt);
    world.Step(dt);
    if (round) round->Tick(dt, unscaledDt);
    if (playground) playground->Tick(dt);
}
