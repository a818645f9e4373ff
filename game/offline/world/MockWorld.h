#pragma once

// Makes simulated players act at once, for automatic screenshots. The functions return false if the offline backend is
// not in use.
namespace MockWorld {
bool QueueInvite();
bool PretendHostStarts();
} // namespace MockWorld
