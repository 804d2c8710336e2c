#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddRevivePopup(engine::Templates& templates);  // after a failed run

}  // namespace scenes
