#pragma once
#include <memory>

#include "server/auth/AuthFailure.h"
#include "server/core/INakamaApiEvents.h"
#include "server/core/tracking/NakamaTrackerRegistry.h"

namespace server {

// Reports each failed sign-in attempt to the analytics and the game. Main thread only.
class AuthRetryFailureFunnel {
 public:
  explicit AuthRetryFailureFunnel(std::shared_ptr<NakamaTrackerRegistry> trackerRegistry);

  // `retryCount` is the number of earlier retries.
  AttemptFailure ReportAttemptFailure(const std::exception_ptr& error, NakamaLoginType loginType, int retryCount) const;
  // Reports that no attempt was made, since an earlier sign-in of the device is still running.
  void ReportDrainTimeout(NakamaLoginType loginType, int retryCount) const;
  void NotifyAuthenticationFailedSafely(const std::string& message) const;
  // Tells the game that a retry loop gives up, and creates its exception.
  AuthRetriesExhaustedException BuildExhaustedException(int maxRetries, const std::optional<AttemptFailure>& last,
                                                        const std::string& message = "") const;

  base::SharedEvent<INakamaApiEvents::OnAuthenticationFailedDelegate> OnAuthenticationFailed{"OnAuthenticationFailed"};

 private:
  const std::shared_ptr<NakamaTrackerRegistry> trackerRegistry_;
};

}  // namespace server
