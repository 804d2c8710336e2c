#pragma once
#include "game/common/Game.h"

namespace engine {
class Templates;
}
namespace game {
struct WorldV3AttackLogEntryModel;
}

namespace scenes {

// A row of the activity log: the rival, the action and the country.
class WorldV3ActivityLogEntryView : public engine::Component {
 public:
  static constexpr float height = 132;
  static constexpr float entranceSeconds = 0.3f;  // duration of the entrance; the other rows move down meanwhile

  // ---- placed in the scene ----
  base::Ref<engine::Rect> container;  // the whole row
  base::Ref<engine::Label> opponentText, actionText;
  base::Ref<engine::Picture> profileImage, flagImage;
  base::Ref<engine::GameObject> flag, brokenShield, goldenShield;  // at most one is shown
  base::Ref<engine::GameObject> crown;                             // shown if this rival owns the most countries of all

  void SetEntry(const game::WorldV3AttackLogEntryModel& entry, bool isOld);  // an old entry is paler
  void AnimateEntrance();                                                    // slides the row down into its place
};

void AddActivityLogEntry(engine::Templates& list);  // "Activity log entry"

}  // namespace scenes
