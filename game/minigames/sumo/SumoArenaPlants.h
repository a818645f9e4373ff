#pragma once

class MeshBuilder3D;

// The stones and plants on the edges of the round island, always the same ones.
namespace SumoArenaPlants {
// Plain stones around the outermost ring, where no modelled rim ships.
void AddRimBlocks(MeshBuilder3D& builder, float radius);
// With the models that ship on the outermost ring alone, else with simpler ones on its neighbours too.
void AddFoliage(MeshBuilder3D& builder, int ring, float radius);
} // namespace SumoArenaPlants
