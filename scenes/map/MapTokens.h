#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// The round stones on which the levels stand, made once each.
enum class MapToken { Done, Current, Locked, Bonus, Boss };
engine::Mesh& TokenMesh(MapToken token);

engine::Mesh& PadlockMesh();
engine::Mesh& RaceLineMesh(bool isFinish);  // across the path, along X

}  // namespace scenes
