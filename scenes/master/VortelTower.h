#pragma once

namespace engine {
class Scenes;
class Templates;
}  // namespace engine

namespace scenes {

void AddMasterMode(engine::Scenes& list, engine::Templates& templates);  // "VortelTower" and its templates

}  // namespace scenes
