/*
 * Runs a tournament from its intro island through the rounds to the podium. Start creates the
 * tournament and a TournamentDirector, which decides what comes next and calls back into
 * StartRound and ShowPodium. Each round opens a new match on the shared stage, while the
 * tournament, the director and the reward report last until End. Tick drives the podium as soon as
 * there is one, and the director before that.
 */
#include "game/director/TournamentFlow.h"

#include "engine/base/CommandLine.h"
#include "engine/scene/SceneObject.h"
#include "game/core/BotRoster.h"
#include "game/core/Match.h"
#include "game/core/NorbleBody.h"
#include "game/core/PlayerController.h"
#include "game/core/RoundManager.h"
#include "game/director/Stage.h"
#include "game/hud/tournament/PodiumScreen.h"
#include "game/hud/tournament/PodiumStage.h"
#include "game/hud/tournament/TournamentDirector.h"
#include "game/hud/tournament/TournamentOverlay.h"
#include "game/minigames/sumo/SumoArena.h"
#include "game/online/TournamentFeed.h"
#include "game/player/progress/MatchRewards.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Music.h"
#include "game/ui/text/Loc.h"

TournamentFlow::TournamentFlow(Stage& stage) : stage(stage) {}
TournamentFlow::~TournamentFlow() = default;

void TournamentFlow::Start() {
    End();
    stage.ClearMode();
    const std::vector<BotProfile> lineup = BotRoster::TakeLineup(TournamentRules::PlayerCount - 1);
    for (const BotProfile& bot : lineup) report.Meet(bot);
    tournament = std::make_unique<class Tournament>(lineup);
    lead = std::make_unique<TournamentDirector>(stage.Object(), *tournament, stage.Hud());
    lead->StartRound = [this](GameModeKind kind, bool playerPlays) { return StartRound(kind, playerPlays); };
    lead->ShowPodium = [this] { ShowPodium(); };
    // Passes on Leave as it is now, so it has to be set before Start is called. The podium screen
    // takes it in the same way.
    lead->Leave = Leave;
    BuildIntro();
    lead->Begin();
    TournamentFeed::TournamentStarted();
}

// The island becomes the stage's Scenery, so the first round removes it: Stage::Open clears the
// mode, which destroys the scenery.
void TournamentFlow::BuildIntro() {
    stage.Rig().ResetFollow();
    stage.Scenery = SceneObject::Create("Mode_TournamentIntro", &stage.Object());
    stage.Scenery->Add<SumoArena>().ResetArena();
    stage.Rig().FrameCircle(Vec2(0.0f), SumoArena::RingRadii[0], true);
}

RoundManager* TournamentFlow::StartRound(GameModeKind kind, bool playerPlays) {
    Match& match = stage.Open(kind);
    // Open has destroyed the previous match, so each surviving entry needs a new body. When the
    // player only watches, their entry gets none, which is why the ability below is chosen with a
    // null check.
    for (TournamentEntry* entry : tournament->AliveEntries())
        if (playerPlays || !entry->IsPlayer()) entry->Body = match.SpawnNorble(entry->Who);
    stage.Controls().Body = match.Player();
    stage.Hud().SetAbility(match.Player() ? match.Player()->Class : nullptr);
    // The round is created first and begun last, so that the listener is in place before anything
    // can finish.
    RoundManager& round = stage.MakeRound();
    round.ShowResultCard = false;
    if (playerPlays)
        round.Finished.Add([this](int placement, int total, bool won) {
            // Records into this flow's own report. The stage's report is forgotten whenever the
            // mode is cleared, thus before every round, but this one keeps its contents until End.
            report.OnRoundFinished(*stage.Current(), *stage.Mode, stage.Seconds, placement, total, won);
        });
    stage.Begin();
    // BuildPodium hides the HUD, so the first round after PlayAgain has to bring it back.
    stage.Hud().Hidden = CommandLine::Has("-nohud");
    stage.Hud().AddFeed(
        tournament->Stage().IsFinal()
            ? Loc::Get("tournament.feed_final")
            : Loc::Format("tournament.feed_round", {tournament->RoundNumber(), Tournament::RoundCount()}));
    return &round;
}

// Travel sets the flow to Transition, so a second call during the wipe fails this check and does
// nothing.
void TournamentFlow::ShowPodium() {
    if (stage.CurrentFlow() != Stage::Flow::Match) return;
    stage.Travel(
        Stage::Flow::Match, [this] { BuildPodium(); },
        [this] {
            // This runs after the wipe, when the picture is visible again. If the podium is gone
            // by then, no screen is made.
            if (!podium) return;
            screen = PodiumScreen::Create(stage.Object(), *tournament, lead->Reward().get());
            screen->Leave = Leave;
            screen->Again = [this] { PlayAgain(); };
        });
}

// Builds the podium without a director. Since lead stays null, RewardsAtStake and CoversMatch
// return false, and Tick only has the podium to advance.
void TournamentFlow::ShowPreview() {
    End();
    tournament = std::make_unique<class Tournament>(
        Tournament::Preview(BotRoster::DrawLineup(TournamentRules::PlayerCount - 1)));
    BuildPodium();
}

void TournamentFlow::BuildPodium() {
    stage.ClearMode();
    // The director outlives the rounds, and its overlay would stay above the podium. A preview has
    // no director.
    if (lead) lead->Overlay().Object().SetActive(false);
    stage.Rig().ResetFollow();
    std::vector<Seat> best;
    for (const TournamentEntry* entry : tournament->Standings()) best.push_back(entry->Who);
    podium = PodiumStage::Create(stage.Object(), stage.Rig(), best);
    // Hands the podium to the stage as Scenery. Nothing in this class destroys it; the next
    // ClearMode does.
    stage.Scenery = podium->Object();
    Music::Play(MusicTrack::Podium, 0.4f);
    ScreenFx::ClearAll();
    stage.Hud().Hidden = true;
}

// Start runs while the wipe hides the picture. It ends the old tournament itself, so no call to
// End is needed here.
void TournamentFlow::PlayAgain() {
    if (stage.CurrentFlow() != Stage::Flow::Match) return;
    stage.Travel(Stage::Flow::Match, [this] {
        Music::Play(MusicTrack::Arena, 0.5f);
        Start();
    });
}

void TournamentFlow::Abort() {
    if (lead) lead->Abort();
}

// The director and the screen were both given a reference to the tournament, so they go before it
// does. Calling this without a tournament does nothing, which lets Start and ShowPreview call it
// every time.
void TournamentFlow::End() {
    if (!tournament) return;
    Abort();
    if (screen) screen->Object().Destroy();
    lead.reset();
    tournament.reset();
    report.Forget();
}

bool TournamentFlow::RewardsAtStake() const { return lead && lead->RewardsAtStake(); }
bool TournamentFlow::CoversMatch() const { return lead && lead->State() != TournamentState::Round; }

void TournamentFlow::Tick(float dt) {
    if (podium) {
        // There is no screen until the wipe has ended, and it may report no free band. The podium
        // then keeps the band it has.
        if (const auto band = screen ? screen->FreeBand() : std::nullopt) podium->SetBand(band->Bottom, band->Top);
        podium->Tick(dt);
    } else if (lead) {
        lead->Tick(dt);
        // Show the whole island behind tournament screens, not the close-up from the end of the round.
        const Match* match = stage.Current();
        if (match && CoversMatch()) match->Game()->FrameCamera(stage.Rig(), false);
    }
}
