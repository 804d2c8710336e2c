#pragma once
#include "game/Game.h"

namespace engine {
class Templates;
}
namespace game {
class colorSchemen;
}

namespace scenes {

void AddRunHud(engine::GameObject& object, game::Ref<game::colorSchemen> colours);  // what lies over a run
void AddHudTemplates(engine::Templates& templates);                                 // the texts that pop up in it

}  // namespace scenes
