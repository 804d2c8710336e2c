#pragma once

namespace engine {
class Button;
class GameObject;
class Rect;
class Templates;
}  // namespace engine

// The popup for opening the map's chests, and the chests on the home screen.
namespace scenes {

void AddChestPopup(engine::Templates& templates);
void AddChestsOnMap(engine::GameObject& home, engine::Rect& screen, engine::Button& play);

}  // namespace scenes
