#pragma once

namespace engine {
class GameObject;
class Scenes;
}  // namespace engine

namespace scenes {

// "NavBar": the bar at the bottom of the home screens, and the cloud that covers changes of scenes.
void AddNavBarScene(engine::Scenes& list);
void AddNavBar(engine::GameObject& object, bool everyTab = false);  // only the bar; see Tabs.h for everyTab

}  // namespace scenes
