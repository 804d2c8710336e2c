#pragma once
#include <atomic>
#include <functional>

#include "base/SharedSemaphore.h"
#include "server/presence/IPresenceClient.h"

namespace server {

// Tells the server by single calls that the player is there, in the distance that the server wishes. From any thread.
class PresenceHeartbeat : public std::enable_shared_from_this<PresenceHeartbeat> {
 public:
  using Current = std::function<PresenceRef()>;
  PresenceHeartbeat(std::shared_ptr<IPresenceClient> client, Current current)
      : client_(std::move(client)), current_(std::move(current)) {}

  void Begin(std::string installationId);  // a new sign-in
  std::string InstallationId() const;
  base::SharedTask<> RunAsync(base::CancellationToken token);  // at once and again, until the token ends it
  base::SharedTask<> SendAsync(PresenceRef presence, base::CancellationToken token = {});  // once; never fails

 private:
  std::int64_t NextDelayMs() const;
  const std::shared_ptr<IPresenceClient> client_;
  const Current current_;
  base::SharedSemaphore line_{1};  // one call after another, so that the latest has the last word
  std::atomic<std::int64_t> wishedSeconds_ = 0;
  std::atomic<std::shared_ptr<const std::string>> installationId_;
};

}  // namespace server
