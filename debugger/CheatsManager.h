#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class mc;
}  // namespace game

namespace debugger {
using namespace game;

// What testers do most, at the top of the debug screen. Other pages use its commands, too.
class CheatsManager : public SingletonMB<CheatsManager> {
 public:
  static int GetCurrentLevel();     // counts from 0
  static void SetLevel(int level);  // every level up to this one opens; never below the first
  static void AddLevel(int amount);
  static void AutoPlay();      // begins the level, and lets it play itself or not
  static void EndLevel();      // begins the level, and wins it
  static void Reload();        // the level that is open, or the map
  static void TakePictures();  // of what is behind the debug screen; see ScreenShotMaker
  static void CloseDebugger();
  static Ref<mc> Ball();  // in the level that is open; none on the map, where one may wait for the next level

 private:
  void OnCreated() override;
  void AddCheats();
  static void InLevel(void (*act)());
  static Routine WhenReady(void (*act)());
  bool initialized_ = false;
};

}  // namespace debugger
