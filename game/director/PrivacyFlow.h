#pragma once

#include "engine/base/Task.h"

class GameBootstrap;

// Asks a new player what others may know of him, and forgets him when he wants that.
class PrivacyFlow : Tasks::Host {
public:
    explicit PrivacyFlow(GameBootstrap& director) : director(director) {}

    // Once, as soon as he has the menu to himself. Runs that nobody plays go without.
    void AskForConsent();
    void WipeAndRestart();

private:
    Task<> ConsentRoutine();
    Task<> WipeRoutine();
    Task<> BeginAnew();

    GameBootstrap& director;
    bool isAsking = false, isWiping = false;
};
