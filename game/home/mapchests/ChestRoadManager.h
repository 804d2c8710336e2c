#pragma once
#include "engine/tween/Tween.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Decides what the map's chests contain, and shows each chest when the player reaches it. A chest that was neither
// opened nor declined waits, and all later chests behind it. When the player returns home and a video can open the
// first of them, it is shown again, and after each opened chest the next one. The prize of a finished word hunt follows
// after the chests.
class ChestRoadManager : public SingletonMB<ChestRoadManager> {
 public:
  Ref<GameObject> playButton, clickBlocker;  // set in the scene; the blocker covers the map while a chest is shown

  static bool HasSkinToGive();
  // False: the chest has a ball. `claimed`: the player has opened it.
  static bool IsCoinChest(int levelIndex, bool claimed);
  static bool IsFirstChest();
  static bool IsFree(int levelIndex);  // true for the player's first chest, if it has a ball: it needs no video
  static bool IsDeclinedChest(int levelIndex);
  static int DueLevel();   // level of the chest that comes next, from 0; -1: none
  static bool IsAnyDue();  // true if a chest or the prize of a word hunt waits; other news then come later

  // Call when the ball lands beside the chest. If an earlier chest waits, shows that one instead.
  void ShowChest(int levelIndex);
  void TryShowPendingChest();  // the chest of DueLevel, on the map
  void TryShowEventChest();    // the prize of a word hunt
  void TryShowAtHome();        // on a country's home screen: the last chest of the map, or the prize of a word hunt
  // Call when the player returns home or taps a level: a chest that was closed without an answer is shown again.
  void OfferAgain() { putOffLevel_ = -1; }
  void SetPlayButtonVisibility(bool shown);  // false: also blocks touches on the map

  // Called by TrophiesRoadManager when the player has opened or declined the chest. The chest is not shown again.
  void OnChestUsed(bool declined);
  // Called when the popup is closed, whatever the answer: the player can continue.
  void OnChestReleased();
  void OnEventChestReleased();

  static bool IsPlayerAtHome();  // false while a country fills, and while the player chooses the next one

  // ---- for callers outside this game ----
  void OnChromeRewarded();  // makes the next chest free, and shows it if it already waits

 private:
  void OnStart() override;
  void OnSagaMapActiveChanged(bool active);
  void PutOffAfterLongBreak();
  bool IsPutOff(int level) const;
  void BlockMap(bool blocked);
  static void TellOtherNews();
  bool IsPresenting() const { return presentingLevel_ >= 0 || presentingEventChest_; }

  int presentingLevel_ = -1;
  int putOffLevel_ = -1;  // level whose chest is not shown for now
  int closedLevel_ = -1;  // level whose chest was shown last; it is shown again only if a video can open it
  bool presentingEventChest_ = false;
  Playback waiting_;  // until a chest or prize is shown
};

}  // namespace game
