#pragma once
#include "base/Turn.h"
#include "game/common/Game.h"

namespace game {
struct Mission;
enum class MissionRewardType;

// After a failure in a mission: the player revives for a video, or restarts. Its close button, a LeaveMissionButton,
// gives up.
class MissionReviveScreen : public Component {
 public:
  Ref<Picture> reward;
  Ref<Slider> progress;
  Ref<Label> currentPickupsQuantityText;
  Ref<Button> reviveButton, continueButton, leaveButton;

  void OpenReviveScreen(const Mission& mission, int collected, int objective);
  void CloseReviveScreen();

  // ---- called by this screen and its buttons ----
  void ContinueClicked();
  void ContinueAction();  // restarts the mission
  void ReviveRV();
  void RevivedByRV(bool success);  // called after the video
  void ShowCorrespondingBoosterIcon(MissionRewardType type);

 private:
  void OnCreated() override;
  void OnDisabled() override { showing_.Next(); }
  void LetLeave(bool may);

  Turn showing_;
  bool isLeaving_ = false;  // the mission is about to restart, so a video to revive is useless
};

}  // namespace game
