#pragma once
#include <string_view>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// One small task at a time, counted from what happens in runs.
class SingularMissionsManager : public SingletonMB<SingularMissionsManager> {
 public:
  // Counts for the present mission when that is about this event; does nothing without a manager.
  static void Report(std::string_view missionEvent, int count) {
    if (const Ref<SingularMissionsManager> manager = Instance()) manager->AddMissionProgress(missionEvent, count);
  }

  void AddMissionProgress(std::string_view, int) {}
  void PrepareForNewLevel() {}
};

}  // namespace game
