#pragma once
#include "base/Event.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "game/common/helpers/BaseSceneManager.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/run/ballskins/SkinData.h"

namespace game {

// Shows the ball's skin: the player's choice, or that of the level's theme. Scenes with a ball shop add the derived
// SkinManager, which also manages the balls of the open shop.
class BallDresser : public BaseSceneManager<BallDresser> {
 public:
  inline static Event<SkinData*> OnSkinUnlocked;         // raised by SkinData::Unlock
  inline static Event<const SkinData*> OnMCSkinChanged;  // null while the theme has its own skin

  Ref<Transform> skinMeshRoot;  // set in the scene

  int currentSkin = 0;
  int currentSkinPlatform = 0;      // id of the splats, chosen in the older menu, see SkinManager
  Ref<GameObject> currentMeshSkin;  // the ball's current body

  const SkinData* GetSkinData() const;  // of `currentSkin`
  void SetBetterSkin(int id);  // shows this skin, but does not store it; shows the usual ball for an unknown id
  bool ApplyThemeSkin(const Template& skin);  // shows `skin` in place of the player's; false if either is missing
  void ClearThemeSkin();

  // The first ball of a new player; 0: the usual one.
  static int StartingSkinId() { return Preferences::GetInt(PlayerPrefsKeys::SKIN_STARTING, 0); }

 protected:
  void OnCreated() override;
  void OnStart() override;

 private:
  void UnlockFormerFeats();
  void ChooseStartingSkin();
  void DressBall(const Template& skin, const Pose& localPose);

  Ref<GameObject> selectedMeshSkin_;  // the chosen skin, hidden while the theme has its own
  Template themeSkinPrefab_;
  bool isFirstLaunch_ = false;
};

}  // namespace game
