#pragma once
#include "game/Game.h"

namespace engine {
class Templates;
}
namespace game {
struct WorldV3AttackLogEntryModel;
}

namespace scenes {

// A row of the activity log: who did what to which country.
class WorldV3ActivityLogEntryView : public engine::Component {
 public:
  static constexpr float height = 132;
  static constexpr float entranceSeconds = 0.3f;  // in which the others make room

  // ---- placed by the author ----
  base::Ref<engine::Rect> container;  // all of it
  base::Ref<engine::Label> opponentText, actionText;
  base::Ref<engine::Picture> profileImage, flagImage;
  base::Ref<engine::GameObject> flag, brokenShield, goldenShield;  // one of them is shown
  base::Ref<engine::GameObject> crown;                             // of the rival with the most countries

  void SetEntry(const game::WorldV3AttackLogEntryModel& entry);
  void AnimateEntrance();  // slides down into its place
};

void AddActivityLogEntry(engine::Templates& list);  // "Activity log entry"

}  // namespace scenes
