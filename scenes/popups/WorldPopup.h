#pragma once

namespace engine {
class Templates;
}

namespace scenes {

// Shown when the player has passed the last island: from now on the levels fill countries.
void AddWorldPopup(engine::Templates& templates);

}  // namespace scenes
