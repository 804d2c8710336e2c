#pragma once
#include <functional>
#include <optional>

#include "base/Log.h"
#include "game/Game.h"
#include "game/master/data/Economy.h"

namespace game {

// The reward wheel at the finish of the master mode's towers.
class FinalDiskLuck : public Component {
 public:
  std::function<void(const DiskLuckReward&)> OnStop;

  std::optional<DiskLuckReward> SetTargetIndex() {
    NotBuilt("the reward wheel");
    return std::nullopt;
  }
  void OnBounced(const Contact&) {}
};

}  // namespace game
