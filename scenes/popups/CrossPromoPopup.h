#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddCrossPromoPopup(engine::Templates& templates);

}  // namespace scenes
