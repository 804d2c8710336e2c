#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddBoosterPopup(engine::Templates& templates);  // three bubbles over the first rings

}  // namespace scenes
