#pragma once

namespace engine {
class GameObject;
class Templates;
}  // namespace engine

namespace scenes {

void AddFullMapTemplate(engine::Templates& list);  // the world map, while it is open
void AddFullMap(engine::GameObject& parent);       // opens the map; always active

}  // namespace scenes
