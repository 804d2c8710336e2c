#pragma once
#include <functional>
#include <memory>
#include <mutex>

#include "sdk/core/ConnectivityService.h"
#include "server/auth/INakamaApiClient.h"

namespace server {

// Tells the server that a session has begun on this device. Nobody waits for it, but it must arrive: it is tried four
// times, and once more when the device is online again, as long as the same player is signed in. From any thread.
class SessionInitSender : public std::enable_shared_from_this<SessionInitSender> {
 public:
  using UserId = std::function<std::string()>;  // who is signed in now; empty for nobody
  SessionInitSender(std::shared_ptr<sdk::IConnectivityService> connectivity, UserId currentUserId)
      : connectivity_(std::move(connectivity)), currentUserId_(std::move(currentUserId)) {}

  // Takes the place of what still waits to be sent.
  base::SharedTask<> SendAsync(std::shared_ptr<INakamaApiClient> client);
  void Disarm();

 private:
  base::SharedTask<bool> TryAsync(std::shared_ptr<INakamaApiClient> client, std::string userId);
  void Watch();
  void Arm(std::shared_ptr<INakamaApiClient> client, std::string userId);
  void OnConnectivityChanged(sdk::NetworkState state);

  const std::shared_ptr<sdk::IConnectivityService> connectivity_;  // may be none
  const UserId currentUserId_;
  std::mutex mutex_;
  std::function<void()> resend_;
  bool isWatching_ = false, wasOffline_ = false;  // since the latest call
};

}  // namespace server
