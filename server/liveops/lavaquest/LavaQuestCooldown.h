#pragma once
#include <memory>

#include "server/liveops/KeptMoments.h"
#include "server/liveops/lavaquest/LavaQuestData.h"

namespace server {

// How long the player waits after a lost run before the next one. The device keeps an estimate, which an answer that is
// out of date cannot prolong. The container's handler calls this with the lock of the cache held.
class LavaQuestCooldown {
 public:
  static constexpr double CooldownConfirmationTolerance = 5;  // seconds by which an answer may prolong the estimate

  LavaQuestCooldown(std::string containerId, std::shared_ptr<LavaQuestDataCache> cache,
                    std::shared_ptr<sdk::ITrustedTimeService> time, KeptMoments& moments)
      : containerId_(std::move(containerId)), cache_(std::move(cache)), time_(std::move(time)), moments_(moments) {}

  static bool IsNewLoss(const LavaQuestRun* before, const LavaQuestData& now);
  void NoteLoss();                                                    // by the game, before the server knows
  void Follow(const LavaQuestRun* before, const LavaQuestData& now);  // after each answer that counts
  void Clear();
  std::optional<base::Date> LostAt() const;  // when the game first heard of the loss

 private:
  bool IsCredible(std::int64_t secondsLeft) const;
  void Estimate(std::int64_t secondsLeft);
  void ForgetEstimate();

  const std::string containerId_;
  const std::shared_ptr<LavaQuestDataCache> cache_;
  const std::shared_ptr<sdk::ITrustedTimeService> time_;
  KeptMoments& moments_;            // the handler's
  bool isServersEstimate_ = false;  // not one of an earlier run of the program
  bool hasElapsed_ = false;         // the server has said so
};

}  // namespace server
