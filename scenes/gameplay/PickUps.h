#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddPickUpTemplates(engine::Templates& list);  // "Coin", "Boost arrow", "Mission pick-up", "Midas ring"

}  // namespace scenes
