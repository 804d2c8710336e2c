#include "sdk/identity/stickyid/AndroidLegacyStickyIdStorage.h"

#include <utility>

#include "base/Errors.h"
#include "sdk/identity/IdentityLogger.h"
#include "sdk/identity/stickyid/OstraMainThread.h"

namespace sdk {

AndroidLegacyStickyIdStorage::AndroidLegacyStickyIdStorage(std::shared_ptr<AndroidLegacyStickyIdProvider> provider)
    : provider_(base::Given(std::move(provider), "provider")) {}

bool AndroidLegacyStickyIdStorage::IsReady() {
  if (OstraMainThread::IsCurrent()) return true;
  if (!std::exchange(isOffMainThreadLogged_, true)) {
    IdentityLogger::StickyId().Warn(
        "[AndroidLegacyStickyIdStorage] Called off the Ostra main thread; reporting not ready. Native id reads (JNI) "
        "are main-thread only here.");
  }
  return false;
}

std::string AndroidLegacyStickyIdStorage::Load() {
  if (!IsReady()) return "";
  if (!stickyId_.empty()) return stickyId_;
  if (std::exchange(isFallbackReturned_, false)) provider_->Reset();
  const std::string id = provider_->GetStickyId();
  return provider_->UsedFallbackSource ? "" : stickyId_ = id;
}

bool AndroidLegacyStickyIdStorage::Save(const std::string&) {
  if (!IsReady()) return false;
  if (!provider_->UsedFallbackSource) return true;
  isFallbackReturned_ = true;
  return false;
}

bool AndroidLegacyStickyIdStorage::Delete() {
  stickyId_.clear();
  isFallbackReturned_ = false;
  return true;
}

}  // namespace sdk
