#pragma once

namespace engine {
class Templates;
}

namespace scenes {

// "Bonus end", "Bonus end race" and "Bonus end without multipliers", the parts below the finish; and "Celebration".
void AddBonusEndTemplates(engine::Templates& list);

}  // namespace scenes
