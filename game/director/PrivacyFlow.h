#pragma once

#include "engine/base/Task.h"

class MatchFlow;
class Stage;

// Asks a new player what others may know of him, and forgets him when he wants that.
class PrivacyFlow : Tasks::Host {
public:
    PrivacyFlow(Stage& stage, MatchFlow& matches) : stage(stage), matches(matches) {}

    // Once, as soon as he has the menu to himself. Runs that nobody plays go without.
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
