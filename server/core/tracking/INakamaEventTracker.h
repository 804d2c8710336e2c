#pragma once
#include <string>

#include "server/core/session/AccountLinkFailure.h"
#include "server/core/session/NakamaLoginType.h"

namespace server {

// Receives the events of the player's account. Override what is needed.
class INakamaEventTracker {
 public:
  virtual ~INakamaEventTracker() = default;
  virtual void TrackAuthStarted(NakamaLoginType, bool /*isFirstLaunch*/) {}
  virtual void TrackAuthSuccess(NakamaLoginType, int /*durationMs*/, const std::string& /*userId*/,
                                bool /*isNewUser*/) {}
  virtual void TrackNakamaUserIdReceived(const std::string& /*serverUserId*/, NakamaLoginType, bool /*isNewUser*/) {}
  virtual void TrackAuthFailed(NakamaLoginType, const std::string& /*errorCode*/, const std::string& /*errorMessage*/,
                               int /*retryCount*/) {}
  virtual void TrackAccountLinkSuccess(NakamaLoginType) {}
  virtual void TrackAccountLinkFailed(NakamaLoginType, const AccountLinkFailure& = {}) {}
  virtual void TrackPlatformAccountChanged(NakamaLoginType, const std::string& /*nakamaUserId*/) {}
  virtual void TrackPlatformAccountSwitched(NakamaLoginType, const std::string& /*previousUserId*/,
                                            const std::string& /*newUserId*/) {}
  virtual void TrackRolledBackSessionDiscarded(NakamaLoginType, const std::string& /*discardedUserId*/,
                                               const std::string& /*expectedUserId*/) {}
};

}  // namespace server
