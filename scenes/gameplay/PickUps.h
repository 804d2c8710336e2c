#pragma once

namespace engine {
class Templates;
}

namespace scenes {

constexpr int bossPrize = 150, bonusPrize = 100;  // coins above the finish of boss and bonus levels

// "Coin", "Boost arrow", "Mission pick-up", "Midas ring", "Letter", "Chest room key"
void AddPickUpTemplates(engine::Templates& list);

}  // namespace scenes
