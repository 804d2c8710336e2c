#pragma once
#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {
class RaidNotificationPopup;

// "PanelOpponent": introduces the rival over the clouds before a steal. Then the rival's card stays in a corner.
class PanelOpponentController : public GSUIPanelController {
 public:
  Ref<GameObject> imageAttack, textGuide;  // the title and the hint
  Ref<RaidNotificationPopup> enemyProfile;
  bool titleGoesWithHint = false;  // true: the title disappears with the hint when the steal ends

  void Init(const std::vector<std::string>&) override;
  // Hides the hint if the argument is "HIDE", which says that the steal has ended. Ignores other arguments.
  void SetData(const std::vector<std::string>& arguments) override;
  void HideTargets();
  void KillTween();  // stops the animation of the hint, or prevents it from starting

 private:
  void OnEnabled() override { settling_.SetSpeed(1); }
  void OnDisabled() override;
  void Introduce(GameObject& thing, Vec3 start, float delay, float leave);
  void Settle();
  void StandOverClouds();
  Playback settling_;
};

}  // namespace game
