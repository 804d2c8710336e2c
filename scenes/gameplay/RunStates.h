#pragma once

namespace scenes {

void AddRunStates();  // adds the states that driven runs can query in a level

}  // namespace scenes
