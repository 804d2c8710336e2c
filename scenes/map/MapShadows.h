#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// The soft shadow of an object that can be hidden, for the material "shadow". Islands cast their own. The shadow lies
// along X: turn it away from the sun.
engine::Mesh& ShadowMesh(float radius, float height);

}  // namespace scenes
