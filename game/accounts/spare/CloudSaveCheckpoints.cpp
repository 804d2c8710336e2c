#include "game/accounts/spare/CloudSaveCheckpoints.h"

#include "engine/platform/Clock.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/storage/CloudStorageLogger.h"

namespace game {

void CloudSaveCheckpoints::OnFrame() {
  if (!facade_ || facade_->Options.FlushIntervalSeconds <= 0 || isRunning_) return;
  elapsed_ += Clock::RealFrameTime();
  if (elapsed_ < facade_->Options.FlushIntervalSeconds) return;
  elapsed_ = 0;
  StartRoutine(Checkpoint());
}

Routine CloudSaveCheckpoints::Checkpoint() {
  isRunning_ = true;
  const SharedTask<server::FlushResult> saving = facade_->CheckpointAsync();
  co_await Settled(saving);
  isRunning_ = false;
  if (saving.Failure()) {
    server::CloudStorageLogger::Service().Warn("CloudSave: checkpoint failed, dirty data stays queued: {}",
                                               MessageOf(saving.Failure()));
  }
}

void CloudSaveCheckpoints::OnPause(bool paused) {
  if (paused && FlushOnPause()) sdk::Forget(facade_->FlushNowAsync());  // also what a checkpoint would miss
}
void CloudSaveCheckpoints::OnFocus(bool hasFocus) { OnPause(!hasFocus); }

}  // namespace game
