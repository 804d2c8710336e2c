#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

engine::Mesh& HarbourMesh();  // where the path begins: a jetty, and the boat that brought the player

}  // namespace scenes
