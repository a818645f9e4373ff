// The main loop: what happens in every frame, and in which order.

#include "engine/app/Application.h"
#include "engine/app/Lifecycle.h"
#include "engine/base/Clock.h"
#include "game/ads/MockAdOverlay.h"
#include "game/core/AbilityFx.h"
#include "game/core/NorbleBody.h"
#include "game/core/PlayerController.h"
#include "game/core/RoundManager.h"
#include "game/devtools/UiKitGallery.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/director/NetFlow.h"
#include "game/hud/PausePopup.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/scene/MatchFeedback.h"
#include "game/screens/reveals/NorbleReveal.h"
#include "game/ui/UiPopup.h"

#include <algorithm>

namespace {
// Longest time step of a frame, in seconds. After a hitch, a longer one would carry players through walls.
constexpr float LongestStep = 0.05f, LongestUnscaledStep = 0.1f;
} // namespace

void GameBootstrap::Update() {
    if (flow == Flow::Boot) return;
    net->Update();
    InputBridge::Poll();
    if (HandleShortcuts()) return;
    if (flow != Flow::Match) {
        if (LobbyStage* lobby = matches->Lobby()) lobby->Tick(std::min(Clock::UnscaledDelta(), LongestUnscaledStep));
        return;
    }
    if (UpdatePause())
        hands->Cancel();
    else
        DriveMatch();
}

void GameBootstrap::DriveMatch() {
    const float dt = std::min(Clock::Delta(), LongestStep);
    const float unscaledDt = std::min(Clock::UnscaledDelta(), LongestUnscaledStep);
    if (UiPopups::AnyOpen())
        hands->Cancel(); // the player can't steer while a popup is open, although an online match goes on
    else
        hands->Tick(unscaledDt);
    matches->Tick(dt, unscaledDt);
}

// Pauses the match and the game clock, and with it falling drops, zones on the ground and the time since a hit. Matches
// with other players never pause. Returns true while the match is paused.
bool GameBootstrap::UpdatePause() {
    // Also pause while the player can't see the match, because it is minimised or below an advertisement.
    const bool unseen = UiPopups::AnyOpen() || MockAdOverlay::IsOpen() || Lifecycle::IsPaused();
    const bool still = unseen && !IsOnlineMatch();
    if (still && !scaleBeforePause) {
        scaleBeforePause = Clock::Scale();
        Clock::SetScale(0);
    } else if (!still && scaleBeforePause) {
        Clock::SetScale(*scaleBeforePause);
        scaleBeforePause.reset();
    }
    return still;
}

// Reacts to keys such as back and restart. Returns true when the match was restarted: then there is nothing more to do
// in this frame.
bool GameBootstrap::HandleShortcuts() {
    if (MockAdOverlay* ad = MockAdOverlay::Current()) { // no other key works while an advertisement is open
        if (InputBridge::QuitPressed() && !UiPopups::CloseTop()) ad->PressClose();
        return false;
    }
    if (InputBridge::QuitPressed()) {
        if (!UiPopups::CloseTop()) GoBack();
        return false;
    }
    if (InputBridge::GalleryPressed()) {
        if (UiKitGallery::IsOpen())
            UiPopups::CloseTop();
        else
            UiKitGallery::Open();
        return false;
    }
    if (UiPopups::AnyOpen() || flow != Flow::Match) return false;
    const RoundManager* round = Round();
    const bool isOver = round && round->Phase() == RoundPhase::Results;
    const bool wanted = InputBridge::RestartPressed() || (isOver && InputBridge::ConfirmPressed());
    return wanted && matches->Restart();
}

void GameBootstrap::GoBack() {
    if (NorbleReveal* reveal = NorbleReveal::Current()) return reveal->Back();
    if (flow == Flow::Match) return OpenPause();
    MainMenu* const menu = MainMenu::Instance();
    if (flow != Flow::Menu || !menu || UiPopups::AnyOpen() || menu->HandleBack()) return;
    UiPopups::Confirm("menu.quit_title", "menu.quit_message", {}, "menu.quit", [] { Application::Quit(); });
}

void GameBootstrap::OpenPause() {
    if (flow != Flow::Match || UiPopups::AnyOpen()) return;
    PausePopup::Open([this] { matches->ReturnToMenu(); }, matches->RewardsAtStake());
}

void GameBootstrap::ListenToWorld() {
    World.NorbleImpact.Add([this](NorbleBody& a, NorbleBody& b, float impact, bool burst) {
        if (flow == Flow::Match) MatchFeedback::NorbleImpact(rig, a, b, impact, burst, a.IsPlayer || b.IsPlayer);
    });
    World.WallImpact.Add([this](NorbleBody& body, float impact) {
        if (flow == Flow::Match) MatchFeedback::WallImpact(rig, body, impact, body.IsPlayer);
    });
    World.ShieldBlocked.Add([this](NorbleBody& holder, NorbleBody& attacker) {
        if (flow == Flow::Match)
            MatchFeedback::ShieldBlocked(rig, holder, attacker, holder.IsPlayer || attacker.IsPlayer);
    });
    AbilityFx::Activated.Add(this, [this](NorbleBody& body, AbilityKind kind) {
        if (flow == Flow::Match) MatchFeedback::Ability(rig, body, kind, body.IsPlayer);
    });
}
