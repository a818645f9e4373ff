#pragma once

#include "game/minigames/race/RaceTrack.h"

class MeshBuilder3D;

// Models on the race course: bridges, fences, gates, bumpers and flags. Those that move are built around the origin.
namespace RaceToys {
void AddPlankBridge(MeshBuilder3D& toys, const Rect& box, int seed);
void AddFences(MeshBuilder3D& toys, const RaceTrack::Piece& piece);
void AddStartGate(MeshBuilder3D& toys);
void AddHub(MeshBuilder3D& toys, Vec2 center, int sweeper);
void AddGateWall(MeshBuilder3D& toys, const RaceTrack::Gate& gate);
void AddFinishLine(MeshBuilder3D& toys);
void AddCheckpointFlags(MeshBuilder3D& toys, const RaceTrack::Checkpoint& checkpoint);

MeshBuilder3D StartBar();   // blocks the way until the start
MeshBuilder3D FinishArch(); // balloons and a banner around the finish line
MeshBuilder3D SweeperArm(int sweeper, int bars);
MeshBuilder3D Door();
MeshBuilder3D Bumper();
MeshBuilder3D Boulder();
} // namespace RaceToys
