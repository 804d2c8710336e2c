#pragma once
#include "base/Event.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"
#include "game/meta/rewards/SkinData.h"

namespace game {

// Dresses the ball in the skin that the player has chosen, or in that of the level's theme.
class SkinManager : public BaseSceneManager<SkinManager> {
 public:
  inline static Event<SkinData*> OnSkinUnlocked;
  inline static Event<const SkinData*> OnMCSkinChanged;  // none while the theme has its own

  Ref<Transform> m_SkinMeshRoot;  // placed by the author

  int currentSkin = 0;
  int currentSkinPlatform = 0;
  Ref<GameObject> m_CurrentMeshSkin;  // the ball's body as it is now

  const SkinData* GetSkinData() const;  // of the current skin
  void SetBetterSkin(int id);
  bool ApplyThemeSkin(const Template& skin);  // worn while a level has it; false when there is no ball to dress
  void ClearThemeSkin();
  bool EquipRewardSkin(SkinData* skin);  // false, and nothing happens, when the player does not have it

  // Which ball a new player got, 0 for the usual one.
  static int StartingSkinId() { return Preferences::GetInt("VTL_StartingSkinId", 0); }

 private:
  void OnCreated() override;
  void OnStart() override;
  void UnlockFormerFeats();
  void ChooseStartingSkin();
  void DressBall(const Template& skin, Vec3 scale);

  Ref<GameObject> m_SelectedMeshSkin;  // the chosen one, hidden while the theme has its own
  Template m_ThemeSkinPrefab;
  bool m_IsFirstLaunch = false;
};

}  // namespace game
