#pragma once

namespace engine {
class Templates;
}

namespace scenes {

// "Coin", "Boost arrow", "Mission pick-up", "Midas ring", "Letter", "Chest room key"; above the finish "Boss crown",
// "Boss thorns", "Bonus coins"
void AddPickUpTemplates(engine::Templates& list);

}  // namespace scenes
