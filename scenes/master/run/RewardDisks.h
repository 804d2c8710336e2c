#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddRewardDisks(engine::Templates& list);  // "Luck disk", with the wheel, and "Skill disk"

}  // namespace scenes
