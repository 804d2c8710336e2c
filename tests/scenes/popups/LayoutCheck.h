#pragma once
#include <string>
#include <vector>

#include "engine/scene/GameObject.h"

namespace scenes {

// What is wrong with the visible interface below an object: texts larger than their areas, controls over each other,
// anything outside the part of the screen that is free of notches. Empty when all is well.
std::vector<std::string> FindLayoutFaults(const engine::GameObject& root);

}  // namespace scenes
