#pragma once
#include <memory>

#include "server/liveops/KeptMoments.h"
#include "server/liveops/lavaquest/LavaQuestData.h"

namespace server {

// How long the player must wait after a lost run before starting the next one. The device stores an estimate, which an
// outdated answer cannot prolong. Call with the lock of the LavaQuestDataCache held.
class LavaQuestCooldown {
 public:
  static constexpr double CooldownConfirmationTolerance = 5;  // seconds by which an answer may prolong the estimate

  LavaQuestCooldown(std::string containerId, std::shared_ptr<LavaQuestDataCache> cache,
                    std::shared_ptr<sdk::ITrustedTimeService> time, KeptMoments& moments)
      : containerId_(std::move(containerId)), cache_(std::move(cache)), time_(std::move(time)), moments_(moments) {}

  static bool IsNewLoss(const LavaQuestRun* before, const LavaQuestData& now);
  // Stores the moment of the loss. Call when the game has lost a run, before the server knows. The wait is known only
  // when the server has answered.
  void NoteLoss();
  void Follow(const LavaQuestRun* before, const LavaQuestData& now);  // call after applying an answer with status Ok
  void Clear();
  std::optional<base::Date> LostAt() const;  // when the game first learned of the loss

 private:
  bool IsCredible(std::int64_t secondsLeft) const;
  void Estimate(std::int64_t secondsLeft);
  void ForgetEstimate();

  const std::string containerId_;
  const std::shared_ptr<LavaQuestDataCache> cache_;
  const std::shared_ptr<sdk::ITrustedTimeService> time_;
  KeptMoments& moments_;            // owned by the container's handler
  bool isServersEstimate_ = false;  // whether the estimate is from an answer in this run of the program
  bool hasElapsed_ = false;         // whether the server has said that the cooldown is over
};

}  // namespace server
