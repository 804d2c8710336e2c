#include "spare/accounts/CloudSaveCheckpoints.h"

#include "engine/platform/Clock.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/storage/CloudStorageLogger.h"

namespace game {

// The time during which the component was disabled does not count.
void CloudSaveCheckpoints::OnEnabled() { lastFrame_ = Clock::ForegroundTime(); }

static SharedTask<> Checkpoint(std::shared_ptr<server::CloudSaveFacade> facade) {
  const auto saving = co_await Settled(facade->CheckpointAsync());
  if (saving.HasFailed()) {
    server::CloudStorageLogger::Service().Warn("CloudSave: checkpoint failed, dirty data stays queued: {}",
                                               MessageOf(saving.Failure()));
  }
}

// The time during which the screen rests counts, too.
void CloudSaveCheckpoints::OnFrame() {
  const double now = Clock::ForegroundTime(), passed = now - std::exchange(lastFrame_, now);
  const bool isRunning = checkpoint_ && !checkpoint_.HasEnded();
  if (!facade_ || facade_->Options.FlushIntervalSeconds <= 0 || isRunning) return;
  elapsed_ += passed;
  if (elapsed_ < facade_->Options.FlushIntervalSeconds) return;
  elapsed_ = 0;
  checkpoint_ = Checkpoint(facade_);
}

void CloudSaveCheckpoints::OnPause(bool paused) {
  // A pause and a loss of focus may come together. Both calls then share one flush.
  if (paused && FlushOnPause()) sdk::Forget(facade_->FlushNowAsync());
}
void CloudSaveCheckpoints::OnFocus(bool hasFocus) { OnPause(!hasFocus); }

}  // namespace game
