#pragma once

namespace engine {
class GameObject;
class Templates;
}  // namespace engine

namespace scenes {

void AddFullMapTemplate(engine::Templates& list);  // the objects of the open world map
void AddFullMap(engine::GameObject& parent);       // the component that creates these objects when the map is opened

}  // namespace scenes
