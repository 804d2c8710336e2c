#pragma once

namespace engine {
class GameObject;
class Rect;
class Scene;
class Templates;
}  // namespace engine

namespace scenes {

// The letters and keys of a level: who puts them there, and what the HUD shows of them.
void AddCollections(engine::Scene& scene, engine::GameObject& hud);
void AddChestRoomPopup(engine::Templates& templates);

// The season's hunt for words.
void AddHuntPopups(engine::Templates& templates);
void AddHuntButton(engine::Rect& column);  // seen during the season

}  // namespace scenes
