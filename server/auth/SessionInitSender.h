#pragma once
#include <functional>
#include <memory>

#include "server/auth/INakamaApiClient.h"

namespace server {

// Tells the server that a session has begun on this device. After a network failure it tries again, up to four times
// in all, while the player stays the same. Thread-safe.
class SessionInitSender {
 public:
  using Delay = std::function<base::SharedTask<>(int milliseconds)>;
  // Returns false if the message has not arrived. Returns true if the player has changed, since the message is no
  // longer needed. Fails if the server refuses it.
  static base::FreeTask<bool> SendAsync(std::shared_ptr<INakamaApiClient> client, std::string userId,
                                        std::function<std::string()> currentUserId, Delay delay = Wait);
  static int GetDelayMs(int attempt);  // the pause after this attempt; the first one is 1

 private:
  static base::SharedTask<> Wait(int milliseconds) { return base::Delay(milliseconds); }
};

}  // namespace server
