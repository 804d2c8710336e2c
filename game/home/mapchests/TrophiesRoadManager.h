#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "base/Record.h"
#include "base/Turn.h"
#include "game/common/Game.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {
class PopupHandle;
class SkinData;
class TrophyChestPanel;

// Rewards of chests, from "tables/rewards.json".
struct TrophyRoadRules {
  int m_CoinChestReward = 750;                          // if the player has all balls from chests
  std::vector<float> m_SkinClaimCoinGain = {100, 150};  // least and most coins that come with a ball
  static const TrophyRoadRules& Get();
  static const Record& Fields();
};

// Shows a chest in a popup: a chest of the map, with a new ball or coins, or the prize of a word hunt. The prize and
// the first chest of the map are free, other chests cost a video. The player receives the content when opening the
// chest, before it is shown.
class TrophiesRoadManager : public SingletonMB<TrophiesRoadManager>, public SurvivesLevelChange {
 public:
  static constexpr const char* popup = GamePopupRequests::TrophyChest;
  inline static OfPlayer<bool> IsFreeChest;  // the next chest is free

  // Set while the popup is open. A scene without the popup places it, inactive, and connects its buttons.
  Ref<TrophyChestPanel> panel;
  // For an animation that points at a chest. ReleaseWinPresentation stops it. Nothing in this game starts one.
  RoutineHandle pointerStep;

  // Return null if the chest cannot be shown, or is shown in the scene.
  std::shared_ptr<PopupHandle> ShowChestPopup();
  // `finished` is called when the popup is closed, but not if null is returned.
  std::shared_ptr<PopupHandle> ShowEventChestPopup(const std::function<void()>& finished = {});

  // Callbacks of the popup's buttons.
  void ClaimChest();
  void DeclineChest();
  void EquipSkin();
  void CloseTrophyRoadPanel();
  void ReleaseWinPresentation();  // call when the win is no longer shown

  // Shows a ball from the chest. `now`: the player owns the ball at once, otherwise only after UnlockShowedSkinRV.
  // `coins`: the coins that the chest has paid in addition.
  void UnlockSkin(SkinData& skin, bool now, int coins = 0);
  bool HasNewSkin() const;
  bool IsShownInScene() const;  // true if the panel is open as part of the scene, not as a popup

  // Closes the chest before the next level. A chest that was not opened is shown again on the map.
  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::TrophyRoad; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override { ResetForNewLevel(); }
  void ResetForNewLevel() { CloseTrophyRoadPanel(); }

  static bool EquipRewardSkin(SkinData* skin);  // false if the player does not own the ball

  // ---- for callers outside this game ----
  void UnlockShowedSkinRV();  // shows a video, which unlocks the shown ball

 private:
  std::shared_ptr<PopupHandle> Present(void (TrophiesRoadManager::*offer)());
  void ShowInScene();
  void DoChestOpening();
  void DoEventChestOpening();
  void ReleaseChestPopup();
  void GiveReward();
  void ClaimEventChest();

  bool isEventChest_ = false, isFirstChestFree_ = false;
  bool wantsChest_ = false;               // the player has asked for a video: the chest is never declined then
  bool isAnswered_ = false;               // opened or declined
  SkinData* lastUnlockedSkin_ = nullptr;  // from this chest
  std::function<void()> unlockSkinLater_;
  Turn presentation_;
};

}  // namespace game
