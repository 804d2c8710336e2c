/*
 * Declares both ends of the event path: the registry, through which code reports sign-in and
 * account-link events, and a tracker that forwards them to the analytics. Trackers must be
 * registered before the events they need, as past events are not stored for later ones. The
 * registry shares ownership of its trackers and offers no way to remove one, so a tracker lives at
 * least as long as the registry.
 */
#pragma once
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "server/core/tracking/INakamaEventTracker.h"

namespace server {

// Calls all trackers. If one throws, this is logged and the others are still called. Thread-safe.
class NakamaTrackerRegistry {
 public:
  // Throws ArgumentNullError for null. Duplicates are not looked for: a tracker registered twice
  // gets each event twice.
  void Register(std::shared_ptr<INakamaEventTracker> tracker);

  void NotifyAuthStarted(NakamaLoginType type, bool isFirstLaunch) const;
  void NotifyAuthSuccess(NakamaLoginType type, int durationMs, const std::string& userId, bool isNewUser) const;
  void NotifyNakamaUserIdReceived(const std::string& serverUserId, NakamaLoginType type, bool isNewUser) const;
  void NotifyAuthFailed(NakamaLoginType type, const std::string& errorCode, const std::string& errorMessage,
                        int retryCount) const;
  void NotifyAccountLinkSuccess(NakamaLoginType type) const;
  // An empty Reason is replaced by that of AccountLinkFailure::Unknown() before the trackers see
  // it.
  void NotifyAccountLinkFailed(NakamaLoginType type, const AccountLinkFailure& failure = {}) const;
  void NotifyPlatformAccountChanged(NakamaLoginType type, const std::string& nakamaUserId) const;
  void NotifyPlatformAccountSwitched(NakamaLoginType type, const std::string& previousUserId,
                                     const std::string& newUserId) const;
  void NotifyRolledBackSessionDiscarded(NakamaLoginType type, const std::string& discardedUserId,
                                        const std::string& expectedUserId) const;

 private:
  // Defined in the .cpp file, which is enough since just the Notify methods there use it.
  template <auto method, class... Values>
  void Visit(const char* name, bool isLinking, const Values&... values) const;
  // Guards trackers_. Mutable, because the const Notify methods lock it too. It is not held while
  // trackers run.
  mutable std::mutex mutex_;
  // Only grows; its order is the order of the calls.
  std::vector<std::shared_ptr<INakamaEventTracker>> trackers_;
};

// Sends these events to the analytics: "qb_auth_started", "qb_auth_success" and so on.
class NakamaKelEventTracker : public INakamaEventTracker {
 public:
  void TrackAuthStarted(NakamaLoginType type, bool isFirstLaunch) override;
  void TrackAuthSuccess(NakamaLoginType type, int durationMs, const std::string& userId, bool isNewUser) override;
  void TrackNakamaUserIdReceived(const std::string& serverUserId, NakamaLoginType type, bool isNewUser) override;
  void TrackAuthFailed(NakamaLoginType type, const std::string& errorCode, const std::string& errorMessage,
                       int retryCount) override;
  void TrackAccountLinkSuccess(NakamaLoginType type) override;
  void TrackAccountLinkFailed(NakamaLoginType type, const AccountLinkFailure& failure = {}) override;
  void TrackPlatformAccountChanged(NakamaLoginType type, const std::string& nakamaUserId) override;
  void TrackPlatformAccountSwitched(NakamaLoginType type, const std::string& previousUserId,
                                    const std::string& newUserId) override;
  void TrackRolledBackSessionDiscarded(NakamaLoginType type, const std::string& discardedUserId,
                                       const std::string& expectedUserId) override;
};

}  // namespace server
