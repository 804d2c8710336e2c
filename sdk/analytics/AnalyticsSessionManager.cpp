#include "sdk/analytics/AnalyticsSessionManager.h"

#include "base/Text.h"
#include "base/Time.h"
#include "engine/platform/Preferences.h"
#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/core/Uuid.h"

namespace sdk {
using base::Date;
using engine::Preferences;

static const std::string countKey = "MORVIK_ANALYTICS_SESSION_COUNT";

AnalyticsSessionManager& AnalyticsSessionManager::Instance() {
  static AnalyticsSessionManager instance;
  return instance;
}

const KelSessionInfo& AnalyticsSessionManager::SessionInfo() {
  info_.length = static_cast<int>(base::Uptime() - start_);
  return info_;
}

void AnalyticsSessionManager::Init(int renewalSeconds) {
  renewalSeconds_ = renewalSeconds;
  if (!Preferences::Has(countKey)) {
    Preferences::Set(countKey, AnalyticsStorageHelper::Instance().GetAppLaunchCount() - 1);
  }
  lastEvent_ = Date::UtcNow();
  ResetSession();
}

void AnalyticsSessionManager::OnNewEvent() {
  const Date now = Date::UtcNow();
  const bool silent = now.SecondsSince(lastEvent_) > renewalSeconds_;
  lastEvent_ = now;
  if (silent) ResetSession();
}

void AnalyticsSessionManager::BeginAnew() {
  if (!info_.id.empty()) ResetSession();
}

void AnalyticsSessionManager::ResetSession() {
  info_.id = NewUuid();
  info_.count = Preferences::GetInt(countKey, 1) + 1;
  start_ = base::Uptime();
  Preferences::Set(countKey, info_.count);
  AnalyticsStorageHelper::Instance().SaveLastActiveDate();  // a phone may keep the game running for days
  AnalyticsLogger::WrappedLog("Analytics - SessionHelper",
                              base::Format("New session {}, number {}", info_.id, info_.count));
  NewSession.Raise(SessionInfo());
}

}  // namespace sdk
