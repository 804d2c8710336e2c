#pragma once
#include <cstdint>
#include <vector>

#include "base/Event.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/meta/rewards/skins/SkinData.h"

namespace game {
class Skin;
class SkinParent;

// How the balls of a kind look in the shop, where their cells have pictures for it.
struct SkinRarityUIComponentsBySkinType {
  ESkinType SkinType = ESkinType::CURRENCY;
  std::string BackgroundSprite = {};
  Color SelectionColor = {0, 0, 0, 0};
};

// Dresses the ball in the skin that the player has chosen, or in that of the level's theme. While the shop is open, it
// also knows the balls there.
class SkinManager : public BaseSceneManager<SkinManager> {
 public:
  inline static Event<SkinData*> OnSkinUnlocked;
  inline static Event<const SkinData*> OnMCSkinChanged;  // none while the theme has its own

  Ref<Transform> skinMeshRoot;  // placed by the author

  int currentSkin = 0;
  int currentSkinPlatform = 0, currentSkinColumn = 0;  // splats and trunk, chosen in the older menu
  Ref<GameObject> currentMeshSkin;                     // the ball's body as it is now

  const SkinData* GetSkinData() const;  // of the current skin
  void SetBetterSkin(int id);
  bool ApplyThemeSkin(const Template& skin);  // worn while a level has it; false when there is no ball to dress
  void ClearThemeSkin();
  bool EquipRewardSkin(SkinData* skin);  // false, and nothing happens, when the player does not have it

  // ---- the shop, for its parts ----
  Template casualUiSkinItemPrefab, casualUiSkinItemRvPrefab;  // placed by the author: a ball, one for videos
  std::vector<SkinRarityUIComponentsBySkinType> skinRarityUIComponentsBySkinTypes;  // the last one of a kind counts
  int BaseCoinCount = 0;                                                            // for tuning
  int m_RVTimerInMinutes = 30;  // from one video for a ball to the next
  Event<Skin*> skinChanged;
  Ref<Skin> CurrentSelectedSkin, PreviousSelectedSkin;
  bool skinAutoSelected = false;  // the ball that he wears was put on by a lottery

  void OnSkinShopStatusChanged(bool open);
  void OnSkinPanelOpen();
  void OnSkinPanelClosed(bool tracking);
  void ReleaseShopUI();  // its balls are gone
  void CreateSkins(ESkinType type);
  void CreateUnlockedEventSkins();  // beside those for feats
  void CreateRVSkins();
  void CheckSelectedSkin();  // finds the one that is worn
  void ChangeSkinSelection(Skin& skin);
  void StopSkinSelection();
  void SetCurrentSkinBetterSkin();
  void UpdateAllSkinDatas();
  Ref<SkinParent> GetSkinParentByType(ESkinType type) const;
  bool HasUnlockAllSkinsOfType(ESkinType type) const;
  std::vector<Ref<Skin>> GetLockedSkinByType(ESkinType type) const;
  SkinRarityUIComponentsBySkinType GetSkinRarityUIComponentsBySkinType(ESkinType type) const;

  // Until the next video for a ball; goes on when the game is closed.
  bool ShouldUpdateRVTimer = false;
  void LaunchRVTimer(bool start);
  void UpdateRVTimer();
  void ResetCurrentRVTimer();
  void CheckClickedRVTimer();  // goes on with what is stored

  // ---- the older menu ----
  Ref<Material> columnMat;                             // the trunk's
  Ref<Material> CustomMaterial, CustomMaterialNormal;  // how it looks without a skin, and with one
  void SetSkinColumn(int id);
  void SetSkinPlatform(int id);
  void PreviewSplash(int id) { SetSkinPlatform(id); }

  // ---- for rewards; none when there is no such ball ----
  static SkinData* GetRandomLockedSkinDataByType(ESkinType type);
  static SkinData* GetSkinDataByAchievementID(int feat);

  // Which ball a new player got, 0 for the usual one.
  static int StartingSkinId() { return Preferences::GetInt(PlayerPrefsKeys::SKIN_STARTING, 0); }

 private:
  void OnCreated() override;
  void OnStart() override;
  void UnlockFormerFeats();
  void ChooseStartingSkin();
  void OnFrame() override;
  void CreateCells(ESkinType type, const Template& cell);
  void DressBall(const Template& skin, const Pose& localPose);

  Ref<GameObject> selectedMeshSkin_;  // the chosen one, hidden while the theme has its own
  Template themeSkinPrefab_;
  bool isFirstLaunch_ = false;
  bool skinContainerInitialized_ = false, isShopOpen_ = false;
  bool hidedMissions_ = false;
  std::int64_t rVClickDateTime_ = 0;  // Unix seconds
  double toldAt_ = 0;                 // when the buttons heard of it; it goes on while a calm screen stands still
};

}  // namespace game
