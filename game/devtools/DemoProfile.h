#pragma once

// A demo player with some progress, for screenshots that present the game.
namespace DemoProfile {
void Seed(); // overwrites the current profile; does nothing without one
} // namespace DemoProfile
