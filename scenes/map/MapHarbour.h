#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

engine::Mesh& HarbourMesh();  // the start of the path: a jetty, and the boat that brought the player

}  // namespace scenes
