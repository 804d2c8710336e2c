#pragma once
#include "engine/tween/Tween.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Decides what is in the chests of the map, and presents each once when the player gets there. Then it presents the
// prize of a finished word hunt.
class ChestRoadManager : public SingletonMB<ChestRoadManager> {
 public:
  Ref<GameObject> playButton, clickBlocker;  // placed by the author; the blocker covers the map while a chest is there

  static bool HasSkinToGive();
  static bool IsCoinChest(int levelIndex, bool claimed);  // else it has a ball
  static bool IsFirstChest();
  static bool IsDeclinedChest(int levelIndex);
  static bool IsChestDue();  // at the newest level: it opens when the map is there
  static bool IsAnyDue();    // or the prize of a word hunt; other news wait for both

  void ShowChest(int levelIndex);  // when the ball lands beside it
  void TryShowPendingChest();      // at the newest level
  void TryShowEventChest();
  void SetPlayButtonVisibility(bool shown);  // off: the map takes no touches either
  void OnChromeRewarded();                   // the next chest is a gift

  // For the TrophiesRoadManager: the chest has been opened, or the player does not want it. Only then it is gone for
  // good.
  void OnChestUsed(bool declined);
  // Its popup is gone, whatever became of the chest: the player may go on.
  void OnChestReleased();
  void OnEventChestReleased();

 private:
  void OnStart() override;
  void OnSagaMapActiveChanged(bool active);
  void BlockMap(bool blocked);
  static void TellOtherNews();
  bool IsPresenting() const { return presentingLevel_ >= 0 || presentingEventChest_; }

  int presentingLevel_ = -1;
  int putOffLevel_ = -1;  // closed without an answer: comes again when the map does
  bool presentingEventChest_ = false;
  Playback waiting_;  // for the ball
};

}  // namespace game
