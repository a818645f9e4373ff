#pragma once

class MeshBuilder3D;

// Stones and plants on the edges of the round island, the same in every match.
namespace SumoArenaPlants {
// Plain stones around the outermost ring, used when no rim model ships.
void AddRimBlocks(MeshBuilder3D& builder, float radius);
// Plants on the edge of a ring. Shipped models grow on the outermost ring only. Without models, simpler plants grow on
// the next rings too.
void AddFoliage(MeshBuilder3D& builder, int ring, float radius);
} // namespace SumoArenaPlants
