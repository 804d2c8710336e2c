#pragma once
#include <cstdint>
#include <vector>

#include "base/Event.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "game/common/helpers/BaseSceneManager.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/run/skins/SkinData.h"

namespace game {
class Skin;
class SkinParent;

// The look of a type of balls in the shop.
struct SkinRarityUIComponentsBySkinType {
  ESkinType SkinType = ESkinType::CURRENCY;
  std::string BackgroundSprite = {};
  Color SelectionColor = {0, 0, 0, 0};
};

// Shows the ball's skin: the player's choice, or that of the level's theme. While the shop is open, also manages its
// balls.
class SkinManager : public BaseSceneManager<SkinManager> {
 public:
  inline static Event<SkinData*> OnSkinUnlocked;
  inline static Event<const SkinData*> OnMCSkinChanged;  // null while the theme has its own skin

  Ref<Transform> skinMeshRoot;  // set in the scene

  int currentSkin = 0;
  int currentSkinPlatform = 0, currentSkinColumn = 0;  // ids of the splats and the trunk, chosen in SideScrollPanel
  Ref<GameObject> currentMeshSkin;                     // the ball's current body

  const SkinData* GetSkinData() const;  // of `currentSkin`
  void SetBetterSkin(int id);  // shows this skin, but does not store it; shows the usual ball for an unknown id
  bool ApplyThemeSkin(const Template& skin);  // shows `skin` in place of the player's; false if either is missing
  void ClearThemeSkin();
  bool EquipRewardSkin(SkinData* skin);  // returns false if the player does not own the ball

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
  Ref<Material> columnMat;                             // of the trunk
  Ref<Material> CustomMaterial, CustomMaterialNormal;  // looks of the trunk: for id 0, and for other ids

  // ---- for rewards; null if there is no such ball ----
  static SkinData* GetRandomLockedSkinDataByType(ESkinType type);

  // The first ball of a new player; 0: the usual one.
  static int StartingSkinId() { return Preferences::GetInt(PlayerPrefsKeys::SKIN_STARTING, 0); }

  // ---- for callers outside this game ----
  void SetSkinColumn(int id);
  void SetSkinPlatform(int id);
  void PreviewSplash(int id) { SetSkinPlatform(id); }
  static SkinData* GetSkinDataByAchievementID(int feat);

 private:
  void OnCreated() override;
  void OnStart() override;
  void UnlockFormerFeats();
  void ChooseStartingSkin();
  void OnFrame() override;
  void CreateCells(ESkinType type, const Template& cell);
  void DressBall(const Template& skin, const Pose& localPose);

  Ref<GameObject> selectedMeshSkin_;  // the chosen skin, hidden while the theme has its own
  Template themeSkinPrefab_;
  bool isFirstLaunch_ = false;
  bool skinContainerInitialized_ = false, isShopOpen_ = false;
  bool hidedMissions_ = false;
  std::int64_t rVClickDateTime_ = 0;  // Unix seconds
  double toldAt_ = 0;                 // time of the last update, in Clock::ForegroundTime
};

}  // namespace game
