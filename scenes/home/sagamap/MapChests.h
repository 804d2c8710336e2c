#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// Chests stand on the ground and face -Z. The lid turns about its own X axis, at the hinge.
enum class MapChest { Wood, Violet };
engine::Mesh& ChestMesh(MapChest chest, bool isFull);  // without the lid; `isFull`: full of coins
engine::Mesh& LidMesh(MapChest chest);
inline constexpr base::Vec3 lidHinge{0, 0.60f, 0.40f};

}  // namespace scenes
