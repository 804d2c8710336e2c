#pragma once
#include "base/Turn.h"
#include "game/Game.h"

namespace game {
struct Mission;
enum class MissionRewardType;

// After a failure in a mission level: a video revives, or the mission begins again. Its close button, a
// LeaveMissionButton, gives up.
class MissionReviveScreen : public Component {
 public:
  Ref<Picture> reward;
  Ref<Slider> progress;
  Ref<Label> currentPickupsQuantityText;
  Ref<Button> reviveButton, continueButton, leaveButton;

  void OpenReviveScreen(const Mission& mission, int collected, int objective);
  void CloseReviveScreen();

  // ---- what its buttons do ----
  void ContinueClicked();
  void ContinueAction();  // the mission begins again
  void ReviveRV();
  void RevivedByRV(bool success);  // the video was seen
  void ShowCorrespondingBoosterIcon(MissionRewardType type);

 private:
  void OnCreated() override;
  void OnDisabled() override { showing_.Next(); }
  void LetLeave(bool may);

  Turn showing_;
  bool isLeaving_ = false;  // an advert leads out of the mission: a video would revive nobody
};

}  // namespace game
