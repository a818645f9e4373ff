#pragma once

// A demo player with some progress, for screenshots that present the game.
namespace DemoProfile {
void Seed(); // overwrites the current profile with the demo player; does nothing if there is no profile
} // namespace DemoProfile
