#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddWinPopup(engine::Templates& templates);  // what follows a won level

}  // namespace scenes
