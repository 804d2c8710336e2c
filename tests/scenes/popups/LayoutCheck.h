#pragma once
#include <string>
#include <vector>

#include "engine/scene/GameObject.h"

namespace scenes {

// Returns the faults of the visible interface below an object: texts larger than their areas, overlapping controls, and
// parts outside the safe area. Empty if there are none.
std::vector<std::string> FindLayoutFaults(const engine::GameObject& root);

}  // namespace scenes
