#pragma once
#include "game/Game.h"

namespace game {
struct Mission;
enum class MissionRewardType;

// One mission in the tab: to be played, completed, or locked for now.
class MissionButton : public Component {
 public:
  Ref<Label> missionName, lockedText;
  Ref<Picture> missionUIVisual, reward, rewardGround;
  Ref<Label> rewardQuantity, rewardEffect;
  Ref<Button> playVisual;
  Ref<GameObject> openVisual, lockVisual, completedVisual;

  void SetupButtonVisual(const Mission& mission, int index);  // in the manager's selection
  void SetupLockedButton(int levelNumber);                    // until then
  void ActivateCorrespondingRewardVisual(MissionRewardType type, int quantity);
  void ButtonClicked();  // plays it

 private:
  void OnCreated() override;

  int currentMissionIndex_ = -1;
};

}  // namespace game
