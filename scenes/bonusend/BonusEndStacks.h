#pragma once

namespace engine {
class Templates;
}

namespace scenes {

// "Bonus end", "Bonus end race" and "Bonus end without multipliers": what lies below the finish; "Celebration".
void AddBonusEndTemplates(engine::Templates& list);

}  // namespace scenes
