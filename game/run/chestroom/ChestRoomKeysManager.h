#pragma once
#include <functional>

#include "base/Event.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {
class ChestRoomAdapter;

// Counts the keys found in levels, and opens the chest room. A key counts when its level is won.
class ChestRoomKeysManager : public SingletonMB<ChestRoomKeysManager>, public SurvivesLevelChange {
 public:
  static constexpr const char* popup = GamePopupRequests::ChestRoom;
  // Null unless the popup is open. A scene without this popup either sets an inactive room, or the template of a room.
  Ref<ChestRoomAdapter> room;
  Template chestRoomPanel;
  int keysNeededToOpen = 3;
  int levelsWithoutKey = 0;  // number of levels without a key after a level in which the player has found one
  Event<> onKeyCollected;

  static int KeysCount();  // without keys of an unfinished level
  static void SetKeysCount(int keys);
  static int LastCollectedKey();  // index of the level in which the last key was found
  static void SetLastCollectedKey(int level);
  static int LevelsToWait() { return KeysCount() == 1 ? 1 : 2; }  // unused: `levelsWithoutKey` decides
  int CurrentKeys() const;                                        // including the key of this level
  bool HasEnoughKey() const { return KeysCount() >= keysNeededToOpen; }
  bool CanOpenChestRoom() const { return HasEnoughKey(); }
  bool ShouldSpawnKey(int level) const;  // `level`: index
  void ComputeKeyCollected(int level);   // call when the player takes a key; counts once the level is won

  void CommitPendingKeys();
  static void DiscardPendingKeys() { pendingKeys = 0; }
  void AddKeys(int count);  // call when the player has watched a video for keys
  void UseKey();            // removes one key; call when the key opens a chest
  // Calls `onClose` once: when the player leaves the room, or earlier if the room does not open, for example with too
  // few keys. Never calls it if the scene changes meanwhile.
  void TryOpenChestRoom(std::function<void()> onClose);

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::ChestRoom; }
  void SuspendForLevelTransition() override { HidePanel(); }
  void LevelWon() override { CommitPendingKeys(); }

  // ---- for callers outside this game ----
  void KeyCollected();  // adds a key that counts at once

 private:
  void OnCreated() override;
  void FindRoom();
  void ShowPanel(std::function<void()> leave);
  void HidePanel();

  Ref<GameObject> panel_;                                    // a room outside of a popup
  inline static OfPlayer<int> pendingKeys, pendingKeyLevel;  // outlive the scene
};

}  // namespace game
