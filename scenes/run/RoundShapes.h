#pragma once
#include <span>
#include <vector>

#include "game/parts/meshes/SimpleMesh.h"

namespace scenes {

// Makes a small object of a run: turns an outline round the Z axis. Each point is a radius and a depth, from front to
// back.
game::SimpleMesh Turned(std::span<const base::Vec2> outline, int sides);

// The same round the vertical axis, for objects that stand on a ring. The outline goes from the foot to the tip.
game::SimpleMesh Knob(const std::vector<base::Vec2>& outline, int sides = 10);

engine::Mesh& MakeMesh(const char* name,
                       const game::SimpleMesh& body);  // a new mesh, which lives until Destroy is called

}  // namespace scenes
