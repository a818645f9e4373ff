#pragma once

class MeshBuilder3D;

// Adds stones and plants to the edges of the round island, the same in every match.
namespace SumoArenaPlants {
// Adds plain stones around the outermost ring, for when there is no model of the rim.
void AddRimBlocks(MeshBuilder3D& builder, float radius);
// Adds plants to the edge of a ring. Plant models grow on the outermost ring only. Without models, simpler plants grow
// on the next rings too.
void AddFoliage(MeshBuilder3D& builder, int ring, float radius);
} // namespace SumoArenaPlants
