#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddWinPopup(engine::Templates& templates);  // shown after a won level

}  // namespace scenes
