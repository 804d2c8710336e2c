#pragma once
#include "game/master/ui/GSUIPanel.h"

namespace game {
class RaidNotificationPopup;

// "PanelOpponent": introduces the rival over the clouds before a steal; then his card stays in its corner.
class PanelOpponentController : public GSUIPanelController {
 public:
  Ref<GameObject> imageAttack, textGuide;
  Ref<RaidNotificationPopup> enemyProfile;
  bool titleGoesWithHint = false;  // `imageAttack`, with "HIDE"

  void Init(const std::vector<std::string>&) override;
  void SetData(const std::vector<std::string>& arguments) override;  // "HIDE": no hint any more
  void HideTargets();
  void KillTween();  // of the hint, which does not come any more either

 private:
  void OnEnabled() override { settling_.SetSpeed(1); }
  void OnDisabled() override;
  void Introduce(GameObject& thing, Vec3 start, float delay, float leave);
  void Settle();
  void StandOverClouds();
  Playback settling_;
};

}  // namespace game
