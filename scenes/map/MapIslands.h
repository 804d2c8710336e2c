#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// The islands along the path, with their path, trees and small neighbours; see GroundOf. They come again after twenty
// levels. Their material is "land", that of their second part "ground".
void MakeIslands();  // on another thread, so that all are there when they are needed
engine::Mesh& IslandMesh(int island, bool isFar = false);  // made now when it is not there yet
float IslandStart(int island);                             // where its mesh stands along Z
float IslandCoast(int island);                             // where one comes to it
int IslandAt(float z);                                     // the one there, or the last one before it

}  // namespace scenes
