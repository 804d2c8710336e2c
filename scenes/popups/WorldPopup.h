#pragma once

namespace engine {
class Templates;
}

namespace scenes {

// What the player hears when he has left the last island behind: from now on he fills countries.
void AddWorldPopup(engine::Templates& templates);

}  // namespace scenes
