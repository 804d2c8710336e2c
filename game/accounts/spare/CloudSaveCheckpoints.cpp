/*
 * Has the bound cloud save write its changes whenever the configured interval has passed, and also
 * when the game pauses or loses focus.
 */
#include "game/accounts/spare/CloudSaveCheckpoints.h"

#include "engine/platform/Clock.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/storage/CloudStorageLogger.h"

namespace game {

// Takes the pointer by value, so the coroutine's own copy keeps the facade alive while it waits.
static SharedTask<> Checkpoint(std::shared_ptr<server::CloudSaveFacade> facade) {
  const SharedTask<server::FlushResult> saving = facade->CheckpointAsync();
  co_await Settled(saving);
  if (saving.Failure()) {
    server::CloudStorageLogger::Service().Warn("CloudSave: checkpoint failed, dirty data stays queued: {}",
                                               MessageOf(saving.Failure()));
  }
}

void CloudSaveCheckpoints::OnFrame() {
  const bool isRunning = checkpoint_ && !checkpoint_.HasEnded();
  // Time does not count while a checkpoint runs: with an interval of 30 seconds and a checkpoint
  // of 2, the starts are about 32 seconds apart.
  if (!facade_ || facade_->Options.FlushIntervalSeconds <= 0 || isRunning) return;
  elapsed_ += Clock::RealFrameTime();
  if (elapsed_ < facade_->Options.FlushIntervalSeconds) return;
  elapsed_ = 0;
  checkpoint_ = Checkpoint(facade_);
}

void CloudSaveCheckpoints::OnPause(bool paused) {
  if (paused && FlushOnPause()) sdk::Forget(facade_->FlushNowAsync());  // also what a checkpoint would miss
}
void CloudSaveCheckpoints::OnFocus(bool hasFocus) { OnPause(!hasFocus); }

}  // namespace game
