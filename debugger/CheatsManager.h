#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class mc;
}  // namespace game

namespace debugger {
using namespace game;

// The commands that testers use most, at the top of the debug screen. Other pages use them, too.
class CheatsManager : public SingletonMB<CheatsManager> {
 public:
  // Levels count from 0. SetLevel makes `level` the player's newest level, and locks all later ones.
  static int GetCurrentLevel();
  static void SetLevel(int level);
  static void AddLevel(int amount);
  static void AutoPlay();      // begins the level, and switches the autoplayer on or off
  static void EndLevel();      // begins the level and wins it
  static void Reload();        // reloads the open level or the map
  static void TakePictures();  // closes the debug screen and takes pictures for app stores
  static void CloseDebugger();
  static Ref<mc> Ball();  // in the open level; null on the map, even if a ball waits there for the next level

 private:
  void OnCreated() override;
  void AddCheats();
  static void InLevel(void (*act)());
  static Routine WhenReady(void (*act)());
  bool initialized_ = false;
};

}  // namespace debugger
