#pragma once
#include "engine/tween/Tween.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Decides what is in the chests of the map, and presents each when the player gets there. One that was neither opened
// nor declined is presented again whenever the player comes home, until the next chest is reached. Then comes the prize
// of a finished word hunt.
class ChestRoadManager : public SingletonMB<ChestRoadManager> {
 public:
  Ref<GameObject> playButton, clickBlocker;  // placed by the author; the blocker covers the map while a chest is there

  static bool HasSkinToGive();
  static bool IsCoinChest(int levelIndex, bool claimed);  // else it has a ball
  static bool IsFirstChest();
  static bool IsFree(int levelIndex);  // the chest of this level needs no video: only a player's first one
  static bool IsDeclinedChest(int levelIndex);
  static int DueLevel();   // of the chest that waits for the player, from 0; -1: none
  static bool IsAnyDue();  // such a chest, or the prize of a word hunt; other news wait for both

  void ShowChest(int levelIndex);  // when the ball lands beside it
  void TryShowPendingChest();      // the one of DueLevel, on the map
  void TryShowEventChest();        // the prize of a word hunt
  void TryShowAtHome();            // in a country: the last chest of the map, else the prize of a word hunt
  // A chest that was closed without an answer is due again: the player has come home, or taps a level.
  void OfferAgain() { putOffLevel_ = -1; }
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
  static bool IsPlayerAtHome();
  bool IsPresenting() const { return presentingLevel_ >= 0 || presentingEventChest_; }

  int presentingLevel_ = -1;
  int putOffLevel_ = -1;  // its chest was closed without an answer: see OfferAgain
  bool presentingEventChest_ = false;
  Playback waiting_;  // for the ball
};

}  // namespace game
