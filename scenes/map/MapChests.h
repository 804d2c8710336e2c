#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// Chests stand on the ground and look toward -Z. The lid turns about its own X axis, where it is hinged.
enum class MapChest { Wood, Violet };
engine::Mesh& ChestMesh(MapChest chest, bool isFull);  // without its lid; full of coins
engine::Mesh& LidMesh(MapChest chest);
inline constexpr base::Vec3 lidHinge{0, 0.60f, 0.40f};

}  // namespace scenes
