#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddPickUpTemplates(engine::Templates& list);  // "Coin" and "Boost arrow"

}  // namespace scenes
