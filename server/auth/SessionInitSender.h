#pragma once
#include <functional>
#include <memory>

#include "server/auth/INakamaApiClient.h"

namespace server {

// Tells the server that a session has begun on this device: up to four times, while the network is to blame and the
// player stays the same. From any thread.
class SessionInitSender {
 public:
  using Delay = std::function<base::SharedTask<>(int milliseconds)>;
  // False when it has not arrived. Nobody has to know when the player has changed meanwhile, which is true as well.
  // Fails when the server refuses it.
  static base::SharedTask<bool> SendAsync(std::shared_ptr<INakamaApiClient> client, std::string userId,
                                          std::function<std::string()> currentUserId, Delay delay = Wait);
  static int GetDelayMs(int attempt);  // after that one

 private:
  static base::SharedTask<> Wait(int milliseconds) { return base::Delay(milliseconds); }
};

}  // namespace server
