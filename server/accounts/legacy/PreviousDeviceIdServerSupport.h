#pragma once
#include <memory>
#include <optional>
#include <string>

#include "server/auth/INakamaApiClient.h"

namespace server {

// Finds out whether the server accepts an old device id beside the current one, so that both lead to the same account.
// The server's version tells. The answer is kept until Reset. Main thread.
class PreviousDeviceIdServerSupport : public std::enable_shared_from_this<PreviousDeviceIdServerSupport> {
 public:
  void Reset();          // call it when another server may be used from now on
  void ForgetRefusal();  // call it at each new sign-in: asks again if the server has refused to tell its version
  // Fails if the server does not tell. The next call asks again.
  base::SharedTask<bool> IsSupportedAsync(std::shared_ptr<INakamaApiClient> client, base::CancellationToken token);
  // Always asks the server. `generation` counts resets and sign-ins: an answer for an earlier one is not kept.
  base::SharedTask<bool> ReadAsync(std::shared_ptr<INakamaApiClient> client, int generation,
                                   base::CancellationToken token);

  struct Version {
    int major = 0, minor = 0;
  };
  static std::optional<Version> TryParse(const std::string& version);  // for example "v1.4000.0"
  static bool IsAtLeastMinimum(const std::string& version);
  static bool IsOldServerRefusal(const std::exception_ptr& error);  // the server does not know the call, or forbids it
  static void LogUnsupported(const std::string& version);

 private:
  std::optional<bool> supported_;
  bool refusedThisAttempt_ = false;
  int generation_ = 0;
};

}  // namespace server
