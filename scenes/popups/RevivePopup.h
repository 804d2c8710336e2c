#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddRevivePopup(engine::Templates& templates);  // shown after a failed run

}  // namespace scenes
