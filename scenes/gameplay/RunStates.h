#pragma once

namespace scenes {

void AddRunStates();  // what driven runs can ask a level for

}  // namespace scenes
