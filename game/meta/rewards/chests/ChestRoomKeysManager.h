#pragma once
#include <functional>

#include "base/Event.h"
#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {
class ChestRoomAdapter;

// The keys that are found in levels, and the room that they open. A key counts when its level is won.
class ChestRoomKeysManager : public SingletonMB<ChestRoomKeysManager>, public SurvivesLevelChange {
 public:
  static constexpr const char* popup = "chest-room";
  Ref<ChestRoomAdapter> room;  // in the popup, or in a scene without it, where it may be inactive; none: the one there
  Template chestRoomPanel;     // for a scene that has neither
  int keysNeededToOpen = 3;
  int levelsWithoutKey = 0;  // after a level in which the player has found a key, so many levels have none
  Event<> onKeyCollected;

  static int KeysCount();  // that count
  static void SetKeysCount(int keys);
  static int LastCollectedKey();  // in which level, from 0
  static void SetLastCollectedKey(int level);
  static int LevelsToWait() { return KeysCount() == 1 ? 1 : 2; }
  int CurrentKeys() const;  // with the one that does not count yet
  bool HasEnoughKey() const { return KeysCount() >= keysNeededToOpen; }
  bool CanOpenChestRoom() const { return HasEnoughKey(); }
  bool ShouldSpawnKey(int level) const;  // from 0
  void ComputeKeyCollected(int level);

  void CommitPendingKeys();
  static void DiscardPendingKeys() { pendingKeys = 0; }
  void KeyCollected();      // one that counts at once
  void AddKeys(int count);  // for a video
  void UseKey();            // for a chest
  // Calls back once: when the player leaves the room, or at once when there are too few keys. Not when he is taken to
  // another scene.
  void TryOpenChestRoom(std::function<void()> onClose);

  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::ChestRoom; }
  void SuspendForLevelTransition() override { HidePanel(); }

 private:
  void OnCreated() override;
  void FindRoom();
  void ShowPanel(std::function<void()> leave);
  void HidePanel();

  Ref<GameObject> panel_;                                  // the room that lies in no popup
  inline static int pendingKeys = 0, pendingKeyLevel = 0;  // outlive the scene
};

}  // namespace game
