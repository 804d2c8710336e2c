#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class ChestRoomCoinRewardEffect;
class ChestRoomView;

struct RewardInfo {
  int amount = 0;                                                  // coins
  std::string sprite = {};                                         // none: only the amount
  bool IsCounted() const { return amount > 1 || sprite.empty(); }  // else it is a single thing, without a number
  static const base::Record& Fields();
};

// The room that three keys open: each key opens one chest. When none is left, a video brings new ones. It lies in the
// popup "chest-room", or in the scene, where it is hidden until somebody opens it.
class ChestRoomAdapter : public SingletonMB<ChestRoomAdapter> {
 public:
  static bool IsForPlayer();  // there is a room, and he has come far enough for keys
  static bool IsInAB();       // and they belong to the present level

  Ref<ChestRoomView> chestRoomView;
  Ref<ChestRoomCoinRewardEffect> coins;  // none: they come unseen
  Ref<Button> rvButton, noThanksButton;  // when the keys run out
  std::vector<RewardInfo> defaultRewards;
  RewardInfo defaultBestReward;
  float secondsToNoThanks = 3, secondsWithoutVideo = 3;  // until the player may leave; while no video has loaded

  void Show(std::function<void()> callback);  // called once the player has left
  const RewardInfo& BestReward() const { return defaultBestReward; }
  std::optional<RewardInfo> NextReward() const;  // of the next chest
  RewardInfo CollectReward();                    // of the next chest; it belongs to the player when this returns
  void OnChestOpened();                          // and its reward was seen
  void ShowButtons();                            // no key is left
  void HideButtons();
  void OnRVClicked();
  void Hide();  // the player leaves

 private:
  void UseOtherKeys();
  void OnCreated() override;
  void OnStart() override;
  void OnDisabled() override;
  void OfferVideo();  // for more keys
  void SetInteractable(bool interactable);

  std::vector<RewardInfo> rewardsLeft_;
  std::function<void()> callback_;
  Turn presentation_;
  bool offersKeys_ = false;  // its buttons are there
  bool isWatching_ = false;
  Playback waiting_;
};

}  // namespace game
