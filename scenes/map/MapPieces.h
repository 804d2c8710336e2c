#pragma once
#include "base/Ref.h"

namespace engine {
class Animator;
class GameObject;
class Material;
class Particles;
class Transform;
}  // namespace engine

// What is seen of the map. MapScene.cpp places these pieces and gives them their rules: it shows and hides them, turns
// them, and moves the levels along the path of MapPath.h. Each piece stands on its object's origin, the ground.
namespace scenes {
using base::Ref;

// Water, islands and light. They follow the main camera along the path by themselves. The material is the water's:
// "_LevelNumber" is the highest level reached, and it fades from "_OldColor" to "_NewColor" with "_ColorFade".
engine::Material& AddMapSurroundings(engine::GameObject& map);

// A level on the path. Its number is drawn over it, `numberHeight` above the ground.
inline constexpr float numberHeight = 0.44f;
struct LevelPieces {
  Ref<engine::GameObject> selected, unlocked, locked;  // its token; one of them is active
  Ref<engine::GameObject> padlock;                     // on a locked one
  Ref<engine::Animator> openingPadlock;  // in its place when the player gets here; has the trigger "Unlock"
  Ref<engine::Particles> chosen;         // plays when it is tapped

  // Beside it, toward the middle of the island, at local X > 0. They are moved to -X for levels on the right.
  Ref<engine::GameObject> bonus, boss;  // platforms of the extra level that comes with it; each can be tapped
  Ref<engine::GameObject> chest;        // the place of a chest, with nothing on it
  Ref<engine::Transform> sights;        // its children stand at every fourth level, one after the other

  Ref<engine::GameObject> raceStart, raceFinish;  // lines across the path
};
LevelPieces AddLevelPieces(engine::GameObject& level);

// A chest of either kind. Its lid moves with the states "Closed" and "Opened", and opens with "Opening".
struct ChestPieces {
  Ref<engine::Animator> lid;
  Ref<engine::GameObject> ball;                      // the box that holds a new ball
  Ref<engine::GameObject> closedCoins, openedCoins;  // the one with coins
};
ChestPieces AddChest(engine::GameObject& place);

// A windmill or the like, `MapSight` lists them.
engine::GameObject& AddMapSight(engine::GameObject& parent, int sight);

// One cloud over the map, about 5 wide at size 1.
engine::GameObject& AddMapCloud(engine::GameObject& parent, float size);

}  // namespace scenes
