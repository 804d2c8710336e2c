#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

engine::Mesh& CloudMesh();      // one cloud, about 4 wide
engine::Mesh& HorizonClouds();  // a wide bank of clouds at the map's horizon

}  // namespace scenes
