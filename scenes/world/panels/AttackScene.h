#pragma once
#include "game/common/Game.h"

namespace game {
struct WorldV3AttackLogEntryModel;
}

namespace scenes {

// Shows an attack over the whole screen: a shield breaks, a golden shield holds, or a country is lost.
class AttackScene : public engine::Component {
 public:
  // ---- placed in the scene ----
  base::Ref<engine::Rect> shield, leftHalf, rightHalf, goldenShield, axe, flag, rival;
  base::Ref<engine::Picture> flagPicture, face;
  base::Ref<engine::Label> who, what;

  float Play(const game::WorldV3AttackLogEntryModel& entry);  // returns its length in seconds
  void Hide();

 private:
  void OnDisabled() override;
  void Strike(engine::Rect& aim, const char* impact);
  void Hit(const char* impact);  // `impact` is a sound
  void BreakShield();
  void HoldShield();
  void LoseCountry();
};

std::string ActionText(const game::WorldV3AttackLogEntryModel& entry);  // "took Spain from you!"
AttackScene& AddAttackScene(engine::Rect& screen);

}  // namespace scenes
