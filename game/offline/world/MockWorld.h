#pragma once

// For captures: makes pretended players act at once. False when the game's backend is not an offline one.
namespace MockWorld {
bool QueueInvite();
bool PretendHostStarts();
} // namespace MockWorld
