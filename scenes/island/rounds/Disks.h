#pragma once
#include <array>
#include <vector>

#include "game/island/rounds/ChunkGenerator.h"

namespace scenes {

// The disks of the second mode's tower.
void AddDiskTemplates(engine::Templates& list);
std::array<std::vector<engine::Template>, game::ChunkGenerator::PoolCount> DiskPools();

engine::Material& DiskMaterial();  // in the colours of the island
engine::Material& ObstacleMaterial();

}  // namespace scenes
