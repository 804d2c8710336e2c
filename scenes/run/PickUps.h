#pragma once

namespace engine {
class Templates;
}

namespace scenes {

// How many coins the player gets for the prize above the finish of boss and bonus levels.
constexpr int bossPrize = 150, bonusPrize = 100;

// "Coin", "Boost arrow", "Mission pick-up", "Midas ring", "Letter", "Chest room key"; above the finish "Boss crown",
// "Boss thorns", "Bonus coins"
void AddPickUpTemplates(engine::Templates& list);

}  // namespace scenes
