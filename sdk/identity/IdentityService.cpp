#include "sdk/identity/IdentityService.h"

#include <utility>

#include "base/Errors.h"
#include "engine/platform/Preferences.h"
#include "sdk/analytics/AnalyticsUserIdHelper.h"
#include "sdk/core/IKeychainService.h"
#include "sdk/core/Uuid.h"
#include "sdk/identity/IdentityLogger.h"

namespace sdk {
using engine::Preferences;

static constexpr const char* nonStickyKey = "identity.nonstickyid";

using Selector = std::shared_ptr<UserAuthProviderSelector>;
using Wrapper = std::shared_ptr<StickyIdWrapper>;

IdentityService::IdentityService(const Keychain& keychainService)
    : IdentityService(std::make_shared<UserAuthProviderSelector>(), keychainService) {}
IdentityService::IdentityService(Selector selector, const Keychain& keychainService)
    : IdentityService(std::move(selector), keychainService, std::make_shared<StickyIdWrapper>()) {}
IdentityService::IdentityService(Provider userAuthProvider, const Keychain& keychainService)
    : IdentityService(std::move(userAuthProvider), keychainService, std::make_shared<StickyIdWrapper>()) {}

static Selector Checked(Selector selector, const IdentityService::Keychain& keychainService) {
  base::Given(keychainService.get(), "keychainService");
  return base::Given(std::move(selector), "selector");
}

IdentityService::IdentityService(Selector selector, const Keychain& keychainService, Wrapper stickyIdWrapper)
    : stickyIdWrapper_(base::Given(std::move(stickyIdWrapper), "stickyIdWrapper")),
      selector_(Checked(std::move(selector), keychainService)),
      userAuthProvider_(selector_->GetPrimaryProvider()) {
  GetMorvikId();
}

IdentityService::IdentityService(Provider userAuthProvider, const Keychain& keychainService, Wrapper stickyIdWrapper)
    : stickyIdWrapper_(base::Given(std::move(stickyIdWrapper), "stickyIdWrapper")),
      userAuthProvider_(base::Given(std::move(userAuthProvider), "userAuthProvider")) {
  base::Given(keychainService.get(), "keychainService");
  GetMorvikId();
}

// ---- the ids of this device ----

std::string IdentityService::GetStickyId() {
  const std::lock_guard lock(mutex_);
  if (!stickyId_.empty()) return stickyId_;
  const StickyId found = stickyIdWrapper_->Get();
  if (found.id.empty()) {
    if (!std::exchange(isMissingLogged_, true)) {
      IdentityLogger::StickyId().Error(
          "[IdentityService] Sticky id unavailable: the backing store is not ready yet. Wait on "
          "IsStickyIdReady/GetStickyIdAsync before authenticating.");
    }
    return "";
  }
  isMissingLogged_ = false;
  if (!std::exchange(isUnpersistedLogged_, !found.isPersisted) && !found.isPersisted) {
    IdentityLogger::StickyId().Error(
        "[IdentityService] Sticky id could not be persisted; using the in-memory id for this session and retrying on "
        "every call.");
  }
  if (found.isPersisted) stickyId_ = found.id;
  return found.id;
}

bool IdentityService::IsStickyIdKnown() {
  const std::lock_guard lock(mutex_);
  return !stickyId_.empty();
}

bool IdentityService::IsStickyIdReady() {
  const std::lock_guard lock(mutex_);
  return !stickyId_.empty() || stickyIdWrapper_->IsReady();
}

base::SharedTask<std::string> IdentityService::GetStickyIdAsync(int timeoutSeconds, Token token) {
  constexpr std::int64_t pollMs = 100;
  const base::CancellationSource patience({token});
  patience.CancelAfter(std::int64_t{1000} * timeoutSeconds);
  for (;;) {
    if (!IsStickyIdKnown()) patience.Token().ThrowIfCancelled();
    const std::string id = IsStickyIdReady() ? GetStickyId() : "";
    if (!id.empty()) co_return id;
    co_await base::Delay(pollMs, patience.Token());
  }
}

std::string IdentityService::GetLegacyStickyId() {
  const std::lock_guard lock(mutex_);
  if (!legacyStickyId_.empty()) return legacyStickyId_;
  const StickyId found = stickyIdWrapper_->GetLegacy();
  if (found.isPersisted) legacyStickyId_ = found.id;
  return found.id;
}

void IdentityService::ResetStickyId() {
  const std::lock_guard lock(mutex_);
  IdentityLogger::StickyId().Warn("ResetStickyId: rotating the sticky id.");
  if (!stickyIdWrapper_->Reset()) {
    IdentityLogger::StickyId().Error(
        "[IdentityService] ResetStickyId: the persisted sticky id could NOT be deleted; the previous id will be loaded "
        "again on the next call.");
  }
  stickyId_.clear();
  legacyStickyId_.clear();
  isMissingLogged_ = isUnpersistedLogged_ = false;
}

std::string IdentityService::GetKept(const char* key, std::string& id) {
  const std::lock_guard lock(mutex_);
  if (id.empty()) id = Preferences::GetText(key);
  if (id.empty()) Preferences::Set(key, id = NewUuid());
  return id;
}
void IdentityService::Forget(const char* key, std::string& id) {
  const std::lock_guard lock(mutex_);
  id.clear();
  Preferences::Delete(key);
}
std::string IdentityService::GetNonStickyId() { return GetKept(nonStickyKey, nonStickyId_); }
std::string IdentityService::GetInstallationId() { return GetKept(InstallationKey, installationId_); }
void IdentityService::ClearInstallationId() {
  Forget(InstallationKey, installationId_);
  // Creates the new id at once, so that it is stored before a server gets it. If a kill lost an id that the server
  // knows, the server would take the next id for another device.
  GetInstallationId();
}
std::string IdentityService::GetMorvikId() { return AnalyticsUserIdHelper::GetUserId(); }

void IdentityService::ResetLocalData() {
  IdentityLogger::Auth().Warn("ResetLocalData: clearing all local identity data.");
  const auto providers = selector_ ? selector_->GetAllProviders() : std::vector{userAuthProvider_};
  for (const auto& provider : providers) provider->ClearCache();
  ClearInstallationId();
  Forget(nonStickyKey, nonStickyId_);
  AnalyticsUserIdHelper::Forget();
  ResetStickyId();
  Preferences::Save();
}

// ---- the signed-in account ----

std::shared_ptr<IUserAuthProvider> IdentityService::GetUserAuthProvider(const std::string& providerId) {
  return selector_ ? selector_->GetProvider(providerId) : nullptr;
}
std::vector<std::string> IdentityService::GetAvailableProviderIds() {
  return selector_ ? selector_->GetAvailableProviderIds() : std::vector<std::string>();
}
std::vector<AuthProviderType> IdentityService::GetAvailableProviderTypes() {
  return selector_ ? selector_->GetAvailableProviderTypes() : std::vector<AuthProviderType>();
}

IdentityService::Provider IdentityService::FindOrPrimary(const std::string& providerId) {
  if (auto provider = GetUserAuthProvider(providerId)) return provider;
  IdentityLogger::Auth().Warn("Requested provider '{}' is not available. Falling back to primary provider '{}'.",
                              providerId, userAuthProvider_->ProviderId());
  return userAuthProvider_;
}

IdentityService::InfoTask IdentityService::GetUserAuthInfoAsync(std::string providerId, Token token) {
  return FindOrPrimary(providerId)->AuthenticateAsync(std::move(token));
}
IdentityService::InfoTask IdentityService::TryRestoreSessionAsync(std::string providerId, Token token) {
  return FindOrPrimary(providerId)->TryRestoreSessionAsync(std::move(token));
}

std::string IdentityService::GetUserIdOrStickyId() {
  const std::string userId = GetCachedUserId();
  return userId.empty() ? GetStickyId() : userId;
}

base::SharedTask<std::string> IdentityService::GetUserIdOrStickyIdAsync() {
  constexpr int patienceSeconds = 10;
  if (const std::string userId = GetCachedUserId(); !userId.empty()) co_return userId;
  const UserAuthInfoResult result = co_await userAuthProvider_->AuthenticateAsync();
  if (result.Success && result.UserAuthInfo && !result.UserAuthInfo->UserId.empty())
    co_return result.UserAuthInfo->UserId;
  co_return co_await GetStickyIdAsync(patienceSeconds, {});
}

}  // namespace sdk
