#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "base/Record.h"
#include "base/Turn.h"
#include "game/Game.h"
#include "game/flow/SurvivesLevelChange.h"
#include "game/kits/SingletonMB.h"

namespace game {
class PopupHandle;
class SkinData;
class TrophyChestPanel;

// What chests pay, in "tables/rewards.json".
struct TrophyRoadRules {
  int m_CoinChestReward = 750;                          // when the player has all balls
  std::vector<float> m_SkinClaimCoinGain = {100, 150};  // least and most that come with a ball
  static const TrophyRoadRules& Get();
  static const Record& Fields();
};

// Presents a chest in a popup: one of the map, with a new ball or coins, or the prize of a word hunt. The first one is
// free, others are opened for a video. What is in it belongs to the player as soon as he opens it, whatever happens to
// the game while it is shown.
class TrophiesRoadManager : public SingletonMB<TrophiesRoadManager>, public SurvivesLevelChange {
 public:
  static constexpr const char* popup = "trophy-chest";
  inline static bool IsFreeChest = false;  // the next one is a gift

  // While the popup is there; placed by the author, inactive, where the scene has no such popup. Then he also connects
  // its buttons.
  Ref<TrophyChestPanel> panel;
  RoutineHandle pointerStep;  // of who points at a chest while a win is shown; it ends with that

  // None when it cannot be shown, and for a chest that is shown in the scene.
  std::shared_ptr<PopupHandle> ShowChestPopup();
  std::shared_ptr<PopupHandle> ShowEventChestPopup(const std::function<void()>& finished = {});  // called when it ends

  // For the buttons of the popup.
  void ClaimChest();
  void DeclineChest();
  void EquipSkin();
  void CloseTrophyRoadPanel();
  void ReleaseWinPresentation();  // the win is no longer shown
  void UnlockShowedSkinRV();      // a video for the ball that is shown, when it is not his yet

  // Shows a ball that came out of the chest. Not now: it is his after UnlockShowedSkinRV.
  void UnlockSkin(SkinData& skin, bool now);
  bool HasNewSkin() const;
  bool IsShownInScene() const;  // without a popup

  // No chest lies over the next level: one that was not opened comes again with the map.
  LevelChangeOrder OrderAtLevelChange() const override { return LevelChangeOrder::TrophyRoad; }
  void SuspendForLevelTransition() override;
  void PrepareForNewLevel() override { ResetForNewLevel(); }
  void ResetForNewLevel() { CloseTrophyRoadPanel(); }

  static bool EquipRewardSkin(SkinData* skin);  // false when the player does not have it

 private:
  std::shared_ptr<PopupHandle> Present(void (TrophiesRoadManager::*offer)());
  void ShowInScene();
  void DoChestOpening();
  void DoEventChestOpening();
  void ReleaseChestPopup();
  void GiveReward();
  void ClaimEventChest();

  bool isEventChest_ = false, isFirstChestFree_ = false;
  bool wantsChest_ = false;               // he has asked for a video: then it is never declined
  bool isAnswered_ = false;               // opened or declined
  SkinData* lastUnlockedSkin_ = nullptr;  // out of this chest
  std::function<void()> unlockSkinLater_;
  Turn presentation_;
};

}  // namespace game
