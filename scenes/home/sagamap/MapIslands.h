#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// The islands along the path, with trees and small neighbours. MapCoast.h has their outlines. The islands repeat after
// twenty levels. Their material is "land", that of their second submesh "ground".
void MakeIslands();                                        // makes them on another thread, ahead of their use
engine::Mesh& IslandMesh(int island, bool isFar = false);  // makes the mesh now if it does not exist yet
float IslandStart(int island);                             // the mesh's place along Z
float IslandCoast(int island);                             // where the player reaches the island, along Z
int IslandAt(float z);                                     // the island at `z`, or the last one before it

}  // namespace scenes
