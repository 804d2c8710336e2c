#pragma once
#include <memory>
#include <optional>
#include <string>

#include "server/auth/INakamaApiClient.h"

namespace server {

// Whether the server lets a device name its old id beside today's, so that both lead to the same account. Its version
// tells; what was read once counts until the reset. Main thread.
class PreviousDeviceIdServerSupport : public std::enable_shared_from_this<PreviousDeviceIdServerSupport> {
 public:
  void Reset();          // the next server may be another one
  void ForgetRefusal();  // with each new sign-in; answers for an earlier one count no more
  // Fails when nobody can tell, which the next try may.
  base::SharedTask<bool> IsSupportedAsync(std::shared_ptr<INakamaApiClient> client, base::CancellationToken token);
  // Asks the server in any case. `generation` counts the resets and sign-ins: an answer for an earlier one is not kept.
  base::SharedTask<bool> ReadAsync(std::shared_ptr<INakamaApiClient> client, int generation,
                                   base::CancellationToken token);

  struct Version {
    int major = 0, minor = 0;
  };
  static std::optional<Version> TryParse(const std::string& version);  // "v1.4000.0"
  static bool IsAtLeastMinimum(const std::string& version);
  static bool IsOldServerRefusal(const std::exception_ptr& error);  // it does not know the call, or forbids it
  static void LogUnsupported(const std::string& version);

 private:
  std::optional<bool> supported_;
  bool refusedThisAttempt_ = false;
  int generation_ = 0;
};

}  // namespace server
