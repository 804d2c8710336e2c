#pragma once

namespace engine {
class GameObject;
class Templates;
}  // namespace engine

namespace scenes {

void AddFullMapTemplate(engine::Templates& list);  // the map of the world, while it is open
void AddFullMap(engine::GameObject& parent);       // what opens it: always awake

}  // namespace scenes
