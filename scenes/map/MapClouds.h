#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

engine::Mesh& CloudMesh();      // one, about 5 wide
engine::Mesh& HorizonClouds();  // a wide bank of them, for where the map ends

}  // namespace scenes
