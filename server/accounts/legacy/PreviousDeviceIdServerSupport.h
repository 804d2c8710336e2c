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
  void ForgetRefusal();  // call it at each new sign-in: IsSupportedAsync then asks again after a refusal
  // Returns false if the server refuses to tell its version. Fails if the version cannot be read for another reason;
  // the next call then asks again.
  base::SharedTask<bool> IsSupportedAsync(std::shared_ptr<INakamaApiClient> client, base::CancellationToken token);
  // Asks the server. Called by IsSupportedAsync if no answer is kept, with the number of resets and sign-ins so far as
  // `generation`. If that number grows meanwhile, the answer is not kept.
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
  int generation_ = 0;  // number of resets and sign-ins
};

}  // namespace server
