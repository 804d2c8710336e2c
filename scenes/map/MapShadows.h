#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// The soft shadow of a thing that comes and goes, for the material "shadow". Islands throw their own. It lies along X:
// turn it away from the sun.
engine::Mesh& ShadowMesh(float radius, float height);

}  // namespace scenes
