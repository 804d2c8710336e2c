/*
 * Turns the phone's pause and quit events into presence reports: going to the background sends one
 * offline report, and coming back sends the current presence again. Both use the stream if it is
 * connected and otherwise the unary callback. One flag pairs the two directions, so a quit that
 * follows a pause does not report a second time.
 */
#include "server/presence/PresenceBackgroundReporter.h"

#include "sdk/core/AsyncExtensions.h"

namespace server {
using Reporter = PresenceBackgroundReporter;

Reporter::PresenceBackgroundReporter(std::shared_ptr<sdk::OstraLifecycleService> lifecycle,
                                     IsAuthenticated isAuthenticated, Stream stream, SendUnary sendUnary)
    : lifecycle_(base::Given(std::move(lifecycle), "lifecycle")),
      isAuthenticated_(base::Given(std::move(isAuthenticated), "isAuthenticated")),
      stream_(base::Given(std::move(stream), "stream")),
      sendUnary_(base::Given(std::move(sendUnary), "sendUnary")) {}

void Reporter::Start() {
  // The end of the program may dispose of this object while the event is still being raised.
  const auto find = [weak = weak_from_this()] {
    const auto self = weak.lock();
    // Null after Dispose as well, so an event that is already being raised does nothing.
    return self && !self->isDisposed_ ? self : nullptr;
  };
  pause_ = lifecycle_->OnApplicationPauseEvent.Add([find](bool paused) {
    if (const auto self = find()) self->OnPause(paused);
  });
  quit_ = lifecycle_->OnApplicationQuitEvent.Add([find] {
    if (const auto self = find()) self->Enter();
  });
}

void Reporter::Dispose() {
  if (std::exchange(isDisposed_, true)) return;
  lifecycle_->OnApplicationPauseEvent.Remove(pause_);
  lifecycle_->OnApplicationQuitEvent.Remove(quit_);
}

const PresenceSnapshot& Reporter::OfflineSnapshot() {
  static const PresenceSnapshot offline = MakePresenceSnapshot(PresenceStatus::Offline);
  return offline;
}

std::shared_ptr<PresenceStreamSession> Reporter::ConnectedStream() const {
  const auto stream = stream_();
  return stream && stream->IsConnected() ? stream : nullptr;
}

void Reporter::Enter() {
  if (backgrounded_ || !isAuthenticated_()) return;
  // Set before sending, because the unary callback sends the snapshot that is current then, and
  // this flag is what makes it the offline one.
  backgrounded_ = true;
  const auto stream = ConnectedStream();
  farewell_ = stream ? stream->WriteWithoutAckAsync(OfflineSnapshot()) : sendUnary_();
  sdk::Forget(farewell_);
}

void Reporter::Leave() {
  // The exchange clears the flag even when nobody is signed in, so that a later Enter can report
  // again.
  if (!backgrounded_.exchange(false) || !isAuthenticated_()) return;
  if (const auto stream = ConnectedStream()) return stream->ResendCurrent();
  sdk::Forget(sendUnary_());
}

}  // namespace server
