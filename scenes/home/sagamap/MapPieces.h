#pragma once
#include "base/Ref.h"

namespace engine {
class Animator;
class GameObject;
class Material;
class Particles;
class Transform;
}  // namespace engine

// The visible parts of the map. MapScene.cpp creates them and gives them to the components of game/home/sagamap/,
// which show, hide and move them. The origin of each piece is on the ground.
namespace scenes {
using base::Ref;

// Water, islands and the clouds at the horizon. They follow the main camera along the path. Returns the water's
// material: "_ColorFade" fades from "_OldColor" to "_NewColor".
engine::Material& AddMapSurroundings(engine::GameObject& map);

// A level on the path. Its number is drawn `numberHeight` above the ground.
inline constexpr float numberHeight = 0.44f;
struct LevelPieces {
  Ref<engine::GameObject> selected, unlocked, locked;  // its token; exactly one is active
  Ref<engine::GameObject> padlock;                     // shown on a locked level
  // Replaces the padlock when the player reaches the level. Has the trigger "Unlock".
  Ref<engine::Animator> openingPadlock;
  Ref<engine::Particles> chosen;  // plays when the level is selected

  // Objects beside the level, towards the middle of the island, at local X > 0. For levels on the right they move to
  // -X.
  Ref<engine::GameObject> bonus, boss;  // platforms of the bonus or boss level that belongs to it; both can be tapped
  Ref<engine::GameObject> chest;        // the empty place for a chest
  // Parent of all sights, such as windmills. Where the map has no zones yet (see SagaMapZoningManager), every fourth
  // level shows a sight if nothing else is there.
  Ref<engine::Transform> sights;

  Ref<engine::GameObject> raceStart, raceFinish;  // lines across the path
};
LevelPieces AddLevelPieces(engine::GameObject& level);

// A chest beside a level. The caller shows one of its three objects: `ball`, `closedCoins` or `openedCoins`.
struct ChestPieces {
  // Turns the lid of `ball`: at once in the states "Closed" and "Opened", and slowly in the state "Opening".
  Ref<engine::Animator> lid;
  Ref<engine::GameObject> ball;                      // the chest that contains a new ball
  Ref<engine::GameObject> closedCoins, openedCoins;  // the chest that contains coins
};
ChestPieces AddChest(engine::GameObject& place);

// A windmill or another sight; see `MapSight`.
engine::GameObject& AddMapSight(engine::GameObject& parent, int sight);

// A cloud over the map, about 4 wide at size 1.
engine::GameObject& AddMapCloud(engine::GameObject& parent, float size);

}  // namespace scenes
