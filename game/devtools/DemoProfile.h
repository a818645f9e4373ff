#pragma once

// Somebody who has played for a while: for pictures that show the game to others.
namespace DemoProfile {
void Seed(); // into the current profile; nothing without one
} // namespace DemoProfile
