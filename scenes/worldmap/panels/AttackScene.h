#pragma once
#include "game/Game.h"

namespace game {
struct WorldV3AttackLogEntryModel;
}

namespace scenes {

// What a rival did, over the whole screen: a shield breaks, a golden one holds, or a country is lost.
class AttackScene : public engine::Component {
 public:
  // ---- placed by the author ----
  base::Ref<engine::Rect> shield, leftHalf, rightHalf, goldenShield, axe, flag, rival;
  base::Ref<engine::Picture> flagPicture, face;
  base::Ref<engine::Label> who, what;

  float Play(const game::WorldV3AttackLogEntryModel& entry);  // gives how long it takes
  void Hide();

 private:
  void OnDisabled() override;
  void Strike(engine::Rect& aim, const char* impact);
  void Hit(const char* impact);  // how it sounds
  void BreakShield();
  void HoldShield();
  void LoseCountry();
};

std::string ActionText(const game::WorldV3AttackLogEntryModel& entry);  // "captured Spain"
AttackScene& AddAttackScene(engine::Rect& screen);

}  // namespace scenes
