#pragma once

#include "engine/base/Task.h"

class MatchFlow;
class Stage;

// Asks new players for their consent to data collection, and deletes a player's data on request.
class PrivacyFlow : Tasks::Host {
public:
    PrivacyFlow(Stage& stage, MatchFlow& matches) : stage(stage), matches(matches) {}

    // Asks once, as soon as the menu is open and no popup covers it. Automated runs are not asked.
    void AskForConsent();
    void WipeAndRestart();

private:
    Task<> ConsentRoutine();
    Task<> WipeRoutine();
    Task<> BeginAnew();

    Stage& stage;
    MatchFlow& matches;
    bool isAsking = false, isWiping = false;
};
