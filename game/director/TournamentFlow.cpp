#include "game/director/TournamentFlow.h"

#include "engine/base/CommandLine.h"
#include "engine/scene/SceneObject.h"
#include "game/core/BotRoster.h"
#include "game/core/Match.h"
#include "game/core/NorbleBody.h"
#include "game/core/PlayerController.h"
#include "game/core/RoundManager.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/hud/tournament/PodiumScreen.h"
#include "game/hud/tournament/PodiumStage.h"
#include "game/hud/tournament/TournamentDirector.h"
#include "game/hud/tournament/TournamentOverlay.h"
#include "game/minigames/SumoArena.h"
#include "game/online/TournamentFeed.h"
#include "game/player/MatchRewards.h"
#include "game/scene/FxKit.h"
#include "game/scene/Music.h"
#include "game/scene/ScreenFx.h"
#include "game/ui/Loc.h"

TournamentFlow::TournamentFlow(GameBootstrap& director, MatchFlow& matches) : director(director), matches(matches) {}
TournamentFlow::~TournamentFlow() = default;

void TournamentFlow::Start() {
    End();
    matches.ClearMode();
    const std::vector<BotProfile> lineup = BotRoster::TakeLineup(TournamentRules::PlayerCount - 1);
    for (const BotProfile& bot : lineup) report.Meet(bot);
    tournament = std::make_unique<class Tournament>(lineup);
    lead = std::make_unique<TournamentDirector>(director.Object(), *tournament, director.Hud());
    lead->StartRound = [this](GameModeKind kind, bool playerPlays) { return StartRound(kind, playerPlays); };
    lead->ShowPodium = [this] { ShowPodium(); };
    lead->Leave = [this] { matches.ReturnToMenu(); };
    BuildIntro();
    lead->Begin();
    TournamentFeed::TournamentStarted();
}

void TournamentFlow::BuildIntro() {
    director.Rig().ResetFollow();
    stage = SceneObject::Create("Mode_TournamentIntro", &director.Object());
    stage->Add<SumoArena>().ResetArena();
    director.Rig().FrameCircle(Vec2(0.0f), SumoArena::RingRadii[0], true);
}

RoundManager* TournamentFlow::StartRound(GameModeKind kind, bool playerPlays) {
    ClearStage();
    Match& match = matches.Open(kind);
    for (TournamentEntry* entry : tournament->AliveEntries())
        if (playerPlays || !entry->IsPlayer()) entry->Body = match.SpawnNorble(entry->Who);
    director.Hands().Body = match.Player();
    director.Hud().SetAbility(match.Player() ? match.Player()->Class : nullptr);
    RoundManager& round = matches.MakeRound();
    round.ShowResultCard = false;
    if (playerPlays)
        round.Finished.Add([this](int placement, int total, bool won) {
            report.OnRoundFinished(*matches.Current(), *matches.Mode(), matches.Seconds(), placement, total, won);
        });
    matches.Begin();
    director.Hud().Hidden = CommandLine::Has("-nohud");
    director.Hud().AddFeed(
        tournament->Stage().IsFinal()
            ? Loc::Get("tournament.feed_final")
            : Loc::Format("tournament.feed_round", {tournament->RoundNumber(), Tournament::RoundCount()}));
    return &round;
}

void TournamentFlow::ShowPodium() {
    if (director.CurrentFlow() != GameBootstrap::Flow::Match) return;
    director.Travel(
        GameBootstrap::Flow::Match, [this] { BuildPodium(); },
        [this] {
            if (!podium) return;
            screen = PodiumScreen::Create(director.Object(), *tournament, lead->Reward().get());
            screen->Leave = [this] { matches.ReturnToMenu(); };
            screen->Again = [this] { PlayAgain(); };
        });
}

void TournamentFlow::ShowPreview() {
    End();
    tournament = std::make_unique<class Tournament>(
        Tournament::Preview(BotRoster::DrawLineup(TournamentRules::PlayerCount - 1)));
    BuildPodium();
}

void TournamentFlow::BuildPodium() {
    matches.ClearMode();
    if (lead) lead->Overlay().Object().SetActive(false);
    director.Rig().ResetFollow();
    std::vector<Seat> best;
    for (const TournamentEntry* entry : tournament->Standings()) best.push_back(entry->Who);
    podium = PodiumStage::Create(director.Object(), director.Rig(), best);
    stage = podium->Object();
    Music::Play(MusicTrack::Podium, 0.4f);
    ScreenFx::ClearAll();
    director.Hud().Hidden = true;
}

void TournamentFlow::PlayAgain() {
    if (director.CurrentFlow() != GameBootstrap::Flow::Match || !matches.Mode()) return;
    director.Travel(GameBootstrap::Flow::Match, [this] {
        Music::Play(MusicTrack::Arena, 0.5f);
        matches.StartGameMode(*matches.Mode());
    });
}

void TournamentFlow::ClearStage() {
    if (screen) screen->Object().Destroy();
    if (!stage) return;
    stage->SetActive(false);
    stage->Destroy();
    FxKit::Clear();
}

void TournamentFlow::Abort() {
    if (lead) lead->Abort();
}

void TournamentFlow::End() {
    if (!tournament) return;
    Abort();
    ClearStage();
    lead.reset();
    tournament.reset();
    report.Forget();
}

bool TournamentFlow::RewardsAtStake() const { return lead && lead->RewardsAtStake(); }
bool TournamentFlow::CoversMatch() const { return lead && lead->State() != TournamentState::Round; }

void TournamentFlow::Tick(float dt) {
    if (podium) {
        if (const auto band = screen ? screen->FreeBand() : std::nullopt) podium->SetBand(band->Bottom, band->Top);
        podium->Tick(dt);
    } else if (lead) {
        lead->Tick(dt);
        // Behind its screens lies the whole island, not a face that the end of the round came close to.
        const Match* match = matches.Current();
        if (match && CoversMatch()) match->Game()->FrameCamera(director.Rig(), false);
    }
}
