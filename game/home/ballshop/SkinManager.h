#pragma once
#include <cstdint>
#include <vector>

#include "base/Event.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "game/common/helpers/BaseSceneManager.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/ballskins/SkinData.h"

namespace game {
class Skin;
class SkinParent;

// The look of a type of balls in the shop.
struct SkinRarityUIComponentsBySkinType {
  ESkinType SkinType = ESkinType::CURRENCY;
  std::string BackgroundSprite = {};
  Color SelectionColor = {0, 0, 0, 0};
};

// Dresses the ball, and manages the balls of the open shop. Levels know only the base class.
class SkinManager : public BaseSceneManager<SkinManager, BallDresser> {
 public:
  // ---- for rewards ----
  bool EquipRewardSkin(SkinData* skin);                            // returns false if the player does not own the ball
  static SkinData* GetRandomLockedSkinDataByType(ESkinType type);  // null if there is no such ball

  // ---- for the shop ----
  Template casualUiSkinItemPrefab, casualUiSkinItemRvPrefab;  // for usual balls, and for balls that cost videos
  std::vector<SkinRarityUIComponentsBySkinType> skinRarityUIComponentsBySkinTypes;  // the last entry of a type is used
  int BaseCoinCount = 0;                                                            // unused
  int m_RVTimerInMinutes = 30;  // delay between two videos for balls
  Event<Skin*> skinChanged;
  Ref<Skin> CurrentSelectedSkin, PreviousSelectedSkin;
  bool skinAutoSelected = false;  // the current ball was put on when the player won it, not chosen

  void OnSkinShopStatusChanged(bool open);
  void OnSkinPanelOpen();
  void OnSkinPanelClosed(bool tracking);
  void ReleaseShopUI();  // call when the shop's balls are destroyed
  void CreateSkins(ESkinType type);
  void CreateUnlockedEventSkins();  // adds the balls won in seasons to the page of ESkinType::ACHIEVEMENT
  void CreateRVSkins();
  void CheckSelectedSkin();  // marks the chosen ball in the shop
  void ChangeSkinSelection(Skin& skin);
  void StopSkinSelection();
  void SetCurrentSkinBetterSkin();
  void UpdateAllSkinDatas();
  Ref<SkinParent> GetSkinParentByType(ESkinType type) const;
  bool HasUnlockAllSkinsOfType(ESkinType type) const;
  std::vector<Ref<Skin>> GetLockedSkinByType(ESkinType type) const;
  SkinRarityUIComponentsBySkinType GetSkinRarityUIComponentsBySkinType(ESkinType type) const;

  // The delay until the next video for a ball. It continues while the program is closed.
  bool ShouldUpdateRVTimer = false;
  void LaunchRVTimer(bool start);
  void UpdateRVTimer();
  void ResetCurrentRVTimer();
  void CheckClickedRVTimer();  // continues with the stored time

  // ---- for SideScrollPanel, the older menu ----
  int currentSkinColumn = 0;                           // id of the trunk
  Ref<Material> columnMat;                             // of the trunk
  Ref<Material> CustomMaterial, CustomMaterialNormal;  // looks of the trunk: for id 0, and for other ids

  // ---- for callers outside this game ----
  void SetSkinColumn(int id);
  void SetSkinPlatform(int id);
  void PreviewSplash(int id) { SetSkinPlatform(id); }
  static SkinData* GetSkinDataByAchievementID(int feat);

 private:
  void OnStart() override;
  void OnFrame() override;
  void CreateCells(ESkinType type, const Template& cell);

  bool skinContainerInitialized_ = false, isShopOpen_ = false;
  bool hidedMissions_ = false;
  std::int64_t rVClickDateTime_ = 0;  // Unix seconds
  double toldAt_ = 0;                 // time of the last update, in Clock::ForegroundTime
};

}  // namespace game
