#pragma once
#include <span>
#include <vector>

#include "game/tower/mesh/SimpleMesh.h"

namespace scenes {

// For the small things of a run. Turns an outline of radius and depth round the Z axis. It runs from the front to the
// back.
game::SimpleMesh Turned(std::span<const base::Vec2> outline, int sides);

// The same upright, for what stands on a ring. The outline goes from its foot to its tip.
game::SimpleMesh Knob(const std::vector<base::Vec2>& outline, int sides = 10);

engine::Mesh& MakeMesh(const char* name, const game::SimpleMesh& body);  // ready to be drawn

}  // namespace scenes
