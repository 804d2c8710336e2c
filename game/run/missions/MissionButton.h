#pragma once
#include "game/common/Game.h"

namespace game {
struct Mission;
enum class MissionRewardType;

// One mission in the tab: playable, completed or locked.
class MissionButton : public Component {
 public:
  Ref<Label> missionName, lockedText;
  Ref<Picture> missionUIVisual, reward, rewardGround;
  Ref<Label> rewardQuantity, rewardEffect;
  Ref<Button> playVisual;
  Ref<GameObject> openVisual, lockVisual, completedVisual;

  void SetupButtonVisual(const Mission& mission, int index);  // `index`: in MissionsManager::currentMissionSelection
  void SetupLockedButton(int levelNumber);                    // `levelNumber`: the level that unlocks the mission
  void ActivateCorrespondingRewardVisual(MissionRewardType type, int quantity);
  void ButtonClicked();  // plays the mission

 private:
  void OnCreated() override;

  int currentMissionIndex_ = -1;
};

}  // namespace game
