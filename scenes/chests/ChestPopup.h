#pragma once

namespace engine {
class Button;
class GameObject;
class Rect;
class Templates;
}  // namespace engine

// The chests of the map, when the player opens them.
namespace scenes {

void AddChestPopup(engine::Templates& templates);
void AddChestsOnMap(engine::GameObject& home, engine::Rect& screen, engine::Button& play);

}  // namespace scenes
