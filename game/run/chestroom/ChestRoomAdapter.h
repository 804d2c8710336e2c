#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class ChestRoomCoinRewardEffect;
class ChestRoomView;

struct RewardInfo {
  int amount = 0;                                                  // coins
  std::string sprite = {};                                         // empty: only the amount is shown
  bool IsCounted() const { return amount > 1 || sprite.empty(); }  // false: a single item, shown without a number
  static const base::Record& Fields();
};

// The chest room, which opens for three keys. Each key opens one chest. When all keys are used, a video brings new
// ones. Keys that are left when all chests are open wait for the next room. Placed in the popup "chest-room", or hidden
// in the scene.
class ChestRoomAdapter : public SingletonMB<ChestRoomAdapter> {
 public:
  static bool IsForPlayer();  // the tuning has chest rooms, and the player has reached the first level with keys
  static bool IsInAB();       // IsForPlayer, and the current level is an ordinary one: only these have keys

  Ref<ChestRoomView> chestRoomView;
  Ref<ChestRoomCoinRewardEffect> coins;  // null: coins are paid without an animation
  Ref<Button> rvButton, noThanksButton;  // shown when all keys are used
  std::vector<RewardInfo> defaultRewards;
  RewardInfo defaultBestReward;
  // Delay before the player can leave: with a loaded video, and without one.
  float secondsToNoThanks = 3, secondsWithoutVideo = 3;

  void Show(std::function<void()> callback);  // `callback` runs when the player has left
  const RewardInfo& BestReward() const { return defaultBestReward; }
  RewardInfo CollectReward();  // pays the reward of the next chest before it returns
  // Call when a chest shows its reward. Offers more keys if none is left, and leaves after the last chest.
  void OnChestOpened();
  void ShowButtons();  // called by OnChestOpened when all keys are used
  void HideButtons();
  void OnRVClicked();
  void Hide();  // call when the player leaves the room

  // ---- for callers outside this game ----
  std::optional<RewardInfo> NextReward() const;  // of the next chest

 private:
  void UseOtherKeys();  // uses keys left from an earlier visit; without any, offers a video
  void OnCreated() override;
  void OnStart() override;
  void OnDisabled() override;
  void OfferVideo();  // offers more keys for a video
  void SetInteractable(bool interactable);

  std::vector<RewardInfo> rewardsLeft_;
  std::function<void()> callback_;
  Turn presentation_;
  bool offersKeys_ = false;  // the buttons are shown
  bool isWatching_ = false;
  Playback waiting_;
};

}  // namespace game
