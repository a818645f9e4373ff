/*
 * Starts matches and prepares the screen for store pictures and videos, and tells whether the
 * player's norble has gone down. PlayerDownWatch notes falls and eliminations from its
 * construction on, while IsPlayerOut reads the round's list and so also finds an elimination from
 * before the watch existed. ClearScreen holds toasts back until End releases them.
 */
#include "game/devtools/tours/StoreMatch.h"

#include "engine/base/CommandLine.h"
#include "game/core/RoundManager.h"
#include "game/devtools/tours/Tour.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/director/TournamentFlow.h"
#include "game/hud/HudView.h"
#include "game/menu/MainMenu.h"
#include "game/player/ModeCatalog.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"

#include <algorithm>

StoreMatch::PlayerDownWatch::PlayerDownWatch(RoundManager* round) {
    if (!round) return;
    // Compares addresses, so bots that fall don't count. The |= keeps the flag set once the player
    // has gone down, whatever events follow.
    const auto notice = [this, watched = Ref(round)](const NorbleBody& body) {
        down |= watched && &body == watched->Player();
    };
    round->NorbleEliminated.Add(this, [=](NorbleBody& body, std::string_view, std::string_view) { notice(body); });
    round->NorbleFell.Add(this, [=](NorbleBody& body, float) { notice(body); });
}

Task<> StoreMatch::Start(std::string mode, bool passCountdown) {
    GameBootstrap& director = Tour::Director();
    if (director.CurrentFlow() == GameBootstrap::Flow::Match) {
        co_await Tour::LeaveMatch();
        co_await RealSeconds(1);
    }
    UiPopups::CloseAll();
    // The mode must be one that ModeCatalog knows, since the result is dereferenced here.
    Tour::StartMatch(*ModeCatalog::Find(mode));
    if (!CommandLine::Has("-autoplay")) director.LetBotPlay();
    if (passCountdown) co_await Tour::PassCountdown();
}

bool StoreMatch::IsPlayerOut() {
    const RoundManager* round = Tour::Director().Round();
    return round && round->Player()
           && std::ranges::find(round->Eliminated(), round->Player()) != round->Eliminated().end();
}

void StoreMatch::ShowPodium() {
    GameBootstrap& director = Tour::Director();
    UiPopups::CloseAll();
    Tour::Menu().Hide();
    director.Matches().Tournament().ShowPreview();
    director.Hud().Hidden = true;
    director.Arrive(GameBootstrap::Flow::Match);
}

void StoreMatch::ClearScreen() {
    UiPopups::CloseAll();
    UiToasts::Clear();
    UiToasts::Hold(true);
    Tour::Director().Hud().SetHintKey("="); // hides the hint
}

void StoreMatch::End() { UiToasts::Hold(false); }
