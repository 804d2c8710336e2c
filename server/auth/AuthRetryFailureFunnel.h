#pragma once
#include <memory>

#include "server/auth/AuthFailure.h"
#include "server/core/INakamaApiEvents.h"
#include "server/core/tracking/NakamaTrackerRegistry.h"

namespace server {

// Where all failed tries to sign in come together: analytics and the game hear of each. Main thread.
class AuthRetryFailureFunnel {
 public:
  explicit AuthRetryFailureFunnel(std::shared_ptr<NakamaTrackerRegistry> trackerRegistry);

  // How often it had been tried again before.
  AttemptFailure ReportAttemptFailure(const std::exception_ptr& error, NakamaLoginType loginType, int retryCount) const;
  // An earlier sign-in of the device still runs, so that there was no try at all.
  void ReportDrainTimeout(NakamaLoginType loginType, int retryCount) const;
  void NotifyAuthenticationFailedSafely(const std::string& message) const;
  // What a run gives up with; the game has heard of it then.
  AuthRetriesExhaustedException BuildExhaustedException(int maxRetries, const std::optional<AttemptFailure>& last,
                                                        const std::string& message = "") const;

  base::SharedEvent<INakamaApiEvents::OnAuthenticationFailedDelegate> OnAuthenticationFailed{"OnAuthenticationFailed"};

 private:
  const std::shared_ptr<NakamaTrackerRegistry> trackerRegistry_;
};

}  // namespace server
