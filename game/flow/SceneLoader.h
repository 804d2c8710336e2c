#pragma once
#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
struct LevelScriptableObject;

// Leads from the map into levels and back.
class SceneLoader : public SingletonMB<SceneLoader> {
 public:
  inline static const LevelScriptableObject* SpecificLevelObject = nullptr;  // a level that was chosen by itself
  inline static Event<> LevelEnded;

  static bool IsGameplayPrewarming() { return false; }  // the level scene is being loaded ahead of its first use
  static bool IsSagaMap() { return true; }

  // The level is over: on to the map, to the world map, or straight into the next level.
  void LevelOver(bool shouldShowSagaMap, bool shouldShowWorldMap, bool shouldIgnoreUpdate);
};

}  // namespace game
