/*
 * Passes sign-in and account-link events to the registered trackers, and turns such events into
 * analytics events. Each Notify method names one INakamaEventTracker method and hands its
 * arguments to Visit, which copies the tracker list under the lock and then calls the trackers one
 * by one on the caller's thread. NakamaKelEventTracker is one such tracker: it keeps no state, and
 * builds an event name and its parameters for NakamaAnalyticsTracker::Send. Like other trackers,
 * it must be registered to get events from here.
 */
#include "server/core/tracking/NakamaTrackerRegistry.h"

#include "base/Errors.h"
#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Tracker = INakamaEventTracker;

void NakamaTrackerRegistry::Register(std::shared_ptr<INakamaEventTracker> tracker) {
  // Rejected here, since Visit dereferences each entry without a check.
  if (!tracker) throw base::ArgumentNullError("tracker");
  const std::lock_guard lock(mutex_);
  trackers_.push_back(std::move(tracker));
}

// Calls `method` on each tracker, in the order of registration. The method is a template argument,
// so the compiler checks the types of the values against it, but it cannot notice two swapped
// strings. `name` serves only the log, and `isLinking` picks the log category.
template <auto method, class... Values>
void NakamaTrackerRegistry::Visit(const char* name, bool isLinking, const Values&... values) const {
  std::vector<std::shared_ptr<Tracker>> trackers;
  {
    const std::lock_guard lock(mutex_);
    // The copy lets the trackers run without the lock: a tracker may call Register or a Notify
    // method from its callback, which would otherwise lock the same mutex twice. It also keeps
    // each tracker alive until the loop ends. A tracker added meanwhile does not get this event.
    trackers = trackers_;
  }
  for (const auto& tracker : trackers) {
    // The try is inside the loop, so a throw ends just this tracker's call. The Notify method
    // still returns normally, and its caller does not learn of the failure.
    try {
      (*tracker.*method)(values...);
    } catch (...) {
      const sdk::LogCategory& log = isLinking ? NakamaLogger::Linking() : NakamaLogger::Auth();
      log.Exception(std::current_exception(), std::string("NakamaEventTracker failed on ") + name);
    }
  }
}

void NakamaTrackerRegistry::NotifyAuthStarted(NakamaLoginType type, bool isFirstLaunch) const {
  Visit<&Tracker::TrackAuthStarted>("TrackAuthStarted", false, type, isFirstLaunch);
}
void NakamaTrackerRegistry::NotifyAuthSuccess(NakamaLoginType type, int durationMs, const std::string& userId,
                                              bool isNewUser) const {
  Visit<&Tracker::TrackAuthSuccess>("TrackAuthSuccess", false, type, durationMs, userId, isNewUser);
}
// Here the user id comes before the type, unlike in NotifyAuthSuccess.
void NakamaTrackerRegistry::NotifyNakamaUserIdReceived(const std::string& serverUserId, NakamaLoginType type,
                                                       bool isNewUser) const {
  Visit<&Tracker::TrackNakamaUserIdReceived>("TrackNakamaUserIdReceived", false, serverUserId, type, isNewUser);
}
void NakamaTrackerRegistry::NotifyAuthFailed(NakamaLoginType type, const std::string& errorCode,
                                             const std::string& errorMessage, int retryCount) const {
  Visit<&Tracker::TrackAuthFailed>("TrackAuthFailed", false, type, errorCode, errorMessage, retryCount);
}
// The two link events pass true, so a tracker's failure goes to the Linking log; the other events
// pass false and use Auth.
void NakamaTrackerRegistry::NotifyAccountLinkSuccess(NakamaLoginType type) const {
  Visit<&Tracker::TrackAccountLinkSuccess>("TrackAccountLinkSuccess", true, type);
}
void NakamaTrackerRegistry::NotifyAccountLinkFailed(NakamaLoginType type, const AccountLinkFailure& failure) const {
  // The caller's failure is const, so the default reason goes into a copy. Only an empty Reason is
  // replaced; the code and the message reach the trackers as given.
  AccountLinkFailure told = failure;
  if (told.Reason.empty()) told.Reason = AccountLinkFailure::Unknown().Reason;
  Visit<&Tracker::TrackAccountLinkFailed>("TrackAccountLinkFailed", true, type, told);
}
void NakamaTrackerRegistry::NotifyPlatformAccountChanged(NakamaLoginType type, const std::string& nakamaUserId) const {
  Visit<&Tracker::TrackPlatformAccountChanged>("TrackPlatformAccountChanged", false, type, nakamaUserId);
}
// Both ids are strings, so the order matters at each step down to the tracker: the previous user
// first, then the new one.
void NakamaTrackerRegistry::NotifyPlatformAccountSwitched(NakamaLoginType type, const std::string& previousUserId,
                                                          const std::string& newUserId) const {
  Visit<&Tracker::TrackPlatformAccountSwitched>("TrackPlatformAccountSwitched", false, type, previousUserId, newUserId);
}
// The discarded id comes first, then the expected one.
void NakamaTrackerRegistry::NotifyRolledBackSessionDiscarded(NakamaLoginType type, const std::string& discardedUserId,
                                                             const std::string& expectedUserId) const {
  Visit<&Tracker::TrackRolledBackSessionDiscarded>("TrackRolledBackSessionDiscarded", false, type, discardedUserId,
                                                   expectedUserId);
}

// ---- the analytics events ----

static std::string Name(NakamaLoginType type) { return NakamaLoginTypeNames::ToName(type); }

void NakamaKelEventTracker::TrackAuthStarted(NakamaLoginType type, bool isFirstLaunch) {
  NakamaAnalyticsTracker::Send("qb_auth_started", {{"auth_type", Name(type)}, {"is_first_launch", isFirstLaunch}});
}
void NakamaKelEventTracker::TrackAuthSuccess(NakamaLoginType type, int durationMs, const std::string& userId,
                                             bool isNewUser) {
  NakamaAnalyticsTracker::Send(
      "qb_auth_success",
      {{"auth_type", Name(type)}, {"duration_ms", durationMs}, {"user_id", userId}, {"is_new_user", isNewUser}});
}
void NakamaKelEventTracker::TrackNakamaUserIdReceived(const std::string& serverUserId, NakamaLoginType type,
                                                      bool isNewUser) {
  NakamaAnalyticsTracker::Send(
      "qb_user_id_received", {{"server_user_id", serverUserId}, {"auth_type", Name(type)}, {"is_new_user", isNewUser}});
}
// The error message passes through Truncate in both failure events, the error code through
// TextOrNone in this one only.
void NakamaKelEventTracker::TrackAuthFailed(NakamaLoginType type, const std::string& errorCode,
                                            const std::string& errorMessage, int retryCount) {
  NakamaAnalyticsTracker::Send("qb_auth_failed", {{"auth_type", Name(type)},
                                                  {"error_code", sdk::TextOrNone(errorCode)},
                                                  {"error_message", KelEventContext::Truncate(errorMessage)},
                                                  {"retry_count", retryCount}});
}
void NakamaKelEventTracker::TrackAccountLinkSuccess(NakamaLoginType type) {
  NakamaAnalyticsTracker::Send("qb_account_link_success", {{"auth_type", Name(type)}});
}
// Sends Reason as it comes. The registry has already filled in an empty one; a direct call to this
// method gets no such default.
void NakamaKelEventTracker::TrackAccountLinkFailed(NakamaLoginType type, const AccountLinkFailure& failure) {
  NakamaAnalyticsTracker::Send("qb_account_link_failed",
                               {{"auth_type", Name(type)},
                                {"reason", failure.Reason},
                                {"error_code", failure.ErrorCode},
                                {"error_message", KelEventContext::Truncate(failure.Message)}});
}
void NakamaKelEventTracker::TrackPlatformAccountChanged(NakamaLoginType type, const std::string& nakamaUserId) {
  NakamaAnalyticsTracker::Send("qb_platform_account_changed", {{"auth_type", Name(type)}, {"user_id", nakamaUserId}});
}
void NakamaKelEventTracker::TrackPlatformAccountSwitched(NakamaLoginType type, const std::string& previousUserId,
                                                         const std::string& newUserId) {
  NakamaAnalyticsTracker::Send(
      "qb_platform_account_switched",
      {{"auth_type", Name(type)}, {"previous_user_id", previousUserId}, {"new_user_id", newUserId}});
}
void NakamaKelEventTracker::TrackRolledBackSessionDiscarded(NakamaLoginType type, const std::string& discardedUserId,
                                                            const std::string& expectedUserId) {
  NakamaAnalyticsTracker::Send(
      "qb_rolled_back_session_discarded",
      {{"auth_type", Name(type)}, {"discarded_user_id", discardedUserId}, {"expected_user_id", expectedUserId}});
}

}  // namespace server
